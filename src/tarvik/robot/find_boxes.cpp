#include "tarvik/robot/find_boxes.h"

#include "tarvik/lookup/lookup_service.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/lookup/whole_text.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/errors.h"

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

namespace {

// An open menu or list takes the next click, so its "Save" is meant rather than the same text behind it.
void prefer_menus(ServiceFactory& services, const std::vector<SearchTarget>& targets, FoundTargets& found)
{
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if (!std::dynamic_pointer_cast<const InternalElement>(targets[i].object()))
            continue;
        const auto all =
            services.search_object_service()->process_search_object(found.screen, targets[i], true, true);
        if (all.size() < 2)
            continue;
        const std::vector<Area> menus = services.device_service()->open_menus();
        auto in_menu = std::ranges::find_if(all, [&](const BoundBox& box) {
            return is_whole(box) &&
                   std::ranges::any_of(menus, [&](const Area& menu) { return box.is_inside(menu); });
        });
        if (in_menu != all.end())
            found.boxes[i] = *in_menu;
    }
}

}

FoundTargets find_for_pointer(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                              const Point& offset)
{
    FoundTargets found = find_boxes(services, targets);
    prefer_menus(services, targets, found);
    const int width = found.screen.width(), height = found.screen.height();
    for (std::size_t i = 0; i < targets.size(); ++i) {
        Point point = found.boxes[i].center_point().move(offset.x, offset.y);
        if (point.x < 0 || point.y < 0 || point.x >= width || point.y >= height)
            throw ValueError(fmt::format("The pointer cannot go to {} for {}: the screen has {} x {} pixels",
                                         point.text_form(), targets[i].text_form(), width, height));
    }
    return found;
}

}
