#pragma once

#include "tarvik/geometry/results.h"
#include "tarvik/image/screen.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/search/search_object.h"

#include <vector>

namespace tarvik {

// What a search found, one list for each search object.
using ManyBoxes = std::vector<std::vector<BoundBox>>;
bool found_all(const ManyBoxes& boxes);

struct FoundTargets
{
    Screen screen; // on which all of them were found
    std::vector<BoundBox> boxes;
};

// The first box of each target, all from one settled screen. Throws SearchObjectError for the first target
// that is not there.
FoundTargets find_boxes(ServiceFactory& services, const std::vector<SearchTarget>& targets);

// The same for the pointer, which goes to the centre of each box moved by the offset. Throws ValueError when
// that is not on the screen: there is nothing to click, and a desktop would take the nearest border for it.
FoundTargets find_for_pointer(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                              const Point& offset = {});

// The same for a click that begins on the first target. An open menu or list beside it, which would
// take the click away, is closed before.
FoundTargets find_for_click(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                            const Point& offset = {});

// The same for a click or drag. A text that the robot itself has typed into a field isn't meant where it also
// stands elsewhere, as in the list of what was found, which may come a little later.
FoundTargets find_to_choose(ServiceFactory& services, const std::vector<SearchTarget>& targets,
                            const Point& offset = {});

// For a step that fails: what it has opened, the next one would meet, and maybe a namesake among its entries.
void close_opened_menus(ServiceFactory& services);

}
