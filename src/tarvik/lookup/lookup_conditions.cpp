#include "tarvik/lookup/lookup_conditions.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/time_limit.h"
#include "tarvik/base/type_name.h"
#include "tarvik/geometry/results.h"
#include "tarvik/logging/image.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr double SECONDS_BETWEEN_LOOKS = 2;
const std::vector<std::vector<BoundBox>> STILL_THERE{{}};

}

ConditionResult BaseCondition::evaluate_in_cycle(double timeout)
{
    const double start = monotonic_time();
    const TimeLimit limit(timeout);
    while (true) {
        ConditionResult result = one_evaluation();
        double elapsed = monotonic_time() - start;
        if (!repeat_condition(result)) {
            logger().debug("Evaluation success after " + printed(elapsed) + " sec.");
            return result;
        }
        if (elapsed >= timeout) {
            logger().debug("Evaluation failed after " + printed(elapsed) +
                           " sec., running it one more time.");
            return one_evaluation();
        }
        tarvik_sleep(SECONDS_BETWEEN_LOOKS);
    }
}

Screen BaseCondition::stable_screen() const
{
    try {
        return image_collector_->get_stable_screen();
    } catch (const TimeoutError& error) {
        if (TimeLimit::left() != 0.0)
            throw;
        logger().debug("[result] No screen - " + error.message());
        return {};
    }
}

bool BaseCondition::is_new_screen_different(const Screen& new_screen)
{
    if (new_screen.empty())
        return false;
    Screen last = std::exchange(last_screen_, new_screen);
    return last.empty() || !(last == new_screen);
}

std::optional<FoundBoxes> BaseCondition::search(const Screen& stable_screen,
                                                std::optional<int> cross_validation_retries)
{
    try {
        FoundBoxes found = cross_validation_->find_and_validate_search_objects_as_list(
            elements_, {.input_stable_screen = stable_screen,
                        .cross_validation_retries = cross_validation_retries,
                        .ignore_search_object_exceptions = true});
        last_found_ = found.boxes;
        return found;
    } catch (const ScreenNotStableError& error) {
        logger().debug("[result] Exception - " + error.message());
        last_screen_ = {};
        return {};
    }
}

TarvikLoggerAdapter BaseCondition::logger() const
{
    return get_logger_advanced("core.lookup_conditions." + type_name(typeid(*this)), robot_id_);
}

ConditionResult SeeElementCondition::one_evaluation()
{
    Screen screen = stable_screen();
    if (!is_new_screen_different(screen)) {
        logger().debug("[result] Not found elements - same screen");
        return {screen, {}};
    }
    auto found = search(screen);
    if (!found)
        return {screen, {}};
    if (std::ranges::any_of(found->boxes, &std::vector<BoundBox>::empty)) {
        logger().debug("[result] Not found elements");
        return {found->screen, {}};
    }
    logger().debug("[result] Found elements");
    return {found->screen, std::move(found->boxes)};
}

ConditionResult DisappearElementCondition::one_evaluation()
{
    Screen screen = stable_screen();
    if (!is_new_screen_different(screen)) {
        logger().debug("[result] Not found elements, same screen");
        return {screen, STILL_THERE};
    }
    auto found = search(screen, 1);
    if (!found)
        return {screen, STILL_THERE};

    std::vector<BoundBox> boxes = convert_get_result_to_list(found->boxes);
    if (boxes.empty()) {
        logger().info("[result] Not found elements " + joined_forms(elements_, " && "),
                      {.image = found->screen});
        return {found->screen, {}};
    }
    logger().info("[result] Found elements " + joined_forms(elements_, " && "),
                  {.image = logging::Image(found->screen).draw_boxes(boxes), .data = boxes});
    return {found->screen, STILL_THERE};
}

}
