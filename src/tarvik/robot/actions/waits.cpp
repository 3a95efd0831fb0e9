/*
 * Two waits on the screen: one for elements to be found, one for them to be gone. Each action's
 * check() refuses bad arguments, and its execute() logs the request, gets the outcome from the
 * lookup or from a condition run in a cycle, and logs that too. When the time runs out,
 * ignore_timeout_exception decides between reporting through fail_search and returning a plain
 * result. That result is built so that its lists can't be matched to the elements.
 */
#include "tarvik/robot/actions/waits.h"

#include "tarvik/logging/image.h"
#include "tarvik/lookup/lookup_service.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/robot/search_failure.h"
#include "tarvik/runner/runner_manager_base.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// One list with a box in it is enough: {{}, {box}} gives true, while {{}, {}} and no lists at all
// give false.
bool found_any(const ManyBoxes& boxes)
{
    return std::ranges::any_of(boxes, [](const auto& list) { return !list.empty(); });
}

// Shared by both check() methods. Zero passes because it stands for a wait without a time limit of
// its own; -1 throws.
void check_timeout(int timeout)
{
    if (timeout < 0)
        throw ValueError("Timeout must be >= 0");
}

}

void WaitForElements::check() const
{
    check_timeout(timeout);
}

ManyBoxes WaitForElements::execute(ServiceFactory& services) const
{
    logger().info(
        fmt::format("-> Wait for elements, timeout={}: {}", timeout, joined_forms(elements, " && ")));
    auto [screen, boxes] = services.lookup_service()->lookup_as_list(elements, timeout, true);
    if (!found_all(boxes)) {
        if (!ignore_timeout_exception) {
            SearchObjectError failure(fmt::format("Search-objects {} not found in {} seconds.",
                                                  joined_forms(elements, " && "), timeout),
                                      elements, screen);
            failure.add_trouble(services.runner_manager()->trouble());
            fail_search(failure, exception_to_raise, logger(), services, "wait_for");
        }
        logger().debug("[result] wait_for_element - ignore timeout exception");
        // One entry however many elements were asked for, so a caller that ignores timeouts can't
        // index the result by element.
        return ManyBoxes(1);
    }
    logger().debug(
        "[result] wait_for_element",
        {.image = logging::Image(screen).draw_boxes(convert_get_result_to_list(boxes)), .data = boxes});
    log_other_texts(logger(), elements, boxes);
    return boxes;
}

void WaitUntilDisappear::check() const
{
    // Comes first, so a negative timeout together with an area is reported as the ValueError.
    check_timeout(timeout);
    for (const SearchTarget& element : elements)
        if (element.area())
            throw TypeError("Only search objects can disappear, not " + element.text_form());
}

namespace {

// What is still on the screen when the time has run out; nothing = all are gone. Waits do not tell which
// elements are left.
std::optional<FoundBoxes> wait_until_gone(const WaitUntilDisappear& wait, ServiceFactory& services)
{
    auto cross_validation = services.cross_validation_service();
    // Zero skips the cycle and looks once. A missing element is the wanted outcome here, so the
    // search is told not to throw for it. This is the one path that hands real boxes of the
    // remaining elements to the caller.
    if (wait.timeout == 0) {
        FoundBoxes found = cross_validation->find_and_validate_search_objects_as_list(
            wait.elements, {.ignore_search_object_exceptions = true});
        return found_any(found.boxes) ? std::optional(found) : std::nullopt;
    }
    DisappearElementCondition gone(services.robot_id(), services.image_collector_service(), cross_validation,
                                   wait.elements);
    // The last result is put to the condition once more: if it would still ask for a repeat, the
    // cycle ended by time and something is left.
    ConditionResult result = gone.evaluate_in_cycle(wait.timeout);
    if (!gone.repeat_condition(result))
        return {};
    // The filled optional carries the answer "something is left"; its boxes are only a placeholder
    // next to the screen needed for the log and the error.
    return FoundBoxes{result.screen, ManyBoxes(1)};
}

}

ManyBoxes WaitUntilDisappear::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Wait until elements disappear, timeout={}: {}", timeout,
                              joined_forms(elements, " && ")));
    std::optional<FoundBoxes> left = wait_until_gone(*this, services);
    if (!left) {
        logger().debug("[result] wait_until_disappear - no result");
        return ManyBoxes(1);
    }
    logger().debug("[result] wait_until_disappear",
                   {.image = logging::Image(left->screen).draw_boxes(convert_get_result_to_list(left->boxes)),
                    .data = left->boxes});
    if (!ignore_timeout_exception) {
        SearchObjectError failure(fmt::format("Some of the search-objects {} didn't disappear in {} seconds",
                                              joined_forms(elements, " && "), timeout),
                                  elements, left->screen);
        // Must be set before fail_search gets the failure, which otherwise would read as elements
        // not found.
        failure.are_still_there = true;
        failure.add_trouble(services.runner_manager()->trouble());
        fail_search(failure, exception_to_raise, logger(), services, "wait_until_disappear");
    }
    return left->boxes;
}

TARVIK_PLAIN_RECORD(WaitForElements, elements, timeout, ignore_timeout_exception, exception_to_raise)
TARVIK_PLAIN_RECORD(WaitUntilDisappear, elements, timeout, ignore_timeout_exception, exception_to_raise)

}
