#include "tarvik/robot/find_boxes.h"

#include "tarvik/lookup/lookup_service.h"
#include "tarvik/search/errors.h"
#include "tarvik/services/image_collector.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

bool found_all(const ManyBoxes& boxes)
{
    return std::ranges::none_of(boxes, [](const auto& list) { return list.empty(); });
}

FoundTargets find_boxes(ServiceFactory& services, const std::vector<SearchTarget>& targets)
{
    auto [screen, found] = services.lookup_service()->lookup(targets);
    std::vector<BoundBox> boxes;
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if (!found[i])
            throw SearchObjectError("", targets[i], screen);
        boxes.push_back(*std::move(found[i]));
    }
    return {screen, std::move(boxes)};
}

FoundTargets find_for_pointer(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                              const Point& offset)
{
    FoundTargets found = find_boxes(services, targets);
    const int width = found.screen.width(), height = found.screen.height();
    for (std::size_t i = 0; i < targets.size(); ++i) {
        Point point = found.boxes[i].center_point().move(offset.x, offset.y);
        if (point.x < 0 || point.y < 0 || point.x >= width || point.y >= height)
            throw ValueError(fmt::format("The pointer cannot go to {} for {}: the screen has {} x {} pixels",
                                         point.text_form(), targets[i].text_form(), width, height));
    }
    return found;
}

FoundTargets find_for_click(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                            const Point& offset)
{
    FoundTargets found = find_for_pointer(services, targets, offset);
    if (!services.device_service()->close_menus_before(found.boxes.front(), offset.x, offset.y))
        return found;
    services.image_collector_service()->force_wait_for_screen();
    return find_for_pointer(services, targets, offset);
}

void close_opened_menus(ServiceFactory& services)
{
    try {
        services.device_service()->close_menus();
    } catch (const Error&) { // they stay open, and the failure before says more
    }
}

}
