#include "editor/core/resources/resource_paths.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/logs/unified_log_detail_window.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/open_path.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/date_time.h"
#include "tarvik/base/private_folder.h"

#include <QHeaderView>
#include <QMenu>
#include <QStyledItemDelegate>

namespace tarvik::editor {

namespace {

RunDataStorage run_of(const QModelIndex& row)
{
    return row.data(RAW_DATA_ROLE).value<RunDataStorage>();
}

// The core knows icons by their paths only.
class RunDelegate final : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        option->font.setItalic(run_of(index).is_scheduled);
        const QString icon = index.data(ICON_ROLE).toString();
        if (icon.isEmpty())
            return;
        option->icon = index.column() == STATUS ? QIcon(icon) : get_themed_icon(icon);
        option->features |= QStyleOptionViewItem::HasDecoration;
        option->decorationSize = {16, 16};
    }
};

}

void MainWindow::set_up_runs()
{
    create_private_folder(storage().runs);
    folder_run_data_model_.set_source_folder(storage().runs);
    all_runs_model_.addSourceModel(&folder_run_data_model_);
    all_runs_model_.addSourceModel(&scheduled_runs_model_);
    run_data_proxy_model_.setSourceModel(&all_runs_model_);
    all_runs_widget->setModel(&run_data_proxy_model_);
    all_runs_widget->setItemDelegate(new RunDelegate(all_runs_widget));
    all_runs_widget->verticalHeader()->hide();
    all_runs_widget->horizontalHeader()->setMinimumSectionSize(0);
    all_runs_widget->horizontalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    all_runs_widget->horizontalHeader()->setStretchLastSection(true);
    on(left_tabs_upper, &QTabWidget::currentChanged, this, &MainWindow::update_folder_run_model);
    on(&run_, &RunSession::saved, this, &MainWindow::update_folder_run_model);
    on(&run_, &RunSession::saved, this, &MainWindow::open_wanted_log);

    all_runs_widget->setEditTriggers(QAbstractItemView::NoEditTriggers);
    all_runs_widget->setContextMenuPolicy(Qt::CustomContextMenu);
    on(all_runs_widget, &QTableView::activated, this,
       [this](const QModelIndex& row) { open_run(run_of(row)); });
    on(all_runs_widget, &QTableView::customContextMenuRequested, this, &MainWindow::offer_folder_of_run);
    on(action_zip_log, &QAction::triggered, this, [this] {
        open_external_log(questions().file_to_open(this, {.title = T("LogViewer", "Select .zip file log"),
                                                          .filter = "Tarvik logs (*.zip);;All files (*)"}));
    });
    on(action_tarvik_log_directory, &QAction::triggered, this, [this] {
        open_external_log(questions().folder(this, {.title = T("LogViewer", "Select Run Directory")}));
    });
}

// Years of runs take a moment to read, so that waits until somebody wants to see them.
void MainWindow::update_folder_run_model()
{
    if (left_tabs_upper->currentWidget() == all_runs_tab && folder_run_data_model_.canFetchMore())
        folder_run_data_model_.fetchMore();
}

void MainWindow::open_run(const RunDataStorage& run, bool at_error)
{
    auto* page = new UnifiedLogDetailWindow(run, at_error);
    main_tab->addTab(page, get_themed_icon(Rc_IconsPaths::HISTORY2), {});
    set_names_of_runs();
    main_tab->setCurrentWidget(page);
}

// That of a failed run. Its archive may still be being written.
void MainWindow::open_wanted_log()
{
    if (!wanted_log_ || !exists(*wanted_log_))
        return;
    const Path log = *std::exchange(wanted_log_, {});
    open_run({.scenario_name = project().name,
              .project_file = log,
              .start_time = DateTime::now_local(),
              .status = ScenarioEndStatus::FAILURE},
             true);
}

void MainWindow::open_external_log(std::optional<Path> log)
{
    if (log)
        open_run({.scenario_name = log->filename().string(),
                  .project_file = *log,
                  .start_time = DateTime::now_local(),
                  .status = ScenarioEndStatus::SUCCESS,
                  .is_external = true});
}

void MainWindow::set_names_of_runs()
{
    for (int i = 0; i < main_tab->count(); ++i)
        if (const auto* run = qobject_cast<UnifiedLogDetailWindow*>(main_tab->widget(i))) {
            main_tab->setTabText(i, run->get_name());
            main_tab->setTabToolTip(i, run->get_tooltip());
        }
}

void MainWindow::offer_folder_of_run(QPoint place)
{
    const QModelIndex row = all_runs_widget->indexAt(place);
    if (!row.isValid() || !run_of(row).project_file)
        return;
    const std::filesystem::path folder = run_of(row).project_file->parent_path();
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    on(menu->addAction(T("common_log_widgets", "Open Folder")), &QAction::triggered, this,
       [folder] { open_path(folder); });
    menu->popup(all_runs_widget->viewport()->mapToGlobal(place));
}

}
