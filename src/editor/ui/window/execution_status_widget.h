#pragma once

#include "ui_execution_status_widget.h"

#include <QTimer>
#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/project/scheduler.h"
#include "tarvik/run/metrics.h"
#endif

// The strip below the window: how the run stands, what was consumed since the editor started, and which
// project is open.
class ExecutionStatusWidget : public QWidget, public Ui_ExecutionStatusWidget
{
    Q_OBJECT

public:
    using Storage = std::shared_ptr<tarvik::MetricsStorage>;

    explicit ExecutionStatusWidget(QWidget* parent = nullptr);

    // How a run ended stays until the next one begins, or a project is loaded.
    void set_run_status(tarvik::editor::ScenarioRunStatus status);
    void set_loaded_project(const std::optional<std::filesystem::path>& file); // nothing: it has no file yet

    void assign_execution_storage(Storage storage); // what the run that begins will count in
    void update_actions_count();
    Storage reset_execution_storage(); // what the run counted, which now belongs to the total
    tarvik::MetricsStorage total_storage() const;

protected:
    void changeEvent(QEvent* event) override;

private:
    void show_status(tarvik::editor::ScenarioRunStatus status);
    void update_content();

    tarvik::MetricsStorage session_storage_;
    Storage execution_storage_ = std::make_shared<tarvik::MetricsStorage>();
    tarvik::editor::ScenarioRunStatus current_status_ = tarvik::editor::ScenarioRunStatus::PENDING;
    QString project_path_;
    QTimer completed_reset_timer_;
};
