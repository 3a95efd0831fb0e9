#include "tarvik/lookup/broken_captions.h"

#include "tarvik/text/normalize.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik {

namespace {

bool is_right_below(const Area& lower, const Area& upper)
{
    const int gap = lower.y_min - upper.y_max;
    return gap > -upper.height() / 2 && gap <= upper.height() && lower.x_min < upper.x_max &&
           upper.x_min < lower.x_max;
}

bool are_aligned(const Area& one, const Area& other)
{
    constexpr int ALIGNED = 3; // pixels
    return std::abs(one.center_point().x - other.center_point().x) <= ALIGNED ||
           std::abs(one.x_min - other.x_min) <= ALIGNED;
}

}

std::vector<BoundBox> find_broken_captions(const std::string& text, const std::vector<BoundBox>& lines)
{
    const std::string wanted = normalize_string(text);
    std::vector<BoundBox> captions;
    for (const BoundBox& upper : lines) {
        const std::string begin = normalize_string(upper.text) + " ";
        if (begin.size() < 2 || !wanted.starts_with(begin))
            continue;
        for (const BoundBox& lower : lines) {
            const auto goes_on = [&](const Area& other) {
                return is_right_below(upper, other) || is_right_below(other, lower);
            };
            if (begin + normalize_string(lower.text) == wanted && is_right_below(lower, upper) &&
                are_aligned(lower, upper) && std::ranges::none_of(lines, goes_on))
                captions.push_back(merge_bboxes({upper, lower}));
        }
    }
    return captions;
}

}
