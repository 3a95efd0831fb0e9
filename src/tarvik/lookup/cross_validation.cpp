#include "tarvik/lookup/cross_validation.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/geometry/results.h"
#include "tarvik/logging/image.h"
#include "tarvik/lookup/box_validation.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

std::vector<BoundBox> box_of(const SearchTarget& area)
{
    auto* box = std::get_if<BoundBox>(&area.content());
    return {box ? *box : BoundBox::from_area(*area.area())};
}

}

FoundBoxes
CrossValidationService::find_and_validate_search_objects_as_list(const std::vector<SearchTarget>& objects,
                                                                 const SearchOptions& options)
{
    FoundBoxes found;
    if (std::ranges::all_of(objects, [](const SearchTarget& object) { return object.area() != nullptr; })) {
        found.screen = image_collector_->get_current_screen();
        std::ranges::transform(objects, std::back_inserter(found.boxes), box_of);
        return found;
    }

    Screen current;
    std::vector<BoundBox> boxes;
    const int last = tries(options.cross_validation_retries);
    for (int attempt = 1; attempt <= last; ++attempt) {
        bool is_given = attempt == 1 && !options.input_stable_screen.empty();
        found.screen = is_given ? options.input_stable_screen : image_collector_->get_stable_screen();
        found.boxes = search_object_service_->process_list_search_objects(
            found.screen, objects, options.allow_list_of_boxes, options.ignore_search_object_exceptions);
        if (!enabled)
            return found;
        boxes = convert_get_result_to_list(found.boxes);
        if (boxes.empty())
            return found;
        current = image_collector_->get_current_screen();
        if (current == found.screen || validate_boxes(found.screen, current, boxes))
            return found;
        logger().debug(fmt::format("Cross-validation failed - [{}/{}]", attempt, last));
    }
    logger().error("1/2 cross-validation failed, original image1",
                   {.image = logging::Image(found.screen).draw_boxes(boxes)});
    logger().error("2/2 cross-validation failed, original image2",
                   {.image = logging::Image(current).draw_boxes(boxes)});
    throw ScreenNotStableError(
        fmt::format("One of results is moving couldn't pinpoint exact position after {} tries", last));
}

std::pair<Screen, BoundBox>
CrossValidationService::find_and_validate_empty_space(const std::vector<BoundBox>& masks,
                                                      std::optional<int> cross_validation_retries)
{
    const int last = tries(cross_validation_retries);
    for (int attempt = 1; attempt <= last; ++attempt) {
        Screen screen = image_collector_->get_current_screen();
        auto space = search_object_service_->find_non_occupied_space(screen, masks);
        if (validate_boxes(screen, image_collector_->get_current_screen(), space))
            return {screen, space.front()};
    }
    throw ScreenNotStableError(
        fmt::format("Couldn't find empty space after {} tries, due to moving elements.", last));
}

int CrossValidationService::tries(std::optional<int> wanted) const
{
    return std::max(wanted.value_or(0) != 0 ? *wanted : max_cv_retries_, 1);
}

}
