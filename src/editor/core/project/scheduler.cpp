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

const ShownStatus& shown(ScenarioRunStatus status)
{
    using namespace Rc_IconsPaths;
    // clang-format off
    static constexpr std::array ALL{
        ShownStatus{"Scheduled", "Scenario is scheduled to run", STATUS_SCHEDULED},
        ShownStatus{"Pending", "Scenario is pending to run. It will be executed as soon as possible", STATUS_ALERT},
        ShownStatus{"Running", "Scenario is running", STATUS_RUNNING},
        ShownStatus{"Skipped", "Scenario was skipped because the same scenario is already running", STATUS_SKIPPED},
        ShownStatus{"Completed", "Scenario was completed successfully", STATUS_SUCCESS},
        ShownStatus{"Failed", "Scenario failed", STATUS_FAILED},
    };
    // clang-format on
    return ALL[static_cast<std::size_t>(status)];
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

std::string ScenarioRun::scheduled_hash() const
{
    QByteArray text = QByteArray::fromStdString(scenario_id + iso_text(expected_start_time));
    return QCryptographicHash::hash(text, QCryptographicHash::Sha256).toHex().toStdString();
}

SchedulerTask::SchedulerTask(const std::vector<std::filesystem::path>& projects, SchedulerSettings settings,
                             Clock clock)
    : settings_(settings), clock_(std::move(clock))
{
    Logger& logger = get_editor_logger("scheduler");
    for (const std::filesystem::path& file : projects) {
        if (!std::filesystem::is_regular_file(file))
            continue;
        try {
            Project project = Project::from_file(file);
            if (!project.scenario.schedule || !project.scenario.schedule->is_enabled()) {
                logger.debug("Project " + file.string() + " is not scheduled, skipping");
                continue;
            }
            logger.info("Project " + file.string() + " added to active projects");
            projects_.insert_or_assign(project.scenario.id, std::move(project));
        } catch (const std::exception& error) {
            logger.exception("Failed to load sc_file=" + file.string(), error);
        }
    }
    connect(&timer_, &QTimer::timeout, this, &SchedulerTask::tick);
}

void SchedulerTask::start(int repeat_interval)
{
    if (timer_.isActive())
        return;
    timer_.start(repeat_interval * 1000);
    tick();
}

void SchedulerTask::stop()
{
    timer_.stop();
    scheduled_.clear();
    Q_EMIT runs_changed();
    Q_EMIT finished();
}

void SchedulerTask::tick()
{
    if (projects_.empty()) {
        Q_EMIT finished();
        return;
    }
    const DateTime now = clock_();
    plan(now);
    hand_over(now);
    Q_EMIT runs_changed();
}

// Looks far enough ahead to show what comes: some runs at least, an hour at least, a day at most.
void SchedulerTask::plan(const DateTime& now)
{
    std::set<std::string> known;
    for (const ScenarioRun& run : scheduled_)
        known.insert(run.scheduled_hash());
    for (const auto& [id, project] : projects_) {
        const ScheduleSettings& schedule = *project.scenario.schedule;
        int kept = 0;
        for (const DateTime& time :
             schedule.config->occurrences(now, now + settings_.max_schedule_time, settings_.max_runs)) {
            ScenarioRun run{.id = uuid4(),
                            .scenario_id = id,
                            .project_name = project.name,
                            .environment = *schedule.run_profile,
                            .created_time = now,
                            .expected_start_time = time,
                            .start_time = {}};
            if (known.insert(run.scheduled_hash()).second)
                scheduled_.push_back(std::move(run));
            if (++kept >= settings_.min_runs && time - now >= settings_.min_schedule_time)
                break;
        }
    }
}

void SchedulerTask::hand_over(const DateTime& now)
{
    std::vector<ScenarioRun*> due;
    for (ScenarioRun& run : scheduled_)
        if ((run.status == ScenarioRunStatus::SCHEDULED || run.status == ScenarioRunStatus::PENDING) &&
            run.expected_start_time < now) {
            run.status = ScenarioRunStatus::PENDING;
            due.push_back(&run);
        }
    // One that was offered and could not start lets the others go first.
    std::ranges::stable_sort(due, {}, [](const ScenarioRun* run) {
        auto offered = run->start_time ? run->start_time->unix_time() : Duration::min();
        return std::pair(offered, run->expected_start_time.unix_time());
    });
    for (ScenarioRun* run : due) {
        if (active_ && active_->scenario_id == run->scenario_id) {
            run->status = ScenarioRunStatus::SKIPPED;
            get_editor_logger("scheduler")
                .info("A run of " + run->project_name + " is skipped, as the last one still goes on");
            continue;
        }
        run->start_time = now;
        Q_EMIT progress(QString::fromStdString(projects_.at(run->scenario_id).file->string()),
                        QString::fromStdString(run->id));
        return;
    }
}

std::vector<ScenarioRun> SchedulerTask::runs() const
{
    std::vector<ScenarioRun> runs = scheduled_;
    if (active_)
        runs.insert(runs.begin(), *active_);
    return runs;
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
    run_with(id).status = ScenarioRunStatus::SKIPPED;
    Q_EMIT runs_changed();
}

void SchedulerTask::notify_run_running(const std::string& id)
{
    if (active_)
        throw RuntimeError("Cannot set deployed run, already running a scenario");
    active_ = run_with(id);
    active_->status = ScenarioRunStatus::RUNNING;
    std::erase_if(scheduled_, [&](const ScenarioRun& run) { return run.id == id; });
    Q_EMIT runs_changed();
}

void SchedulerTask::notify_run_finished(ScenarioRunStatus status)
{
    if (!active_)
        throw RuntimeError("Cannot complete run, no run is running");
    if (status != ScenarioRunStatus::COMPLETED && status != ScenarioRunStatus::FAILED)
        throw ValueError("Cannot complete run with status=" + enum_text(status));
    std::erase_if(scheduled_,
                  [](const ScenarioRun& run) { return run.status == ScenarioRunStatus::SKIPPED; });
    active_.reset();
    Q_EMIT runs_changed();
}

}
