#include "tarvik/runner/runner_process.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/retry.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/type_name.h"
#include "tarvik/device/has_doubts.h"
#include "tarvik/device/unreachable.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>
#include <limits>
#include <opencv2/core.hpp>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr double DEVICE_TIMEOUT = RunnerServiceConstants::TIMEOUT_FOR_SUBPROCESS;
constexpr double FIRST_SCREEN_TIMEOUT = 10; // a target that never showed one will hardly do so later
constexpr double DEVICE_PAUSE = 0.25;       // seconds between two looks at a device that one waits for
constexpr double PAUSE_BETWEEN_STARTS = 1;  // seconds
constexpr double SHORT_SESSION = 30;        // seconds
constexpr int MAX_SHORT_SESSIONS = 3;
constexpr double BUSY_TIME = 1;                // seconds after a command in which the screen likely changes
constexpr double TIME_TO_GO_ON = 0.02;         // seconds in which a scenario sends the next part of an input
constexpr double TIME_TO_DOUBT = 60;           // seconds after a command; what comes later has other causes
constexpr double MAX_STILL_SCREEN_LOAD = 0.02; // of one core, for looking at a screen that does not change
constexpr double MAX_STILL_PERIOD = 0.2;       // seconds between two looks at it

}

RunnerProcess::RunnerProcess(ParentProcess& parent)
    : BaseService("services", parent.settings()["robot_id"].as_text()), parent_(parent), events_(parent, 0),
      frames_(std::make_shared<FrameStore>(parent.take_shared(events_.descriptors().size()))),
      specs_(received<DeviceSpecs>(parent.settings()["specs"])),
      feed_(robot_id(), frames_, events_, parent.settings()["is_streamed"].as_bool()),
      is_paused_(parent.settings()["is_paused"].as_bool())
{
    logger().info(fmt::format("Runner process started with PID {}", getpid()));
    set_capture_store(frames_);
    cv::setNumThreads(1); // several win little time for one frame, and cost twice the work
    RunFolder run_folder;
    if (const Value& folder = parent.start()["log_folder"]; folder.is_text())
        run_folder = folder.as_text();
    device_ = get_device(robot_id(), specs_, run_folder);
}

void RunnerProcess::run()
{
    try {
        device_->start();
        wait_for_device("Unable to start device");
        loop();
    } catch (const std::exception& error) {
        logger().error("Error occurred in main loop - closing device");
        parent_.report_failure(error);
        close_device();
        throw;
    }
    logger().debug("Stop event triggered - closing device");
    close_device();
}

void RunnerProcess::close_device()
{
    try {
        device_->close();
        logger().debug("Closing finished");
    } catch (const std::exception& error) {
        logger().exception("Closing the device failed", error);
    }
}

void RunnerProcess::loop()
{
    if (is_paused_)
        events_.started.set();
    while (!parent_.wants_end()) {
        serve_commands();
        if (!is_paused_ && !parent_.wants_end() && time_to_next_frame() <= 0)
            capture();
    }
}

void RunnerProcess::serve_commands()
{
    std::optional<double> patience;
    if (!is_paused_)
        patience = std::max(time_to_next_frame(), 0.0);
    while (auto command = parent_.next_command(patience, events_.screen_wanted)) {
        execute(*command);
        feed_.reset();
        busy_until_ = monotonic_time() + BUSY_TIME;
        patience = feed_.collector().is_being_sent() ? TIME_TO_GO_ON : 0; // a capture would hold the input up
    }
    if (events_.screen_wanted.is_set()) {
        events_.screen_wanted.clear();
        busy_until_ = monotonic_time() + BUSY_TIME;
    }
}

// A still screen is looked at less often, the more looking costs.
double RunnerProcess::time_to_next_frame() const
{
    double period = 1.0 / feed_.pacer().target_fps(), now = monotonic_time();
    if (feed_.is_stable() && now > busy_until_) {
        std::chrono::duration<double> cost = feed_.pacer().average_time_per_frame();
        period = std::max(period, std::min(cost.count() / MAX_STILL_SCREEN_LOAD, MAX_STILL_PERIOD));
    }
    return last_capture_ + period - now;
}

