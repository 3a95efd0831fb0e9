/*
 * Reads, sets and narrows the region of the screen that the robot works in. Most actions work out
 * a box and pass it to the working area service, which holds the area and the named checkpoints
 * and gives back the context they return. Going by checkpoint takes two steps in order:
 * AddWorkingAreaCheckpoint stores a picture with its corner, and SetWorkingAreaByCheckpoint later
 * compares the screen with it and lets select_working_area choose among the differences.
 * LimitWorkingArea moves borders of an area that must already be set.
 */
#include "tarvik/robot/actions/working_area.h"

#include "tarvik/base/printed.h"
#include "tarvik/geometry/distance.h"
#include "tarvik/image/regions.h"
#include "tarvik/logging/image.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/search/errors.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

// The smallest box of those that lie about as near to the checkpoint's centre as the nearest one.
BoundBox filter_windows(const std::vector<BoundBox>& boxes, const WorkingAreaCheckpoint& checkpoint)
{
    // Added to the smallest distance, and the limit itself is excluded: for distances 10, 45 and
    // 50 the limit is 50, so the first two boxes stay and the smaller of them wins.
    constexpr double TOLERANCE = 40; // pixels
    auto distance = [&](const BoundBox& box) {
        return calculate_distance(box.center_point(), checkpoint.center_point());
    };
    std::vector<BoundBox> nearest = boxes;
    std::ranges::stable_sort(nearest, {}, distance);
    // Needs at least one box, as front() is read without a check; SetWorkingAreaByCheckpoint
    // returns early when a list is empty. The nearest box is below the limit, so something is left
    // to choose from.
    double limit = distance(nearest.front()) + TOLERANCE;
    std::erase_if(nearest, [&](const BoundBox& box) { return distance(box) >= limit; });
    // Of equal areas min_element takes the first, which after the sort is the nearer one.
    return *std::ranges::min_element(nearest, {}, &BoundBox::area);
}

}

std::optional<BoundBox> GetWorkingArea::execute(ServiceFactory& services) const
{
    logger().info("-> Get working area");
    return services.working_area_service()->working_area();
}

std::shared_ptr<WorkingAreaContext> SetWorkingArea::execute(ServiceFactory& services) const
{
    // The same optional goes to the log and to WorkingArea, so an empty one is passed on and not
    // refused here.
    const std::optional<SearchTarget>& target = area;
    logger().info("-> Set working area: " + printed(target));
    auto box = WorkingArea{.element = target}.execute(services);
    return services.working_area_service()->set_working_area(box, check_stability_outside);
}

std::shared_ptr<WorkingAreaContext> SetWorkingAreaByGrid::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Set working area by grid, row: {}, column: {}", row_area.get().text_form(),
                              col_area.get().text_form()));
    // The element is evaluated before set_working_area is entered, so if it throws, the service is
    // not asked to change the area.
    WorkingAreaByGrid element{
        .row_area = row_area, .column_area = col_area, .max_width = max_width, .max_height = max_height};
    return services.working_area_service()->set_working_area(element.execute(services),
                                                             check_stability_outside);
}

std::shared_ptr<WorkingAreaContext> SetWorkingAreaAsIntersection::execute(ServiceFactory& services) const
{
    // This joined list only serves the log line; the intersection gets the three fields
    // separately.
    std::vector<SearchTarget> elements{first_area, second_area};
    elements.insert(elements.end(), extra_areas.begin(), extra_areas.end());
    logger().info("-> Set working area as intersection, elements: " + joined_forms(elements, " && "));
    WorkingAreaAsIntersection element{
        .first_area = first_area, .second_area = second_area, .extra_areas = extra_areas};
    return services.working_area_service()->set_working_area(element.execute(services),
                                                             check_stability_outside);
}

void AddWorkingAreaCheckpoint::execute(ServiceFactory& services) const
{
    Screen screen = services.image_collector_service()->get_current_screen();
    auto working_area_service = services.working_area_service();
    std::optional<BoundBox> area = working_area_service->working_area();
    // Without a working area there is nothing to crop by, so the whole screen is stored even if
    // use_full_screen is false. This also guards the access to area below.
    bool whole = use_full_screen || !area;
    // The corner records where the stored picture lies on the screen. With an area beginning at x
    // = 100, a difference found at x = 20 in the picture can later be moved back to x = 120.
    working_area_service->add_checkpoint(checkpoint_name,
                                         whole ? screen : working_area_service->crop_image(screen),
                                         whole ? Point() : area->upper_left_point(), overwrite);
    logger().info(fmt::format("Add working-area checkpoint '{}', {}", checkpoint_name.get(), printed(area)),
                  {.image = screen});
}

