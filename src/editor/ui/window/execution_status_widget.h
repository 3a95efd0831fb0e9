#pragma once

#include "ui_execution_status_widget.h"

#include "editor/core/project/scheduler.h"
#include "tarvik/run/metrics.h"

#include <QTimer>
#include <QWidget>

namespace tarvik::editor {

// The strip below the window: how the run stands, what was consumed since the editor started, and which
// project is open.
class ExecutionStatusWidget : public QWidget, public Ui_ExecutionStatusWidget
{
    Q_OBJECT

public:
    using Storage = std::shared_ptr<MetricsStorage>;

    explicit ExecutionStatusWidget(QWidget* parent = nullptr);

    // How a run ended stays until the next one begins, or a project is loaded.
    void set_run_status(ScenarioRunStatus status);
    void set_loaded_project(const std::optional<std::filesystem::path>& file); // nothing: it has no file yet

    void assign_execution_storage(Storage storage); // what the run that begins will count in
    void update_actions_count();
    Storage reset_execution_storage(); // what the run counted, which now belongs to the total
    MetricsStorage total_storage() const;

protected:
    void changeEvent(QEvent* event) override;

private:
    void show_status(ScenarioRunStatus status);
    void update_content();

    MetricsStorage session_storage_;
    Storage execution_storage_ = std::make_shared<MetricsStorage>();
    ScenarioRunStatus current_status_ = ScenarioRunStatus::PENDING;
    QString project_path_;
    QTimer completed_reset_timer_;
};

}
