#pragma once

#include "editor/core/project/project_manager.h"

#include <QObject>
#include <QTimer>

#include <functional>
#include <map>

namespace tarvik::editor {

#define EDITOR_RUN_STATUSES(X)                                                                               \
    X(SCHEDULED, "scheduled")                                                                                \
    X(PENDING, "pending") /* its time has come */                                                            \
    X(RUNNING, "running")                                                                                    \
    X(SKIPPED, "skipped")                                                                                    \
    X(COMPLETED, "completed")                                                                                \
    X(FAILED, "failed")
TARVIK_TEXT_ENUMERATION(ScenarioRunStatus, EDITOR_RUN_STATUSES)

QString get_status_text(ScenarioRunStatus status);
QString get_status_tooltip(ScenarioRunStatus status);
QLatin1StringView get_status_icon(ScenarioRunStatus status); // a resource

// One run that a schedule calls for.
struct ScenarioRun
{
    std::string id;
    std::string scenario_id;
    std::string project_name;
    std::string environment; // the profile of its robot
    DateTime created_time;
    DateTime expected_start_time;
    std::optional<DateTime> start_time; // when it was last offered
    ScenarioRunStatus status = ScenarioRunStatus::SCHEDULED;

    std::string scheduled_hash() const; // the same for the same scenario at the same time
};

struct SchedulerSettings
{
    int min_runs = 3, max_runs = 10;
    Duration min_schedule_time = std::chrono::hours(1), max_schedule_time = std::chrono::hours(24);
};

// Lets scenarios run by themselves. It looks every half minute what is due, and hands over one run at a time;
// whoever takes it says so. A run that nobody takes is offered again, behind the others that are due.
class SchedulerTask final : public QObject
{
    Q_OBJECT

public:
    using Clock = std::function<DateTime()>;
    SchedulerTask(const std::vector<std::filesystem::path>& projects, SchedulerSettings settings = {},
                  Clock clock = DateTime::now_local);

    void start(int repeat_interval = 30); // seconds
    void stop();
    void tick();

    std::vector<ScenarioRun> runs() const; // the active one first
    bool is_scenario_running() const { return active_.has_value(); }

    void notify_run_skipped(const std::string& id);
    void notify_run_running(const std::string& id);
    void notify_run_finished(ScenarioRunStatus status);

Q_SIGNALS:
    void progress(const QString& project_file, const QString& run_id); // run this one now
    void runs_changed();
    void finished();

private:
    void plan(const DateTime& now);
    void hand_over(const DateTime& now);
    ScenarioRun& run_with(const std::string& id);

    const SchedulerSettings settings_;
    const Clock clock_;
    std::map<std::string, Project> projects_; // by their scenario's id
    std::vector<ScenarioRun> scheduled_;
    std::optional<ScenarioRun> active_;
    QTimer timer_;
};

}
