#include "tarvik/lookup/candidates.h"

#include "tarvik/search/errors.h"

namespace tarvik {

std::vector<BoundBox> select_element_by_element_index(const SearchTarget& object, std::vector<BoundBox> boxes,
                                                      std::optional<int> element_index, const Screen& screen)
{
    if (!element_index || boxes.empty())
        return boxes;
    int count = static_cast<int>(boxes.size());
    int position = *element_index < 0 ? *element_index + count : *element_index;
    if (position < 0 || position >= count)
        throw ElementIndexError({}, object, screen, element_index, count);
    return {std::move(boxes[position])};
}

}
