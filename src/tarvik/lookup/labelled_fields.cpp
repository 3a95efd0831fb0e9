#include "tarvik/lookup/labelled_fields.h"

#include "tarvik/lookup/whole_text.h"
#include "tarvik/recognition/field_labels.h"

#include <algorithm>

namespace tarvik {

namespace {

bool is_in_any(const Area& text, const std::vector<BoundBox>& controls)
{
    return std::ranges::any_of(controls, [&](const Area& control) { return text.is_inside(control); });
}

}

LabelledFields fields_named_by(const std::vector<BoundBox>& labels, const FieldsOnScreen& screen)
{
    const auto& [fields, others, texts] = screen;
    std::vector<BoundBox> outside = texts;
    std::erase_if(outside,
                  [&](const BoundBox& text) { return is_in_any(text, fields) || is_in_any(text, others); });
    std::ranges::copy(others,
                      std::back_inserter(outside)); // without a text: perhaps the sign in front of a field
    const FieldLabels names({fields.begin(), fields.end()}, outside);

    LabelledFields found;
    for (const BoundBox& label : labels) {
        if (is_in_any(label, fields))
            continue;
        const Area* named = names.field_named_by(label);
        if (!named) {
            found.is_without_field |=
                is_whole(label) && !is_in_any(label, others) && names.is_among_labels(label);
            continue;
        }
        auto is_named = [&](const Area& field) { return field == *named; };
        if (std::ranges::any_of(found.fields, is_named))
            continue;
        found.fields.push_back(*std::ranges::find_if(fields, is_named));
        take_likeness(found.fields.back(), label);
    }
    return found;
}

}
