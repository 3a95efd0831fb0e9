#include "tarvik/runner/runner_manager.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/ipc/helper.h"
#include "tarvik/runner/only_looking.h"
#include "tarvik/runner/runner_events.h"

#include <atomic>

namespace tarvik {

// Seconds. A device that does not start hardly hears that it shall end.
constexpr double MAX_END_AFTER_FAILURE = 5;

// A capture process and what is shared with it.
struct RunnerManager::Runner
{
    Runner(HelperStart start, bool is_paused) : is_paused(is_paused), helper(share(std::move(start))) {}

    RunnerEvents events;
    const std::shared_ptr<FrameStore> frames = std::make_shared<FrameStore>();
    std::atomic<bool> is_paused;
    Helper helper;

private:
    HelperStart share(HelperStart start) const
    {
        start.shared = events.descriptors();
        start.shared.push_back(frames->descriptor());
        return start;
    }
};

RunnerManager::RunnerManager(DeviceSpecs specs, const TarvikConfig& config, std::string robot_id,
                             std::shared_ptr<BaseStreamingManager> streaming_manager, RunnerTimeouts timeouts)
    : BaseRunnerManager(std::move(robot_id), std::move(specs), std::move(streaming_manager)),
      logging_(config.logger), timeouts_(timeouts)
{
}

RunnerManager::~RunnerManager()
{
    try {
        close();
    } catch (const std::exception& error) {
        logger().exception("Closing the runner failed", error);
    }
}

void RunnerManager::start(bool pause, const std::optional<std::filesystem::path>& logging_folder)
{
    logger().debug("Starting runner");
    std::shared_ptr<Runner> runner;
    {
        std::lock_guard lock(mutex_);
        if (runner_)
            throw RuntimeError("RunnerManager is already running");
        ValueMap settings{{"robot_id", robot_id()},
                          {"specs", sent(specs())},
                          {"is_paused", pause},
                          {"is_streamed", streaming_enabled()},
                          {"rdp_log_level", get_logger(RDPDeviceConstants::LOGGER).level()}};
        runner_ = runner = std::make_shared<Runner>(HelperStart{.mode = "runner",
                                                                .name = "Runner",
                                                                .title = "tarvik_runner_" + robot_id(),
                                                                .process_name = "RunnerProcess_" + robot_id(),
                                                                .log_folder = logging_folder,
                                                                .logging = logging_,
                                                                .settings = settings},
                                                    pause);
    }
    try {
        if (streaming_enabled())
            streaming_manager()->activate_robot(robot_id(), runner->frames, logging_folder);
        logger().debug("Waiting for worker process start.");
        if (!runner->helper.wait(runner->events.started, timeouts_.start))
            throw TimeoutError("Failed to start worker process");
    } catch (...) { // an interrupt of the host too
        std::string ending = runner->helper.ending(), failure = runner->helper.failure();
        end(std::min(timeouts_.end, MAX_END_AFTER_FAILURE));
        if (!ending.empty() && failure.empty())
            throw ChildProcessNotAliveError("Worker process is not alive: " + ending + ".");
        throw;
    }
    logger().debug("Worker process started successfully.");
}

bool RunnerManager::is_started() const
{
    std::lock_guard lock(mutex_);
    return runner_ != nullptr;
}

void RunnerManager::close()
{
    end(timeouts_.end);
}

void RunnerManager::end(double timeout)
{
    std::shared_ptr<Runner> runner;
    {
        std::lock_guard lock(mutex_);
        std::swap(runner, runner_);
    }
    if (!runner)
        return;
    logger().debug("Closing runner");
    for (const SharedEvent* event : {&runner->events.stable, &runner->events.stable_transition,
                                     &runner->events.new_screen, &runner->events.input_over})
        event->set(); // nobody waits any longer
    if (!runner->helper.stop(timeout))
        logger().error("Worker process could not be exited safely. Terminating forcefully.");
    if (streaming_enabled())
        streaming_manager()->deactivate_robot(robot_id());
}

std::shared_ptr<RunnerManager::Runner> RunnerManager::running() const
{
    std::lock_guard lock(mutex_);
    if (!runner_)
        throw RuntimeError("RunnerManager is not yet running");
    return runner_;
}

std::shared_ptr<RunnerManager::Runner> RunnerManager::unpaused() const
{
    auto runner = running();
    if (runner->is_paused)
        throw RuntimeError("Can't execute any command, robot is paused");
    return runner;
}

void RunnerManager::pause()
{
    auto runner = running();
    runner->is_paused = true;
    runner->helper.tell("pause");
}

void RunnerManager::unpause()
{
    auto runner = running();
    runner->helper.tell("unpause");
    runner->is_paused = false;
}

void RunnerManager::check_doubt(Runner& runner)
{
    if (!runner.events.doubted.is_set())
        return;
    runner.events.doubted.clear();
    if (std::string doubt = runner.helper.call(DOUBT).as_text(); !doubt.empty()) // nobody else has been told
        throw RuntimeError(doubt);
}

void RunnerManager::check_target(Runner& runner)
{
    if (OnlyLooking::is_so())
        return;
    check_doubt(runner);
    if (!runner.events.replaced.is_set())
        return;
    runner.events.replaced.clear();
    throw RuntimeError(BROWSER_REPLACED + runner.helper.call(REASON_OF_LOSS).as_text());
}

Value RunnerManager::mediate_command(std::string_view name, const ValueList& arguments)
{
    auto runner = unpaused();
    check_target(*runner);
    Value result = runner->helper.call(name, arguments);
    check_doubt(*runner);
    return result;
}

CapturedScreen RunnerManager::last_image()
{
    auto runner = running();
    runner->helper.check();
    check_target(*runner);
    Frame frame = runner->frames->latest(FramePlace::last_image);
    return {frame.screen, frame.time};
}

std::string RunnerManager::trouble() const
{
    std::lock_guard lock(mutex_);
    return runner_ ? runner_->helper.trouble() : "";
}

bool RunnerManager::wait(ScreenEvent event, std::optional<double> timeout)
{
    auto runner = unpaused();
    if (event == ScreenEvent::new_screen)
        runner->events.screen_wanted.set();
    bool came = runner->helper.wait(runner->events.of(event), timeout);
    check_target(*runner);
    return came;
}

void RunnerManager::forget(ScreenEvent event)
{
    auto runner = running();
    runner->helper.check();
    runner->events.of(event).clear();
}

}