std::shared_ptr<WorkingAreaContext> SetWorkingAreaByCheckpoint::execute(ServiceFactory& services) const
{
    auto working_area_service = services.working_area_service();
    Screen screen = services.image_collector_service()->get_current_screen();
    // Cropped by the area set now, while the checkpoint keeps the picture from when it was added.
    // Both steps need the same area and the same use_full_screen for the pictures to cover the
    // same region.
    Screen compared = use_full_screen ? screen : working_area_service->crop_image(screen);
    WorkingAreaCheckpoint checkpoint = working_area_service->get_checkpoint(checkpoint_name);

    auto [by_structure, by_pixels] = differences_as_bound_box(checkpoint.image.image(), compared.image());
    // Both lists must have a box, since select_working_area picks one from each. The fallback is
    // the checkpoint's own box, which for a cropped checkpoint is the cropped region.
    if (by_structure.empty() || by_pixels.empty()) {
        logger().warning("No working area was detected, using whole screen.");
        return working_area_service->set_working_area(checkpoint.as_bound_box());
    }
    BoundBox area = select_working_area(checkpoint, by_structure, by_pixels);
    logger().info("-> Set working area by checkpoint: " + area.text_form());
    // For the logged picture the differences are moved by the corner again, because
    // select_working_area got copies and moved only those.
    std::vector<BoundBox> drawn{area};
    for (const auto* boxes : {&by_structure, &by_pixels})
        for (const BoundBox& box : *boxes)
            drawn.push_back(box.translate(checkpoint.corner.x, checkpoint.corner.y));
    logger().info(
        fmt::format("set_working_area_by_checkpoint, l1: {} l2: {}", by_structure.size(), by_pixels.size()),
        {.image = logging::Image(screen).draw_boxes(drawn)});
    return working_area_service->set_working_area(area, check_stability_outside);
}

BoundBox select_working_area(const WorkingAreaCheckpoint& checkpoint, std::vector<BoundBox> by_structure,
                             std::vector<BoundBox> by_pixels)
{
    // Moves the boxes from the picture to the screen before filtering, because filter_windows
    // measures their distance to the checkpoint's centre on the screen. The lists are parameters
    // taken by value, so the caller's boxes stay as they are.
    auto choose = [&](std::vector<BoundBox>& boxes) {
        for (BoundBox& box : boxes)
            box = box.translate(checkpoint.corner.x, checkpoint.corner.y);
        return filter_windows(boxes, checkpoint);
    };
    BoundBox first = choose(by_structure), second = choose(by_pixels);
    // With equal areas bigger is second and smaller is first, so the two references never name the
    // same box.
    const BoundBox& bigger = first.area() > second.area() ? first : second;
    const BoundBox& smaller = &bigger == &first ? second : first;

    // One way has seen the whole picture change, the other one only the window that has appeared in it.
    double whole = double(checkpoint.as_bound_box().area());
    // For a whole of 1,000,000, areas of 950,000 and 300,000 give shares of 0.95 and about 0.32,
    // so the smaller box is taken alone. With 400,000 the second share is about 0.42 and both are
    // merged.
    bool only_smaller =
        double(smaller.area()) / double(bigger.area()) <= 0.38 && double(bigger.area()) / whole > 0.9;
    BoundBox area = only_smaller ? smaller : merge_bboxes({first, second}, {.text_boxes = false});
    // Set after the choice, so the area gets this label whether it was merged or taken from one
    // list.
    area.label = TarvikCoreElementLabels::WORKING_AREA;
    return area;
}

std::shared_ptr<WorkingAreaContext> LimitWorkingArea::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Limit working area by {}, top={}, bottom={}, left={}, right={}",
                              limit_element.get().text_form(), printed(top), printed(bottom), printed(left),
                              printed(right)));
    auto working_area_service = services.working_area_service();
    std::optional<BoundBox> current = working_area_service->working_area();
    // Borders without a limit keep their present value, so there has to be an area to take them
    // from.
    if (!current)
        throw WorkingAreaError(
            "No area to limit. You need to set-up working area before running this command. "
            "See other working-area related commands.");
    FoundTargets found = find_boxes(services, {limit_element});
    // Refers into found, which therefore has to live until the drawing at the end.
    const BoundBox& element = found.boxes.front();

    // MIN takes the element's lower coordinate, the other choice its higher one. With a current
    // area of x 0 to 800 and an element of x 100 to 300, setting only left to the higher one gives
    // x 300 to 800.
    auto border = [](const std::optional<WorkingAreaLimit>& limit, int min, int max, int as_before) {
        return !limit ? as_before : *limit == WorkingAreaLimit::MIN ? min : max;
    };
    BoundBox area;
    // Borders are picked one by one and may not form a box. BoundBox then throws a
    // ValidationError, which becomes a WorkingAreaError before the service is touched, so the
    // current area stays.
    try {
        area = BoundBox(border(left, element.x_min, element.x_max, current->x_min),
                        border(top, element.y_min, element.y_max, current->y_min),
                        border(right, element.x_min, element.x_max, current->x_max),
                        border(bottom, element.y_min, element.y_max, current->y_max),
                        TarvikCoreElementLabels::WORKING_AREA);
    } catch (const ValidationError&) {
        throw WorkingAreaError("Invalid options to limit working-area.");
    }
    logger().info("Working area " + area.text_form());
    logger().info("limit_working_area", {.image = logging::Image(found.screen).draw_boxes({area, element})});
    return working_area_service->set_working_area(area, check_stability_outside);
}

TARVIK_NO_ARGUMENTS(GetWorkingArea)
TARVIK_PLAIN_RECORD(SetWorkingArea, area, check_stability_outside)
TARVIK_PLAIN_RECORD(SetWorkingAreaByGrid, row_area, col_area, max_width, max_height, check_stability_outside)
TARVIK_PLAIN_RECORD(SetWorkingAreaAsIntersection, first_area, second_area, extra_areas,
                    check_stability_outside)
TARVIK_PLAIN_RECORD(AddWorkingAreaCheckpoint, checkpoint_name, use_full_screen, overwrite)
TARVIK_PLAIN_RECORD(SetWorkingAreaByCheckpoint, checkpoint_name, use_full_screen, check_stability_outside)
TARVIK_PLAIN_RECORD(LimitWorkingArea, limit_element, top, bottom, left, right, check_stability_outside)

}
