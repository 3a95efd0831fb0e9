#include "tarvik/robot/actions/screens.h"

#include "tarvik/base/printed.h"

namespace tarvik {

Screen GetStableScreen::execute(ServiceFactory& services) const
{
    logger().info("-> Get stable screen");
    Screen screen = services.image_collector_service()->get_stable_screen();
    logger().debug("[result] get_stable_screen", {.image = screen});
    return screen;
}

Screen GetCurrentScreen::execute(ServiceFactory& services) const
{
    logger().info("-> Get current screen");
    Screen screen = services.image_collector_service()->get_current_screen();
    logger().debug("[result] get_current_screen", {.image = screen});
    return screen;
}

std::shared_ptr<BaseContextSetter> SetAnimationTimeout::execute(ServiceFactory& services) const
{
    logger().info("-> Set animation timeout to " + printed(timeout.get()));
    return services.image_collector_service()->set_animation_timeout(timeout);
}

std::optional<int> GetAnimationTimeout::execute(ServiceFactory& services) const
{
    logger().info("-> Get animation timeout");
    std::optional<int> seconds = services.image_collector_service()->get_animation_timeout();
    logger().debug("[result] get_animation_timeout: " + printed(seconds));
    return seconds;
}

void SetScreenStabilityTime::execute(ServiceFactory& services) const
{
    logger().info("-> Set screen stability time to " + printed(time_to_stability.get()));
    services.image_collector_service()->set_time_to_stability(time_to_stability);
}

std::optional<double> GetScreenStabilityTime::execute(ServiceFactory& services) const
{
    logger().info("-> Get screen stability time");
    std::optional<double> seconds = services.image_collector_service()->get_time_to_stability();
    logger().debug("[result] get_screen_stability_time: " + printed(seconds));
    return seconds;
}

void SetTargetFPS::execute(ServiceFactory& services) const
{
    logger().info("-> Set target FPS to " + printed(fps_limit.get()));
    services.image_collector_service()->set_target_fps(fps_limit);
}

std::optional<int> GetTargetFPS::execute(ServiceFactory& services) const
{
    logger().info("-> Get target FPS");
    std::optional<int> fps = services.image_collector_service()->get_target_fps();
    logger().debug("[result] get_target_fps: " + printed(fps));
    return fps;
}

TARVIK_NO_ARGUMENTS(GetStableScreen)
TARVIK_NO_ARGUMENTS(GetCurrentScreen)
TARVIK_PLAIN_RECORD(SetAnimationTimeout, timeout)
TARVIK_NO_ARGUMENTS(GetAnimationTimeout)
TARVIK_PLAIN_RECORD(SetScreenStabilityTime, time_to_stability)
TARVIK_NO_ARGUMENTS(GetScreenStabilityTime)
TARVIK_PLAIN_RECORD(SetTargetFPS, fps_limit)
TARVIK_NO_ARGUMENTS(GetTargetFPS)

}
