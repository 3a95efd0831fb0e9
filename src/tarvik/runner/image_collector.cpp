#include "tarvik/runner/image_collector.h"

#include "tarvik/base/sleep.h"
#include "tarvik/runner/working_area.h"

#include <cmath>
#include <fmt/format.h>

namespace tarvik {

constexpr double RESTLESS_TIME = 3; // seconds; who moves for longer may do so for ever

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
    const bool awaits_reaction = runner_service_.awaits_reaction();
    const bool awaits_effect = (awaits_reaction && was_stable_) || is_being_sent_ || is_awaited_;
    if (!was_stable_ && !awaits_effect) // before the first input, everything moves by itself
        own_motion_.begin_input(frame.time);
    if (awaits_reaction && was_stable_ && !awaited_reaction_) // so something has been or will be sent
        own_motion_.begin_input(frame.time);
    awaited_reaction_ = awaits_reaction;
    const Screen screen = own_motion_.calmed(frame.screen, frame.time, watched, awaits_effect);
    // The second small change may be a cursor that blinks.
    const bool any_change_counts = !has_reacted_ && awaits_reaction;
    const bool has_changed = checker_.add_next(screen, watched, any_change_counts);
    has_reacted_ |= has_changed;
    effect_.add(screen, frame.time, watched, has_changed);
    if (effect_.effect().last_change)
        runner_service_.notify_effect();

    const bool is_still = checker_.is_stable(frames_to_stability()), moves = !checker_.is_stable(1);
    is_motion_normal_ &= !is_still && !runner_service_.awaits_reaction();
    if (is_still || (moves && !is_motion_normal_))
        set_stable(is_still);
    runner_service_.notify_new_screen();
}

void ImageCollector::begin_anew()
{
    checker_ = {};
    effect_ = {};
    effect_.begin(monotonic_time(), false); // whoever waits for the end of an input still does
    own_motion_ = {};
    is_motion_normal_ = was_stable_ = false;
    reset();
}

void ImageCollector::begin_input()
{
    const double now = monotonic_time();
    const bool moves_long = !is_stable_ && now - unstable_since_ > RESTLESS_TIME;
    effect_.begin(now, is_motion_normal_ || moves_long);
    own_motion_.begin_input(now);
    is_being_sent_ = true;
    is_awaited_ = false;
}

void ImageCollector::finish_input(double time_to_appear)
{
    force_wait_for_screen();
    effect_.finish(monotonic_time(), time_to_appear);
    is_awaited_ = true;
    is_being_sent_ = false;
}

std::optional<VisibleEffect> ImageCollector::awaited_effect() const
{
    if (!is_awaited_ || effect_.effect().last_picture < effect_.effect().sent)
        return {};
    VisibleEffect effect = effect_.effect();
    effect.wanted_rest = wanted_rest_;
    return effect;
}

void ImageCollector::end_input()
{
    is_awaited_ = false;
    is_motion_normal_ = effect_.effect().last_change == effect_.effect().last_picture;
    set_stable(true);
    runner_service_.notify_input_over();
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
    if (!stable)
        unstable_since_ = monotonic_time();
    if (stable) {
        was_stable_ = true;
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
                                                   TARVIK_OPERATION(ImageCollector, begin_input),
                                                   TARVIK_OPERATION(ImageCollector, finish_input),
                                                   TARVIK_OPERATION(ImageCollector, set_time_to_stability),
                                                   TARVIK_OPERATION(ImageCollector, get_time_to_stability),
                                                   TARVIK_OPERATION(ImageCollector, set_target_fps),
                                                   TARVIK_OPERATION(ImageCollector, get_target_fps)};
    return operations;
}

}
