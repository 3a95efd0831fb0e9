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
    X(STOPPING, "stopping") /* by the user, and not ended yet */                                             \
    X(STOPPED, "stopped")                                                                                    \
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

// A project file, and the schedule that it holds.
struct ScheduledProject
{
    std::filesystem::path file;
    std::optional<std::filesystem::file_time_type> read = {}; // as the file was then; nothing: not yet
    std::string scenario_id = {}, name = {};
    std::optional<ScheduleSettings> schedule = {}; // while it is on
};

// Lets scenarios run by themselves. It looks every half minute what the files say and what is due, and hands
// over one run at a time; whoever takes it says so. A run that nobody takes is offered again, behind the
// others that are due.
class SchedulerTask final : public QObject
{
    Q_OBJECT

public:
    using Clock = std::function<DateTime()>;
    // Does the work, perhaps on another thread, and then calls `then` on this one, also when it has failed.
    using Worker = std::function<void(std::function<void()> work, std::function<void()> then)>;
    static void work_at_once(const std::function<void()>& work, const std::function<void()>& then);

    SchedulerTask(const std::vector<std::filesystem::path>& projects, SchedulerSettings settings = {},
                  Clock clock = DateTime::now_local, Worker worker = work_at_once);

    void start(int repeat_interval = 30); // seconds
    void stop();
    void tick();
    void serve(const std::filesystem::path& project); // which was saved just now, perhaps for the first time

    std::vector<ScenarioRun> runs() const;     // the active one first
    bool has_run(const std::string& id) const; // else its schedule has changed
    bool is_scenario_running() const { return active_.has_value(); }

    void notify_run_skipped(const std::string& id);
    void notify_run_running(const std::string& id);
    void notify_run_finished(ScenarioRunStatus status);

Q_SIGNALS:
    void progress(const QString& project_file, const QString& run_id); // run this one now
    void runs_changed();
    void finished();

private:
    struct Plan
    {
        std::vector<ScheduledProject> projects;
        std::vector<ScenarioRun> runs;
    };
    static Plan look_ahead(std::vector<ScheduledProject> projects, const DateTime& now,
                           const SchedulerSettings& settings);

    void plan();
    void take(Plan plan);
    void hand_over(const DateTime& now);
    ScenarioRun& run_with(const std::string& id);

    const SchedulerSettings settings_;
    const Clock clock_;
    const Worker worker_;
    std::vector<ScheduledProject> projects_;
    std::vector<ScenarioRun> scheduled_;
    std::optional<ScenarioRun> active_;
    bool is_planning_ = false, is_outdated_ = false, is_time_to_hand_over_ = false;
    QTimer timer_;
};

}
