#include "tarvik/runner/image_collector_proxy.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/retry.h"
#include "tarvik/base/time_limit.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double MAX_SCREEN_AGE = 5;        // seconds
constexpr double MAX_WAIT_FOR_SCREEN = 120; // seconds
constexpr double TIME_FOR_A_FRAME = 1;      // seconds, also when the time is up
constexpr int SILENT_WAIT = 10;             // seconds

constexpr std::string_view NO_REACTION =
    "The screen has not changed and settled since the last input. If that input changes nothing, give it "
    "wait=False, or all of them a limit with set_animation_timeout; what never rests can be left out with a "
    "mask or a working area.";
constexpr std::string_view NO_END =
    "The screen has not settled since the last input. If that input starts something long, give it "
    "wait=False "
    "and wait for the result with wait_for; what never rests can be left out with a mask or a working area.";
constexpr std::string_view NO_REST =
    "The screen does not stop changing; what never rests can be left out with a mask or a working area.";

Screen try_twice(const std::function<Screen()>& get)
{
    auto ran_out = [](const std::exception& error) {
        return dynamic_cast<const TimeoutError*>(&error) != nullptr;
    };
    return retry({.attempts = 2, .again = ran_out}, get);
}

}

AnimationTimeout AnimationTimeoutSlot::get() const
{
    std::scoped_lock lock(mutex_);
    return timeout_;
}

void AnimationTimeoutSlot::set(const AnimationTimeout& timeout)
{
    std::scoped_lock lock(mutex_);
    timeout_ = timeout;
}

void ImageCollectorProxy::force_wait_for_screen()
{
    call_remote(*runner_manager_, "force_wait_for_screen");
}

void ImageCollectorProxy::reset_scene_stability_transition()
{
    runner_manager_->reset_stable_transition();
}

void ImageCollectorProxy::wait_scene_stability_transition()
{
    if (!wait_for_rest(ScreenEvent::stable_transition, NO_REACTION))
        give_up("Screen stability transition wasn't detected for way too long.");
}

void ImageCollectorProxy::begin_input()
{
    call_remote(*runner_manager_, "begin_input");
    runner_manager_->forget(ScreenEvent::effect); // of the input before
    runner_manager_->forget(ScreenEvent::input_over);
}

void ImageCollectorProxy::finish_input(double time_to_appear)
{
    call_remote(*runner_manager_, "finish_input", time_to_appear);
    if (!wait_for_rest(ScreenEvent::input_over, NO_END))
        give_up("Screen stability transition wasn't detected for way too long.");
    if (!runner_manager_->wait(ScreenEvent::effect, 0))
        logger().info("The last input has changed nothing on the screen.");
}

// Names what the target is stuck at, where that is known.
void ImageCollectorProxy::give_up(std::string reason) const
{
    if (std::string trouble = runner_manager_->trouble(); !trouble.empty())
        reason += " " + trouble;
    throw TimeoutError(reason);
}

// Whether to go on. Who watches the run learns after a while what it waits for, and how to spare it; who
// reads the log later finds the same beside the error.
bool ImageCollectorProxy::wait_for_rest(ScreenEvent event, std::string_view advice)
{
    auto [seconds, set_by_user] = timeout_->get();
    if (auto left = TimeLimit::left(); left && *left < seconds.value_or(*left + 1)) {
        runner_manager_->wait(event, *left);
        return true;
    }
    bool is_long = !seconds || *seconds > SILENT_WAIT;
    if (is_long) {
        if (runner_manager_->wait(event, SILENT_WAIT))
            return true;
        logger().warning(fmt::format("{} Waiting {}...", advice,
                                     seconds ? fmt::format("up to {} seconds", *seconds) : "on"));
        if (seconds)
            *seconds -= SILENT_WAIT;
    }
    if (runner_manager_->wait(event, seconds) || set_by_user)
        return true;
    logger().warning(std::string(advice));
    return false;
}

Screen ImageCollectorProxy::get_stable_screen()
{
    return try_twice([this] {
        if (!wait_for_rest(ScreenEvent::stable, NO_REST))
            give_up("Screen isn't stable for way too long.");
        return get_current_screen();
    });
}

Screen ImageCollectorProxy::get_current_screen()
{
    return try_twice([this] { return next_screen(); });
}

Screen ImageCollectorProxy::next_screen()
{
    double handed_out = last_handed_out_;
    CapturedScreen latest = _get_latest_screen();
    if (latest.time > handed_out && monotonic_time() - latest.time < MAX_SCREEN_AGE)
        return latest.screen;
    double patience = std::max(TimeLimit::left().value_or(MAX_WAIT_FOR_SCREEN), TIME_FOR_A_FRAME);
    if (!runner_manager_->wait_for_new_screen(std::min(patience, MAX_WAIT_FOR_SCREEN)))
        give_up("Screen wasn't updated for way too long.");
    return _get_latest_screen().screen;
}

CapturedScreen ImageCollectorProxy::_get_latest_screen()
{
    CapturedScreen latest = runner_manager_->last_image();
    double before = last_handed_out_.exchange(latest.time);
    logger().debug(
        fmt::format("The last screen is of {:.3f}, the one before of {:.3f}", latest.time, before));
    return latest;
}

std::shared_ptr<BaseContextSetter> ImageCollectorProxy::set_animation_timeout(std::optional<int> seconds)
{
    const AnimationTimeout next{seconds, true};
    auto former = std::make_shared<AnimationTimeout>(timeout_->get());
    auto apply = [slot = timeout_, next, former] {
        AnimationTimeout current = slot->get();
        if (current.seconds != next.seconds)
            former->seconds = current.seconds;
        if (current.set_by_user != next.set_by_user)
            former->set_by_user = current.set_by_user;
        slot->set(next);
    };
    return make_setting("AnimationTimeoutContext", apply, [slot = timeout_, former] { slot->set(*former); });
}

std::optional<int> ImageCollectorProxy::get_animation_timeout()
{
    return timeout_->get().seconds;
}

void ImageCollectorProxy::set_time_to_stability(double seconds)
{
    call_remote(*runner_manager_, "set_time_to_stability", seconds);
}

std::optional<double> ImageCollectorProxy::get_time_to_stability()
{
    return call_remote<std::optional<double>>(*runner_manager_, "get_time_to_stability");
}

void ImageCollectorProxy::set_target_fps(int fps_limit)
{
    call_remote(*runner_manager_, "set_target_fps", fps_limit);
}

std::optional<int> ImageCollectorProxy::get_target_fps()
{
    return call_remote<std::optional<int>>(*runner_manager_, "get_target_fps");
}

}
