#include "tarvik/robot/find_boxes.h"

#include "tarvik/lookup/lookup_service.h"
#include "tarvik/search/errors.h"

namespace tarvik {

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

}
