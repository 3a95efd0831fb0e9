#include "tarvik/lookup/lookup_conditions.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/logging/image.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr double SECONDS_BETWEEN_LOOKS = 2;
const std::vector<std::vector<BoundBox>> STILL_THERE{{}};

std::string text_forms(const std::vector<SearchTarget>& objects)
{
    std::vector<std::string> forms;
    for (const SearchTarget& object : objects)
        forms.push_back(object.text_form());
    return join(forms, " && ");
}

}

ConditionResult BaseCondition::evaluate_in_cycle(double timeout)
{
    const double start = monotonic_time();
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

bool BaseCondition::is_new_screen_different(const Screen& new_screen)
{
    Screen last = std::exchange(last_screen_, new_screen);
    return last.empty() || !(last == new_screen);
}

std::optional<FoundBoxes> BaseCondition::search(const std::vector<SearchTarget>& objects,
                                                const Screen& stable_screen,
                                                std::optional<int> cross_validation_retries)
{
    try {
        return cross_validation_->find_and_validate_search_objects_as_list(
            objects, {.input_stable_screen = stable_screen,
                      .cross_validation_retries = cross_validation_retries,
                      .ignore_search_object_exceptions = true});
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
    Screen screen = image_collector_->get_stable_screen();
    if (!is_new_screen_different(screen)) {
        logger().debug("[result] Not found elements - same screen");
        return {screen, {}};
    }
    auto found = search(elements_to_see_, screen);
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
    Screen screen = image_collector_->get_stable_screen();
    if (!is_new_screen_different(screen)) {
        logger().debug("[result] Not found elements, same screen");
        return {screen, STILL_THERE};
    }
    auto found = search(elements_to_disappear_, screen, 1);
    if (!found)
        return {screen, STILL_THERE};

    std::vector<BoundBox> boxes;
    for (const std::vector<BoundBox>& list : found->boxes)
        boxes.insert(boxes.end(), list.begin(), list.end());
    if (boxes.empty()) {
        logger().info("[result] Not found elements " + text_forms(elements_to_disappear_),
                      {.image = found->screen});
        return {found->screen, {}};
    }
    logger().info("[result] Found elements " + text_forms(elements_to_disappear_),
                  {.image = logging::Image(found->screen).draw_boxes(boxes), .data = boxes});
    return {found->screen, STILL_THERE};
}

}