bool RunnerProcess::is_at_work() const
{
    return monotonic_time() < busy_until_ + TIME_TO_DOUBT;
}

void RunnerProcess::capture()
{
    last_capture_ = monotonic_time();
    feed_.pacer().check({}, false);
    try {
        if (!device_->is_running())
            return replace_device();
        if (auto screen = take_screen()) {
            note_doubt(is_at_work());
            feed_.show(*screen, last_capture_);
            feed_.pacer().update();
            if (has_dealt_with_input()) {
                note_doubt(is_at_work());
                feed_.collector().end_input();
            }
            if (!events_.started.is_set()) {
                logger().debug("Notifying main process - thread started and ready");
                events_.started.set();
            }
        }
    } catch (const ReconnectingError&) {
        wait_for_reconnect();
    }
}

// Nothing where the frame has to be skipped: an alert on a page, for one, makes a capture fail.
std::optional<Screen> RunnerProcess::take_screen()
{
    try {
        Screen screen = device_->get_screen();
        failing_since_.reset();
        return screen;
    } catch (const ReconnectingError&) {
        throw;
    } catch (const std::exception& error) {
        if (parent_.wants_end())
            return std::nullopt;
        if (!failing_since_)
            logger().exception("The screen cannot be captured, trying on", error);
        note_loss(error);
        failing_since_ = failing_since_.value_or(last_capture_);
        if (last_capture_ - *failing_since_ >
            (events_.started.is_set() ? DEVICE_TIMEOUT : FIRST_SCREEN_TIMEOUT))
            throw;
        return std::nullopt;
    }
}

bool RunnerProcess::has_dealt_with_input()
{
    auto effect = feed_.collector().awaited_effect();
    try {
        return effect && device_->has_dealt_with_input(*effect);
    } catch (const std::exception& error) { // the next capture will tell more
        logger().debug(fmt::format("The target does not tell whether it is done: {}", error.what()));
        note_loss(error);
        return false;
    }
}

void RunnerProcess::execute(const Command& command)
{
    if (command.name == "pause" || command.name == "unpause") {
        is_paused_ = command.name == "pause";
        return;
    }
    if (command.name == REASON_OF_LOSS)
        return parent_.answer(command, std::exchange(loss_, {}));
    if (command.name == DOUBT)
        return parent_.answer(command, std::exchange(doubt_, {}));
    for (int tries = 0; tries < RunnerServiceConstants::MAX_CALL_TRIES; ++tries)
        try {
            if (is_loss_told_) // whoever has heard of it means the new browser
                replace_device();
            check_doubt();
            logger().debug(fmt::format("Calling command `{}`", command.name));
            auto result = find_and_run({{*device_, device_operations()}}, command.name, command.arguments);
            if (!result)
                result = run_operation(feed_.services(), command.name, command.arguments);
            note_doubt(true);
            return parent_.answer(command, *result);
        } catch (const ReconnectingError&) {
            wait_for_reconnect();
        } catch (const UnreachableError&) {
            replace_device();
        } catch (const std::exception& error) {
            logger().exception(fmt::format("Command `{}` failed", command.name), error);
            is_loss_told_ = command.wants_answer && has_pages() && !device_->is_running();
            note_loss(error);
            if (is_loss_told_)
                parent_.answer(command, RuntimeError(BROWSER_REPLACED + std::exchange(loss_, {})));
            else
                parent_.answer(command, error);
            return;
        }
    throw TimeoutError(fmt::format("Could not call function `{}` in {}", command.name,
                                   RunnerServiceConstants::MAX_CALL_TRIES));
}

// Such as "The page 'https://example.org/' has crashed."
void RunnerProcess::note_loss(const std::exception& error)
{
    if (!device_->is_running() && error_type_of(error).name == "ConnectionError")
        loss_ = fmt::format(" {}", error.what());
}

