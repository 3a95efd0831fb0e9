#pragma once

#include "tarvik/lookup/elements.h"

#include <optional>
#include <vector>

namespace tarvik {

// What stands nearer to a reference, on its row, than the first field that was `found` there. Recognition may
// have overlooked the field that is meant, or taken it for a button, and the next one must not get its text.
struct NearerField
{
    std::optional<BoundBox> field;
    bool is_in_doubt = false; // something that may be one, or not

    bool is_none() const { return !field && !is_in_doubt; }
};

// `between` is the part of the row between the reference and that field.
NearerField nearer_field(const ElementSearch& elements, const Screen& screen, const BoundBox& reference,
                         const Area& between, const WorkingAreaSettings& area,
                         const std::function<bool(const BoundBox& place)>& is_passed_over = {});

// Where to look beside a reference. Nothing when the field stands right there.
std::optional<Area> gap_beside(const BoundBox& reference, bool leftwards, const std::vector<BoundBox>& found,
                               const Screen& screen);
// The same between a label, which may also stand above its row, and a field.
std::optional<Area> gap_before(const BoundBox& field, const BoundBox& label, const Screen& screen);

}
