/*
 * Plans the runs of scheduled projects and offers those that are due. A tick of the timer or a
 * call of serve leads to plan, whose worker reads changed files and lists the coming runs on
 * copies; the result is then merged into the known runs. After a tick at most one due run is
 * offered, through the signal progress. The receiver answers with its id, by notify_run_running or
 * notify_run_skipped, and ends a running one with notify_run_finished. In between, active_ holds
 * that run.
 */
#include "editor/core/project/scheduler.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/text.h"

#include <QCryptographicHash>

#include <set>

namespace tarvik::editor {

namespace {

struct ShownStatus
{
    const char* text;
    const char* tooltip;
    QLatin1StringView icon;
};

// The status is the index, so the rows must stand in the order of ScenarioRunStatus, and a new
// status needs its row at the same place.
const ShownStatus& shown(ScenarioRunStatus status)
{
    using namespace Rc_IconsPaths;
    // clang-format off
    static constexpr std::array ALL{
        ShownStatus{"Scheduled", "Scenario is scheduled to run", STATUS_SCHEDULED},
        ShownStatus{"Pending", "Scenario is pending to run. It will be executed as soon as possible", STATUS_ALERT},
        ShownStatus{"Running", "Scenario is running", STATUS_RUNNING},
        ShownStatus{"Stopping...", "The present block is brought to an end", STATUS_RUNNING},
        ShownStatus{"Stopped", "The user has stopped the scenario", STATUS_SKIPPED},
        ShownStatus{"Skipped", "Scenario was skipped because the same scenario is already running", STATUS_SKIPPED},
        ShownStatus{"Completed", "Scenario was completed successfully", STATUS_SUCCESS},
        ShownStatus{"Failed", "Scenario failed", STATUS_FAILED},
    };
    // clang-format on
    return ALL[static_cast<std::size_t>(status)];
}

// Two missing schedules are the same; the values are compared only where both exist.
bool is_same(const std::optional<ScheduleSettings>& a, const std::optional<ScheduleSettings>& b)
{
    return a.has_value() == b.has_value() && (!a || *a == *b);
}

// Of a file and its copy, which have the same id, the last one.
const ScheduledProject* project_of(const std::string& scenario_id,
                                   const std::vector<ScheduledProject>& projects)
{
    // Projects without a schedule are passed over. The result points into `projects` and lasts
    // only as long as that vector stays unchanged.
    const ScheduledProject* found = nullptr;
    for (const ScheduledProject& project : projects)
        if (project.schedule && project.scenario_id == scenario_id)
            found = &project;
    return found;
}

void read_if_changed(ScheduledProject& project)
{
    std::error_code is_missing;
    const auto written = std::filesystem::last_write_time(project.file, is_missing);
    if (!is_missing && project.read == written)
        return;
    // Forgets all but the path, so a file that is gone, broken or not scheduled leaves no schedule
    // behind.
    project = {.file = project.file};
    if (is_missing || !std::filesystem::is_regular_file(project.file))
        return;
    // Set before loading, so a broken file isn't tried again until it changes, and one written
    // during loading shows another time at the next look.
    project.read = written;
    Logger& logger = get_editor_logger("scheduler");
    try {
        Project found = Project::from_file(project.file);
        if (!found.scenario.schedule || !found.scenario.schedule->is_enabled())
            return logger.debug("Project " + project.file.string() + " is not scheduled, skipping");
        logger.info("Project " + project.file.string() + " added to active projects");
        project.scenario_id = found.scenario.id;
        project.name = found.name;
        project.schedule = std::move(found.scenario.schedule);
    } catch (const std::exception& error) {
        logger.exception("Failed to load sc_file=" + project.file.string(), error);
    }
}

}

QString get_status_text(ScenarioRunStatus status)
{
    return T("ScenarioRunStatus", shown(status).text);
}

QString get_status_tooltip(ScenarioRunStatus status)
{
    return T("ScenarioRunStatus", shown(status).tooltip);
}

QLatin1StringView get_status_icon(ScenarioRunStatus status)
{
    return shown(status).icon;
}

// Made of scenario and planned time, not of the run's id, which is new in each plan. So the same
// run is recognized in a later plan.
std::string ScenarioRun::scheduled_hash() const
{
    QByteArray text = QByteArray::fromStdString(scenario_id + iso_text(expected_start_time));
    return QCryptographicHash::hash(text, QCryptographicHash::Sha256).toHex().toStdString();
}

// Does both in the calling thread, so a plan is complete when the worker returns.
void SchedulerTask::work_at_once(const std::function<void()>& work, const std::function<void()>& then)
{
    work();
    then();
}

SchedulerTask::SchedulerTask(const std::vector<std::filesystem::path>& projects, SchedulerSettings settings,
                             Clock clock, Worker worker)
    : settings_(settings), clock_(std::move(clock)), worker_(std::move(worker))
{
    // Only the paths are known at first; the first plan reads the files.
    for (const std::filesystem::path& file : projects)
        projects_.push_back({.file = file});
    connect(&timer_, &QTimer::timeout, this, &SchedulerTask::tick);
}

void SchedulerTask::start(int repeat_interval)
{
    // Starting again while the timer runs changes nothing, not even the interval.
    if (timer_.isActive())
        return;
    timer_.start(repeat_interval * 1000);
    // The timer first fires after a whole interval, which is given in seconds, so the first look
    // is taken here.
    tick();
}

void SchedulerTask::stop()
{
    timer_.stop();
    // Only waiting runs are dropped. The active one stays and can still be reported as finished.
    scheduled_.clear();
    Q_EMIT runs_changed();
    Q_EMIT finished();
}

void SchedulerTask::tick()
{
    // Only a tick lets a run be offered; a plan made for serve alone just renews the list.
    is_time_to_hand_over_ = true;
    plan();
}

void SchedulerTask::serve(const std::filesystem::path& project)
{
    const auto known = std::ranges::find(projects_, project, &ScheduledProject::file);
    if (known == projects_.end())
        projects_.push_back({.file = project});
    else
        known->read.reset(); // two versions may bear the same time
    plan();
}

void SchedulerTask::plan()
{
    // While a plan is being made, a further call only marks it as outdated; otherwise the mark is
    // cleared.
    is_outdated_ = is_planning_;
    if (is_planning_)
        return;
    is_planning_ = true;
    // Shared by both steps, as they may run after this function has returned.
    const auto plan = std::make_shared<std::optional<Plan>>();
    // The work gets copies of projects, time and settings, so it doesn't touch the members while
    // they are in use.
    worker_([plan, projects = projects_, now = clock_(),
             settings = settings_] { *plan = look_ahead(projects, now, settings); },
            [this, plan] {
                is_planning_ = false;
                // The result belongs to an older state of projects_ and is dropped. serve may have
                // added a project since, and take compares both lists by position. The wish to
                // hand over stays set for the next plan.
                if (is_outdated_)
                    return this->plan();
                if (*plan)
                    take(std::move(**plan));
                if (std::exchange(is_time_to_hand_over_, false))
                    hand_over(clock_());
                Q_EMIT runs_changed();
                if (std::ranges::none_of(projects_, [](const auto& one) { return one.schedule.has_value(); }))
                    Q_EMIT finished();
            });
}

// Looks far enough ahead to show what comes: some runs at least, an hour at least, a day at most.
SchedulerTask::Plan SchedulerTask::look_ahead(std::vector<ScheduledProject> projects, const DateTime& now,
                                              const SchedulerSettings& settings)
{
    Plan plan;
    for (ScheduledProject& project : projects)
        read_if_changed(project);
    for (const ScheduledProject& project : projects) {
        // Leaves out projects without a schedule, which project_of never returns, and all but the
        // last of those with the same id. So the schedule can be used below.
        if (project_of(project.scenario_id, projects) != &project)
            continue;
        int kept = 0;
        for (const DateTime& time : project.schedule->config->occurrences(
                 now, now + settings.max_schedule_time, settings.max_runs)) {
            plan.runs.push_back({.id = uuid4(),
                                 .scenario_id = project.scenario_id,
                                 .project_name = project.name,
                                 .environment = *project.schedule->run_profile,
                                 .created_time = now,
                                 .expected_start_time = time,
                                 .start_time = {}});
            // Both minimums must be met. With 3 runs and one hour, at 12:03 and a run every ten
            // minutes, it stops after 13:10, the seventh: 13:00 is only 57 minutes ahead. Rare
            // runs end with the list, which max_schedule_time and max_runs limit.
            if (++kept >= settings.min_runs && time - now >= settings.min_schedule_time)
                break;
        }
    }
    // Moved only now, as the runs above were made from this list.
    plan.projects = std::move(projects);
    return plan;
}

// Runs that are known stay, with what has become of them, as long as their schedule does.
void SchedulerTask::take(Plan plan)
{
    std::set<std::string> changed;
    for (std::size_t i = 0; i < plan.projects.size(); ++i)
        if (!is_same(plan.projects[i].schedule, projects_[i].schedule)) {
            // Both ids count, as a file may have got another scenario. All waiting runs of either
            // are dropped, and the plan brings the valid ones back.
            changed.insert(projects_[i].scenario_id);
            changed.insert(plan.projects[i].scenario_id);
        }
    std::erase_if(scheduled_, [&](const ScenarioRun& run) { return changed.contains(run.scenario_id); });
    projects_ = std::move(plan.projects);
    std::set<std::string> known;
    for (const ScenarioRun& run : scheduled_)
        known.insert(run.scheduled_hash());
    for (ScenarioRun& run : plan.runs)
        if (known.insert(run.scheduled_hash()).second)
            scheduled_.push_back(std::move(run));
}

void SchedulerTask::hand_over(const DateTime& now)
{
    // These point into scheduled_, which must not change while they are used.
    std::vector<ScenarioRun*> due;
    for (ScenarioRun& run : scheduled_)
        if ((run.status == ScenarioRunStatus::SCHEDULED || run.status == ScenarioRunStatus::PENDING) &&
            run.expected_start_time < now) {
            run.status = ScenarioRunStatus::PENDING;
            due.push_back(&run);
        }
    // One that was offered and could not start lets the others go first.
    std::ranges::stable_sort(due, {}, [](const ScenarioRun* run) {
        // Runs never offered come first, by their planned time. If one of 9:00 was offered at 9:01
        // and one of 9:05 not yet, the latter goes first at 9:06.
        auto offered = run->start_time ? run->start_time->unix_time() : Duration::min();
        return std::pair(offered, run->expected_start_time.unix_time());
    });
    for (ScenarioRun* run : due) {
        // Only a run of the same scenario is skipped. One of another scenario is offered even
        // while active_ is set.
        if (active_ && active_->scenario_id == run->scenario_id) {
            run->status = ScenarioRunStatus::SKIPPED;
            get_editor_logger("scheduler")
                .info("A run of " + run->project_name + " is skipped, as the last one still goes on");
            continue;
        }
        // For now this is the time of the offer, by which the runs are sorted. The status stays
        // PENDING, so without an answer the run is offered again at a later tick.
        run->start_time = now;
        Q_EMIT progress(QString::fromStdString(project_of(run->scenario_id, projects_)->file.string()),
                        QString::fromStdString(run->id));
        // One offer is enough. A receiver that answers at once changes scheduled_, so the pointers
        // can't be used after the signal.
        return;
    }
}

std::vector<ScenarioRun> SchedulerTask::runs() const
{
    // A copy, with the active run first.
    std::vector<ScenarioRun> runs = scheduled_;
    if (active_)
        runs.insert(runs.begin(), *active_);
    return runs;
}

// Asks for waiting runs only; the active one has left this list.
bool SchedulerTask::has_run(const std::string& id) const
{
    return std::ranges::find(scheduled_, id, &ScenarioRun::id) != scheduled_.end();
}

ScenarioRun& SchedulerTask::run_with(const std::string& id)
{
    auto found = std::ranges::find(scheduled_, id, &ScenarioRun::id);
    if (found == scheduled_.end())
        throw RuntimeError("Cannot set deployed run, no run with id " + id);
    return *found;
}

void SchedulerTask::notify_run_skipped(const std::string& id)
{
    // The run stays in the list, to be shown as skipped, and goes when the next run finishes, if
    // not before.
    run_with(id).status = ScenarioRunStatus::SKIPPED;
    Q_EMIT runs_changed();
}

void SchedulerTask::notify_run_running(const std::string& id)
{
    if (active_)
        throw RuntimeError("Cannot set deployed run, already running a scenario");
    // Copied before the entry is erased below. An unknown id throws here and leaves active_ empty.
    active_ = run_with(id);
    active_->status = ScenarioRunStatus::RUNNING;
    std::erase_if(scheduled_, [&](const ScenarioRun& run) { return run.id == id; });
    Q_EMIT runs_changed();
}

void SchedulerTask::notify_run_finished(ScenarioRunStatus status)
{
    if (!active_)
        throw RuntimeError("Cannot complete run, no run is running");
    // The status is only checked, not kept: the run itself is forgotten below.
    if (status != ScenarioRunStatus::COMPLETED && status != ScenarioRunStatus::FAILED)
        throw ValueError("Cannot complete run with status=" + enum_text(status));
    // Runs skipped until now leave the list together with the finished one.
    std::erase_if(scheduled_,
                  [](const ScenarioRun& run) { return run.status == ScenarioRunStatus::SKIPPED; });
    active_.reset();
    Q_EMIT runs_changed();
}

}
