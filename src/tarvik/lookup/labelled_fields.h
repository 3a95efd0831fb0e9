#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/recognition/field_labels.h"

#include <vector>

namespace tarvik {

// What recognition found on a screen, as far as it tells which text names which field.
struct FieldsOnScreen
{
    std::vector<BoundBox> fields; // inputs and text areas
    std::vector<BoundBox> others; // buttons and icons
    std::vector<BoundBox> texts;
    std::vector<BoundBox> switches = {}; // check boxes and radio buttons
    std::vector<BoundBox> lists = {};    // that look like buttons, or are some: fields only with a label
};

struct LabelledFields
{
    std::vector<BoundBox> fields; // in the order of their labels, each with the likeness of its label
    // Something stands in line with the names of fields and has none: its field is out of view, or was not
    // recognised.
    bool is_without_field = false;
};

// The check box or radio button right in front of a text; nullptr where there is none.
const BoundBox* switch_before(const Area& text, const std::vector<BoundBox>& switches);

FieldLabels names_of_fields(const FieldsOnScreen& screen);

// Whether a text outside of the field, and none of these, names it.
bool has_other_name(const Area& field, const std::vector<BoundBox>& labels, const FieldsOnScreen& screen);

// Whether a text stands in line with a field above it, however far, and nothing between: where a window
// leaves much room, that is its name.
bool has_text_above(const Area& field, const FieldsOnScreen& screen);

// The fields that these texts name.
LabelledFields fields_named_by(const std::vector<BoundBox>& labels, const FieldsOnScreen& screen);

}
