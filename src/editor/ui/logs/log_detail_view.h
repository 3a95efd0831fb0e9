#pragma once

#include "ui_log_detail_view.h"

#include "editor/core/archive/screenshot_presentation.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/logs/log_table.h"
#include "editor/ui/support/background.h"

#include <QWidget>

class QPlainTextEdit;

namespace tarvik::editor {

class LoadingBanner;
class WarningBanner;

// All that is kept of a finished run: how it ended, its blocks with their states, its log, its screenshots.
class LogDetailView : public QWidget, public Ui_LogDetailView
{
    Q_OBJECT

public:
    explicit LogDetailView(QWidget* parent = nullptr);

    // An archive of the editor, or the folder of a script's run. `at_error` shows why it failed.
    void load(const std::filesystem::path& path, bool at_error = false);

protected:
    void changeEvent(QEvent* event) override;

private:
    struct Run
    {
        std::filesystem::path path;
        LogContext log;
        ScreenshotPresentation screenshots;
    };
    static Run read_run(const std::filesystem::path& path, const LoadProgress& progress,
                        const FolderOptions& options);

    void set_up_log_table();
    void set_up_error_menu();
    void set_own_texts();

    LoadProgress progress_of_load();
    void set_loading(bool loading);
    void show_run(Run run);
    void show_failure(const std::filesystem::path& path, std::exception_ptr failure);
    void show_blocks();
    void show_log();
    void show_properties();
    void show_version_warning();
    void regenerate_images();

    void show_levels(std::set<std::string> levels);
    void open_level_menu(QPoint place);
    void go_to_error_log();
    void show_record(const QModelIndex& row);

    Run run_;
    std::unique_ptr<CommandTreeViewModel> blocks_;
    LogTableModel records_;
    LogLevelFilterProxyModel shown_records_;
    FilterHeader* const header_;
    QPlainTextEdit* const message_; // of the selected row, in full
    LoadingBanner* const loading_banner_;
    WarningBanner* const warning_banner_;
    QAction *const in_logs_, *const in_screenshots_; // where errors are to be seen
    Background loading_, regenerating_;
    int newest_load_ = 0;
};

}