// The scenario learns of it before it learns that its input is over.
void RunnerProcess::note_doubt(bool is_at_work)
{
    auto* target = dynamic_cast<HasDoubts*>(device_.get());
    std::string doubt = target ? target->take_doubt() : "";
    if (doubt.empty() || !is_at_work)
        return;
    doubt_ = std::move(doubt);
    events_.doubted.set();
}

// What comes next may build on what the last input has not done.
void RunnerProcess::check_doubt()
{
    if (doubt_.empty())
        return;
    events_.doubted.clear();
    throw RuntimeError(std::exchange(doubt_, {}));
}

void RunnerProcess::replace_device()
{
    note_doubt(is_at_work());
    device_->check_replacement();
    std::string name = type_name(typeid(*device_));
    logger().info(fmt::format("Closing device {} and creating new one", name));
    close_device();
    if (!has_pages())
        check_rival();
    device_ = get_device(robot_id(), specs_);
    start_anew();
    wait_for_device("Unable to start device");
    session_start_ = monotonic_time();
    feed_.collector().begin_anew();
    if (has_pages() && !std::exchange(is_loss_told_, false)) {
        events_.replaced.set();
        events_.stable_transition.set(); // nobody waits for a page that is gone
        events_.input_over.set();
    }
}

// A machine that is restarted can't be reached for a while.
void RunnerProcess::start_anew()
{
    const double end = monotonic_time() + DEVICE_TIMEOUT;
    retry({.attempts = std::numeric_limits<int>::max(),
           .wait = [](int) { return PAUSE_BETWEEN_STARTS; },
           .again =
               [&](const std::exception& error) {
                   return dynamic_cast<const UnreachableError*>(&error) && monotonic_time() < end &&
                          !parent_.wants_end();
               },
           .on_failure =
               [&](const FailedAttempt& attempt) {
                   if (attempt.number == 1)
                       logger().warning(fmt::format("Waiting for the target: {}", attempt.error.what()));
               }},
          [this] { device_->start_again(); });
}

// Where two share an account of a remote desktop, each ends the other's session with its own. A robot that
// never gave up would lock a person out, and work half blind beside another robot.
void RunnerProcess::check_rival()
{
    const bool is_short = monotonic_time() < session_start_ + SHORT_SESSION;
    short_sessions_ = is_short ? short_sessions_ + 1 : 0;
    if (short_sessions_ == MAX_SHORT_SESSIONS)
        throw ConnectionError("The robot's session was ended again and again. Somebody else, or another "
                              "robot, seems to be signed in with the same account. Give the robot an account "
                              "of its own, or end the other connection.");
}

// A remote desktop goes on where it was; the pages of a browser are gone with it.
bool RunnerProcess::has_pages() const
{
    return std::holds_alternative<WebDeviceSpecs>(specs_);
}

void RunnerProcess::wait_for_device(const std::string& problem)
{
    wait_while(
        [this] { return !device_->is_running(); },
        fmt::format("{} with {} device, check logs for more details.", problem, type_name(typeid(*device_))));
}

void RunnerProcess::wait_for_reconnect()
{
    const bool was_at_work = is_at_work();
    logger().info("Waiting for device to reconnect");
    wait_while([this] { return device_->is_reconnecting(); },
               fmt::format("Could not reconnect device. The remote desktop can't be reached for {} seconds: "
                           "look whether it is switched on, and at the network.",
                           DEVICE_TIMEOUT));
    note_doubt(was_at_work);
}

void RunnerProcess::wait_while(const std::function<bool()>& condition, const std::string& problem) const
{
    double end = monotonic_time() + DEVICE_TIMEOUT;
    while (condition() && !parent_.wants_end()) {
        if (monotonic_time() > end)
            throw TimeoutError(problem);
        tarvik_sleep(DEVICE_PAUSE);
    }
}

void run_runner(ParentProcess& parent)
{
    auto level = static_cast<int>(parent.settings()["rdp_log_level"].as_integer());
    if (level != 0) // somebody chose one
        get_logger(RDPDeviceConstants::LOGGER).set_level(level);
    RunnerProcess(parent).run();
}

}
