/*
 * Brings the possible results of a search into one shape. The variant is flattened into a list,
 * and the single box is taken from that list, so both conversions treat nothing, one box, a list
 * and a list of lists alike.
 */
#include "tarvik/geometry/results.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <iterator>

namespace tarvik {

namespace {

struct Flatten
{
    std::vector<BoundBox> operator()(std::monostate) const { return {}; }
    std::vector<BoundBox> operator()(BoundBox&& box) const { return {std::move(box)}; }
    std::vector<BoundBox> operator()(std::vector<BoundBox>&& boxes) const { return std::move(boxes); }
    std::vector<BoundBox> operator()(std::vector<std::vector<BoundBox>>&& lists) const
    {
        std::vector<BoundBox> boxes;
        for (auto& list : lists)
            std::ranges::move(list, std::back_inserter(boxes));
        return boxes;
    }
};

}

std::vector<BoundBox> convert_get_result_to_list(GetResult result)
{
    // The move is required, since the overloads for boxes and lists accept only rvalues.
    return std::visit(Flatten(), std::move(result));
}

std::optional<BoundBox> convert_get_result_to_box(GetResult result)
{
    auto boxes = convert_get_result_to_list(std::move(result));
    // Counted after flattening, so two lists with one box each throw as well.
    if (boxes.size() > 1)
        throw ValueError("Cannot convert several boxes into one box");
    return boxes.empty() ? std::nullopt : std::optional(std::move(boxes[0]));
}

std::vector<BoundBox> convert_to_word_boxes(const std::vector<BoundBox>& lines)
{
    std::vector<BoundBox> words;
    // Looks one level deep: a box that is itself a word adds nothing.
    for (const BoundBox& line : lines)
        std::ranges::copy_if(line.text_boxes, std::back_inserter(words),
                             [](const BoundBox& box) { return box.text_type == "word"; });
    return words;
}

}
