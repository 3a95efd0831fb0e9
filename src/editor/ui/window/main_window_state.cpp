#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/version.h"

#include <QCloseEvent>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

constexpr const char* GROUP = "MainWindow";

}

ShellState MainWindow::state() const
{
    return {.is_opening = reading_project_.is_running(),
            .can_undo = project_manager_.history_back_available(),
            .can_redo = project_manager_.history_forward_available()};
}

void MainWindow::update_controls()
{
    const Controls controls = controls_for(state());
    for (QAction* action : {action_new_project, action_open, action_save, action_save_as})
        action->setEnabled(controls.edit);
    projects_tab->setEnabled(controls.edit);
    action_undo->setEnabled(controls.undo);
    action_redo->setEnabled(controls.redo);
    action_create_robot->setEnabled(controls.connect);
    action_close_robot->setEnabled(controls.disconnect);
    action_run->setEnabled(controls.run);
    action_detect_elements->setEnabled(controls.detect);
    action_cancel_detection->setEnabled(controls.detect);
}

void MainWindow::update_window_title()
{
    QString name = QString::fromStdString(project().name);
    if (!project().file)
        name = T("MainWindow", "Untitled");
    setWindowTitle(
        fill(T("MainWindow", "Tarvik {}| Project: {}"), {project().unsaved_changes ? "* " : "", name}));
}

void MainWindow::save_window_state()
{
    settings_.beginGroup(GROUP);
    settings_.setValue("geometry", saveGeometry());
    settings_.setValue("state", saveState());
    settings_.setValue("version", tarvik::VERSION);
    settings_.endGroup();
}

// Another version may have other tool bars, so it begins with a window as new.
void MainWindow::restore_window_state()
{
    settings_.beginGroup(GROUP);
    if (settings_.value("version").toString() == tarvik::VERSION) {
        restoreGeometry(settings_.value("geometry").toByteArray());
        restoreState(settings_.value("state").toByteArray());
    }
    settings_.endGroup();
}

void MainWindow::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        update_window_title();
    }
    QMainWindow::changeEvent(event);
}

void MainWindow::close_main_tab(int index)
{
    QWidget* page = main_tab->widget(index);
    if (!page || page->property("static_tab").toBool())
        return;
    main_tab->removeTab(index);
    page->deleteLater();
}

void MainWindow::closeEvent(QCloseEvent* event)
{
    const bool may_close = is_closing_ || guarded([this] { return handle_close_conditions(); });
    if (!may_close)
        return event->ignore();
    if (!is_closing_)
        guarded([this] {
            project_manager_.remove_recovery();
            save_window_state();
            on_close();
        });
    QMainWindow::closeEvent(event);
}

bool MainWindow::handle_close_conditions()
{
    if (!project().unsaved_changes)
        return true;
    switch (
        questions().ask(this, {.title = T("MainWindow", "Closing application"),
                               .text = T("MainWindow", "There are unsaved changes. Are you sure you want to "
                                                       "close the application without saving?"),
                               .buttons = QMessageBox::Save | QMessageBox::Discard | QMessageBox::Cancel,
                               .preferred = QMessageBox::Save})) {
    case QMessageBox::Save:
        return save_file();
    case QMessageBox::Discard:
        return true;
    default:
        return false;
    }
}

void MainWindow::on_close()
{
    is_closing_ = has_ended_ = true;
    Q_EMIT services_stopped();
}
