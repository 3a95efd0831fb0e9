#include "tarvik/lookup/labelled_fields.h"

#include "tarvik/lookup/whole_text.h"
#include "tarvik/recognition/field_labels.h"

#include <algorithm>

namespace tarvik {

namespace {

// With the rows of small buttons above it, between which and the field no name stands.
Area with_tools(Area field, const FieldsOnScreen& screen)
{
    constexpr int LEAST_TOOLS = 3, GREATEST_GAP = 24, GREATEST_TOOL = 48, MOST_ROWS = 4;
    constexpr std::size_t LONGEST_SIGN = 2;
    auto is_tool = [](const BoundBox& box) {
        return box.width() <= GREATEST_TOOL && box.height() <= GREATEST_TOOL &&
               box.text.size() <= LONGEST_SIGN;
    };
    for (int row = 0; row < MOST_ROWS; ++row) {
        int tools = 0, top = field.y_min;
        for (const auto* boxes : {&screen.others, &screen.texts})
            for (const BoundBox& box : *boxes)
                if (is_tool(box) && box.x_min >= field.x_min && box.x_max <= field.x_max &&
                    box.center_point().y < field.y_min && field.y_min - box.y_max <= GREATEST_GAP) {
                    ++tools;
                    top = std::min(top, box.y_min);
                }
        if (tools < LEAST_TOOLS)
            break;
        field.y_min = top;
    }
    return field;
}

// Unlike the heading of a page and the menu at its other end.
bool is_named_list(const Area& label, const Area& list, const FieldLabels& names)
{
    const int gap = std::max(list.x_min - label.x_max, label.x_min - list.x_max), letters = label.height();
    return gap <= 3 * letters || (gap <= 20 * letters && names.is_among_labels(label));
}

// A field below a check box stands in line with the box, not with its text.
Area with_switch(const Area& label, const std::vector<BoundBox>& switches)
{
    const BoundBox* box = switch_before(label, switches);
    Area whole = label;
    if (box)
        whole.x_min = box->x_min;
    return whole;
}

bool is_in_any(const Area& text, const auto& controls)
{
    return std::ranges::any_of(controls, [&](const Area& control) { return text.is_inside(control); });
}

std::vector<Area> places_of_fields(const FieldsOnScreen& screen)
{
    std::vector<Area> fields;
    for (const BoundBox& field : screen.fields) {
        const bool is_text_area = field.label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT;
        fields.push_back(is_text_area ? with_tools(field, screen) : static_cast<const Area&>(field));
    }
    std::ranges::copy(screen.lists, std::back_inserter(fields));
    return fields;
}

}

FieldLabels names_of_fields(const FieldsOnScreen& screen)
{
    std::vector<Area> fields = places_of_fields(screen);
    std::vector<BoundBox> outside = screen.texts;
    std::erase_if(outside, [&](const BoundBox& text) {
        return is_in_any(text, fields) || is_in_any(text, screen.others);
    });
    // They have no text: perhaps one is the sign in front of a field.
    std::ranges::copy_if(screen.others, std::back_inserter(outside),
                         [&](const BoundBox& other) { return !is_in_any(other, fields); });
    return {std::move(fields), outside};
}

const BoundBox* switch_before(const Area& text, const std::vector<BoundBox>& switches)
{
    auto is_before = [&](const BoundBox& box) {
        const int gap = text.x_min - box.x_max, y = box.center_point().y;
        return gap >= 0 && gap < std::max(text.height(), box.width()) && text.y_min < y && y < text.y_max;
    };
    const auto box = std::ranges::find_if(switches, is_before);
    return box == switches.end() ? nullptr : &*box;
}

bool has_other_name(const Area& field, const std::vector<BoundBox>& labels, const FieldsOnScreen& screen)
{
    const std::vector<Area> fields = places_of_fields(screen);
    const FieldLabels names = names_of_fields(screen);
    return std::ranges::any_of(screen.texts, [&](const BoundBox& text) {
        const int above = field.y_min - text.y_max;
        const bool is_near =
            above < 2 * text.height() && text.y_min < field.y_max && text.x_min < field.x_max;
        if (!is_near || is_in_any(text, fields) || is_in_any(text, screen.others) ||
            std::ranges::any_of(labels, [&](const Area& label) { return label.is_inside(text); }))
            return false;
        const Area* named = names.field_named_by(text);
        return named && *named == field;
    });
}

bool has_text_above(const Area& field, const FieldsOnScreen& screen)
{
    const BoundBox* next = nullptr;
    for (const auto* boxes : {&screen.texts, &screen.fields, &screen.others, &screen.switches})
        for (const BoundBox& box : *boxes)
            if (box.y_max <= field.y_min && box.x_min < field.x_max && field.x_min < box.x_max &&
                (!next || box.y_max > next->y_max))
                next = &box;
    return next && next->label == TarvikCoreElementLabels::TEXT_ELEMENT &&
           shift_between(*next, field) <= next->height();
}

LabelledFields fields_named_by(const std::vector<BoundBox>& labels, const FieldsOnScreen& screen)
{
    const std::vector<Area> fields = places_of_fields(screen);
    const FieldLabels names = names_of_fields(screen);

    LabelledFields found;
    std::vector<bool> is_found(fields.size());
    for (const BoundBox& label : labels) {
        if (is_in_any(label, fields))
            continue;
        const Area* named = names.field_named_by(with_switch(label, screen.switches));
        if (!named) {
            found.is_without_field |=
                is_whole(label) && !is_in_any(label, screen.others) && names.is_among_labels(label);
            continue;
        }
        const auto index = static_cast<std::size_t>(std::ranges::find(fields, *named) - fields.begin());
        const bool is_list = index >= screen.fields.size();
        if (is_found[index] || (is_list && !is_named_list(label, *named, names)))
            continue;
        is_found[index] = true;
        found.fields.push_back(is_list ? screen.lists[index - screen.fields.size()] : screen.fields[index]);
        take_likeness(found.fields.back(), label);
    }
    return found;
}

}
