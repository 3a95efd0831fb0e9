#include "tarvik/runner/image_collector.h"

#include "tarvik/runner/working_area.h"

#include <cmath>
#include <fmt/format.h>

namespace tarvik {

ImageCollector::ImageCollector(std::string robot_id, BaseRunnerService& runner_service,
                               const BaseWorkingArea& working_area, int fps_limit, double time_to_stability)
    : BaseService("runner_service", std::move(robot_id)), runner_service_(runner_service),
      working_area_(working_area), pacer_(fps_limit), time_to_stability_(time_to_stability)
{
}

void ImageCollector::update(const CapturedScreen& frame)
{
    last_ = frame.screen;
    runner_service_.set_last_image(frame);
    WorkingAreaSettings settings = working_area_.settings();
    std::optional<Area> watched;
    if (settings.working_area && !settings.check_stability_outside)
        watched = *settings.working_area;
    // The second small change may be a cursor that blinks.
    bool any_change_counts = !has_reacted_ && runner_service_.awaits_reaction();
    has_reacted_ |= checker_.add_next(frame.screen, watched, any_change_counts);
    set_stable(checker_.is_stable(frames_to_stability()));
    runner_service_.notify_new_screen();
}

void ImageCollector::reset()
{
    set_stable(false);
}

std::size_t ImageCollector::frames_to_stability() const
{
    int fps = std::min(pacer_.target_fps(), pacer_.fps());
    return static_cast<std::size_t>(std::max(std::ceil(fps * time_to_stability_), 2.0));
}

void ImageCollector::set_stable(bool stable)
{
    if (stable == is_stable_)
        return;
    is_stable_ = stable;
    if (stable) {
        has_reacted_ = false;
        logger().debug("Detected unstable-stable screen transition", {.image = last_});
        runner_service_.notify_stable();
    } else {
        logger().debug("Detected unstable screen transition");
        runner_service_.notify_unstable();
    }
}

void ImageCollector::force_wait_for_screen()
{
    runner_service_.set_last_image({last_, 0});
}

void ImageCollector::set_target_fps(int fps)
{
    int allowed = std::clamp(fps, 5, 60);
    if (allowed != fps)
        logger().warning(fmt::format("FPS must be between 5 and 60, using {} instead.", allowed));
    pacer_.set_target_fps(allowed);
}

const std::vector<Operation>& image_collector_operations()
{
    static const std::vector<Operation> operations{TARVIK_OPERATION(ImageCollector, force_wait_for_screen),
                                                   TARVIK_OPERATION(ImageCollector, set_time_to_stability),
                                                   TARVIK_OPERATION(ImageCollector, get_time_to_stability),
                                                   TARVIK_OPERATION(ImageCollector, set_target_fps),
                                                   TARVIK_OPERATION(ImageCollector, get_target_fps)};
    return operations;
}

}
