/*
 * Takes a scheduled run through a chain of steps: the scheduler's offer is read in the background,
 * its project replaces the open one, its robot is connected, its secrets are awaited, and then the
 * scenario starts. The member next_ carries the offer from the opened project to begin_next(),
 * which takes it out. The user may act between the steps, so begin_next() checks the conditions
 * again instead of relying on those that open() found. The end of a run comes back through
 * on_run_ended(), which reports to the scheduler and closes the robot.
 */
#include "editor/ui/window/auto_mode.h"

#include "editor/core/log/editor_log.h"

namespace tarvik::editor {

namespace {

Logger& logger()
{
    return get_editor_logger("main");
}

struct PreparedRun
{
    Project project;
    RunProfile profile;
};

// Works on a background thread with copies of its arguments and touches no member of AutoMode.
// Whatever it throws reaches the failure handler in open(), which skips the run; the project on
// the screen is replaced after both parts have been loaded.
PreparedRun prepare(const std::filesystem::path& file, const ProfileStore& profiles)
{
    Project project = Project::from_file(file);
    const auto& schedule = project.scenario.schedule;
    if (!schedule)
        throw ValueError("Schedule settings are not set for project_path=" + file.string());
    if (!schedule->run_profile)
        throw ValueError("Run profile is not set for project_path=" + file.string());
    const auto profile = profiles.find(*schedule->run_profile);
    if (!profile)
        throw ValueError("Run profile profile_name='" + *schedule->run_profile + "' does not exist");
    return {std::move(project), profiles.load(*profile)};
}

}

AutoMode::AutoMode(ProjectManager& projects, ProjectSecrets& secrets, RobotSession& robot, RunSession& run,
                   ProfileStore profiles, Window window, QObject* parent)
    : QObject(parent), projects_(projects), secrets_(secrets), robot_(robot), run_(run),
      profiles_(std::move(profiles)), window_(std::move(window))
{
    on(&projects_, &ProjectManager::saved, this, [this] {
        if (scheduler_)
            scheduler_->serve(*projects_.project().file);
    });
    // Queued, so the slot runs after the robot session has finished telling its state. By then the
    // state may have moved on, which is why on_robot_changed() asks for the current one.
    on(&robot_, &RobotSession::state_changed, this, &AutoMode::on_robot_changed, Qt::QueuedConnection);
    // Remembered at the start, so the robot is still closed at the end if Auto Mode is switched
    // off during the run.
    on(&run_, &RunSession::started, this, [this] { closes_robot_ = is_on(); });
    on(
        &run_, &RunSession::ended, this,
        [this](const std::optional<RunFailure>& failure) { on_run_ended(failure.has_value()); },
        Qt::QueuedConnection);
}

void AutoMode::start(const std::vector<std::string>& project_files)
{
    logger().info("Switching to SCHEDULED execution mode");
    const auto in_background = [this](std::function<void()> work, const std::function<void()>& then) {
        // The continuation is called after a failure too, or the scheduler would wait for it
        // without end.
        planning_.run(std::move(work), then, [then](std::exception_ptr failure) {
            log_failure("The schedules can't be read", failure);
            then();
        });
    };
    scheduler_ = new SchedulerTask({project_files.begin(), project_files.end()}, {}, DateTime::now_local,
                                   in_background);
    scheduler_->setParent(this);
    on(scheduler_, &SchedulerTask::runs_changed, this, &AutoMode::changed);
    on(scheduler_, &SchedulerTask::progress, this, [this](const QString& file, const QString& id) {
        open({id.toStdString(), file.toStdString()});
    });
    scheduler_->start();
}

void AutoMode::stop()
{
    if (!scheduler_)
        return;
    logger().info("Switching to MANUAL execution mode");
    // The pointer is cleared before changed() is emitted, so listeners already see is_on() as
    // false. An offer in next_ may remain: begin_next() then finds no scheduler and closes the
    // robot.
    std::exchange(scheduler_, nullptr)->deleteLater(); // it may be telling us something
    opening_.drop();
    planning_.drop();
    Q_EMIT changed();
}

bool AutoMode::is_at_work() const
{
    return next_ || (scheduler_ && scheduler_->is_scenario_running());
}

std::vector<ScenarioRun> AutoMode::runs() const
{
    return scheduler_ ? scheduler_->runs() : std::vector<ScenarioRun>();
}

// Nothing would be lost, and no open dialog would give its answer to the wrong project.
bool AutoMode::may_take_over() const
{
    return !run_.is_running() && !is_opening() && !secrets_.is_copying() &&
           !projects_.project().unsaved_changes && window_.is_left_alone();
}

// A run that does not start here is offered again. One that never could is skipped.
void AutoMode::open(const Offer& offer)
{
    // Refusing leaves the offer unreported, neither running nor skipped. While another project is
    // being read, may_take_over() is false as well, so two offers can't overlap.
    if (!may_take_over() || robot_.state() != RobotSession::State::CLOSED)
        return logger().info("A scheduled run waits for its turn: " + offer.project_file.string());
    Q_EMIT takes_over();
    opening_.run([file = offer.project_file, profiles = profiles_] { return prepare(file, profiles); },
                 [this, offer](PreparedRun run) {
                     projects_.open(std::move(run.project));
                     // Must be set before the robot opens, since on_robot_changed() begins nothing
                     // without it.
                     next_ = offer;
                     robot_.open(std::move(run.profile));
                     Q_EMIT changed();
                 },
                 [this, offer](std::exception_ptr failure) {
                     log_failure("A scheduled run is skipped", failure);
                     // The schedule may have changed while the file was read, and the run may be
                     // gone from it. This handler uses scheduler_ unchecked, so stop() has to drop
                     // opening_ along with the scheduler.
                     if (scheduler_->has_run(offer.id))
                         scheduler_->notify_run_skipped(offer.id);
                 });
    Q_EMIT changed();
}

// A robot that failed, or that the user has closed: the run is offered again.
void AutoMode::on_robot_changed()
{
    if (robot_.state() == RobotSession::State::CLOSED || robot_.state() == RobotSession::State::CLOSING)
        next_.reset();
    else if (next_ && robot_.state() == RobotSession::State::OPEN)
        secrets_.when_read([this] { begin_next(); });
}

// As soon as its robot and its secrets are there, unless the user has begun something meanwhile.
void AutoMode::begin_next()
{
    // Several calls may be waiting for the secrets; the first one takes the offer and the others
    // end here.
    if (!next_ || robot_.state() != RobotSession::State::OPEN)
        return;
    const Offer offer = *std::exchange(next_, {});
    // The robot was opened for this run, so it is closed again when the schedule no longer has the
    // run, the user is busy or another project is open.
    if (!scheduler_ || !scheduler_->has_run(offer.id) || !may_take_over() ||
        projects_.project().file != offer.project_file)
        return robot_.close();
    // Comes before the start, because on_run_ended() reports an end if the scheduler counts a run
    // as running.
    scheduler_->notify_run_running(offer.id);
    logger().info("The scheduled run of " + projects_.project().name + " begins");
    ScenarioRunStatus status = ScenarioRunStatus::COMPLETED; // where there is nothing to do
    try {
        // Once the scenario has started, on_run_ended() does the rest. If there was nothing to run
        // or the start threw, no end will be told, so the lines below report it and close the
        // robot.
        if (window_.run_scenario())
            return;
    } catch (const std::exception& error) {
        logger().exception("The scheduled run could not begin", error);
        status = ScenarioRunStatus::FAILED;
    }
    end_run(status);
    robot_.close();
}

void AutoMode::on_run_ended(bool has_failed)
{
    // A run the user started is not reported to the scheduler, yet its robot is closed too if Auto
    // Mode was on when it began.
    if (scheduler_ && scheduler_->is_scenario_running())
        end_run(has_failed ? ScenarioRunStatus::FAILED : ScenarioRunStatus::COMPLETED);
    // Taking the flag out makes it count for one run.
    if (std::exchange(closes_robot_, false))
        robot_.close();
}

// Needs a scheduler; both callers have checked for one. A run that had nothing to do is logged as
// succeeded.
void AutoMode::end_run(ScenarioRunStatus status)
{
    scheduler_->notify_run_finished(status);
    logger().info("The scheduled run of " + projects_.project().name + " has " +
                  (status == ScenarioRunStatus::FAILED ? "failed" : "succeeded"));
}

}

#include "moc_auto_mode.cpp"
