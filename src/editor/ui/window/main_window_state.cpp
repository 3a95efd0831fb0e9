#include "editor/core/log/editor_log.h"
#include "editor/core/run/failure_sentence.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/support/fit_content.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/version.h"

#include <QCloseEvent>

namespace tarvik::editor {

namespace {

constexpr const char* GROUP = "MainWindow"; // in the settings
constexpr int LONGEST_END = 8000;           // ms

}

ShellState MainWindow::state() const
{
    return {.session = session_.state(),
            .robot = session_.service() ? session_.service()->robot_type() : RobotType::NONE,
            .is_running = run_.is_running(),
            .is_released = run_.is_released(),
            .is_editing = wizard_ != nullptr,
            .is_rewriting = is_rewriting_,
            .is_opening = reading_project_.is_running() || auto_mode_.is_opening() || secrets_.is_copying(),
            .is_still = !session_.is_live(),
            .is_detecting = detecting_.is_running(),
            .can_undo = project_manager_.history_back_available(),
            .can_redo = project_manager_.history_forward_available()};
}

void MainWindow::update_controls()
{
    const ShellState now = state();
    const Controls controls = controls_for(now);
    for (QAction* action : {action_new_project, action_open, action_save, action_save_as})
        action->setEnabled(controls.edit);
    projects_tab->setEnabled(controls.edit);
    commands_widget->set_running(!controls.edit_tree);
    prompt_tab_->set_running(!controls.edit);
    prompt_tab_->set_executing(now.is_running);
    variables_widget->set_read_only(!controls.edit);
    screen_frame->set_running(!controls.edit);
    screen_frame->set_detecting(now.is_detecting);
    screen_frame->update_detect_action_visibility(now.is_still);
    screen_frame->set_remote_control_visibility(controls.remote_control);
    action_undo->setEnabled(controls.undo);
    action_redo->setEnabled(controls.redo);
    action_create_robot->setEnabled(controls.connect);
    action_close_robot->setEnabled(controls.disconnect);
    action_run->setEnabled(controls.run);
    action_detect_elements->setEnabled(controls.detect);
    action_cancel_detection->setEnabled(controls.clear_detection);

    const bool is_busy =
        now.is_running || now.is_detecting || now.is_opening || now.session == RobotSession::State::OPENING;
    setCursor(is_busy ? Qt::BusyCursor : Qt::ArrowCursor);
}

void MainWindow::update_window_title()
{
    QString name = QString::fromStdString(project().name);
    if (!project().file)
        name = T("MainWindow", "Untitled");
    setWindowTitle(
        fill(T("MainWindow", "Tarvik {}| Project: {}"), {project().unsaved_changes ? "* " : "", name}));
}

// Those that the form does not know, or knows in another way.
void MainWindow::set_own_texts()
{
    action_detect_elements->setShortcut(QKeySequence("Ctrl+E"));
    const bool is_connecting = session_.state() == RobotSession::State::OPENING;
    no_robot_label->setText(is_connecting ? T("MainWindow", "Connecting to the robot...")
                                          : T("MainWindow", "No robot is currently open"));
    no_robot_sublabel->setVisible(!is_connecting);
    main_tab->setTabText(main_tab->indexOf(diagram_view_), T("MainWindow", "Diagram"));
    left_tabs_upper->setTabText(left_tabs_upper->indexOf(prompt_tab_), T("MainWindow", "AI text"));
    set_robot_tab_name();
    set_names_of_runs();
    update_window_title();
}

void MainWindow::save_window_state()
{
    settings_.beginGroup(GROUP);
    settings_.setValue("geometry", saveGeometry());
    settings_.setValue("state", saveState());
    settings_.setValue("version", VERSION);
    settings_.endGroup();
}

// Another version may have other tool bars, so it begins with a window as new.
void MainWindow::restore_window_state()
{
    resize(size().boundedTo(room_on_screen(*this)));
    settings_.beginGroup(GROUP);
    if (settings_.value("version").toString() == VERSION) {
        restoreGeometry(settings_.value("geometry").toByteArray());
        restoreState(settings_.value("state").toByteArray());
    }
    settings_.endGroup();
    if (isMaximized() || screen()->availableVirtualGeometry().contains(geometry()))
        return;
    resize(size().boundedTo(room_on_screen(*this))); // it was closed on a larger screen
    move(screen()->availableGeometry().center() - rect().center());
}

void MainWindow::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        set_own_texts();
    }
    if (event->type() == QEvent::PaletteChange)
        show_icon_of_no_robot();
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
    retry_when_copied([this] { close(); });
    if (when_copied_)
        return event->ignore();
    const bool may_close = is_closing_ || guarded([this] { return handle_close_conditions(); });
    if (!may_close) {
        retry_when_copied([this] { close(); });
        return event->ignore();
    }
    if (!is_closing_) {
        guarded([this] { project_manager_.remove_recovery(); });
        save_window_state();
        on_close();
    }
    QMainWindow::closeEvent(event);
}

bool MainWindow::handle_close_conditions()
{
    if (wizard_) {
        wizard_->raise();
        if (!wizard_->may_leave())
            return false;
        wizard_->reject();
    }
    return may_leave_project(T("MainWindow", "Closing application"),
                             T("MainWindow", "There are unsaved changes. Are you sure you want to "
                                             "close the application without saving?"));
}

// Everything ends in the background, while the window is gone already. What hangs is left to the end of the
// process, which takes all processes of the robot with it.
void MainWindow::on_close()
{
    is_closing_ = true;
    auto_mode_.stop();
    reading_project_.drop();
    detecting_.drop();
    run_.stop_by_force();
    session_.close();
    QTimer::singleShot(LONGEST_END, this, &MainWindow::services_stopped);
    end_when_idle();
}

void MainWindow::end_when_idle()
{
    if (run_.is_running() || session_.state() != RobotSession::State::CLOSED || has_ended_)
        return;
    has_ended_ = true;
    QMetaObject::invokeMethod(this, &MainWindow::services_stopped, Qt::QueuedConnection);
}

void MainWindow::process_exception(std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("main").exception("Exception occurred", error);
        show_failure(failure_sentence(error, 0), QString::fromStdString(exception_text(error)));
    } catch (...) {
        get_editor_logger("main").error("A handler was interrupted");
    }
}

// One at a time: what fails again and again must not cover the screen.
ExceptionDialog* MainWindow::show_failure(const QString& error, const QString& trace)
{
    if (is_closing_ || findChild<ExceptionDialog*>())
        return nullptr;
    auto* dialog = new ExceptionDialog(error, trace, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->open();
    return dialog;
}

}
