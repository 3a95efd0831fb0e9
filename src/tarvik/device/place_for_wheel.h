#pragma once

#include "tarvik/geometry/bound_box.h"

#include <algorithm>
#include <optional>

namespace tarvik {

// Many fields change their number when the wheel turns over them. So a device brings the pointer here first,
// just above the field to which it last went. Nothing when that was no field.
inline std::optional<BoundBox> place_for_wheel(const BoundBox& target)
{
    constexpr int GAP = 3; // less than between two rows of fields
    if (target.label != TarvikCoreElementLabels::INPUT_ELEMENT)
        return std::nullopt;
    const int x = target.center_point().x, y = std::max(target.y_min - GAP, 0);
    return BoundBox(x, y, x + 1, y + 1);
}

}
