#include "editor/core/screen/labels.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

using enum TarvikCoreElementLabels;

bool is_text(const ScreenElementModel& element)
{
    return element.bound_box().label == TEXT_ELEMENT && element.origin() != ScreenElementOrigin::USER;
}

bool contains_middle(const Area& outer, const Area& inner)
{
    const Point middle = inner.center_point();
    return outer.x_min < middle.x && middle.x < outer.x_max && outer.y_min < middle.y &&
           middle.y < outer.y_max;
}

bool is_left_of(const Area& label, const Area& element)
{
    const int y = label.center_point().y;
    return label.x_max <= element.x_min && element.y_min < y && y < element.y_max;
}

bool is_right_above(const Area& label, const Area& element)
{
    return label.y_max <= element.y_min && element.y_min - label.y_max < 2 * label.height() &&
           std::abs(label.x_min - element.x_min) < label.height();
}

}

bool is_text_of(const ScreenElementModel& text, const ScreenElementModel& control)
{
    constexpr int MOST = 4; // times as high: a button with wide margins, but no page
    return is_text(text) && !is_text(control) && control.origin() == ScreenElementOrigin::DETECTION &&
           control.bound_box().height() <= MOST * text.bound_box().height() &&
           contains_middle(control.bound_box(), text.bound_box());
}

bool is_named_by_value(const ScreenElementModel& element, const std::vector<ScreenElement>& all)
{
    const auto kind = element.bound_box().label;
    if (kind != INPUT_ELEMENT && kind != TEXT_AREA_ELEMENT)
        return is_text(element);
    return element.address().empty() || std::ranges::any_of(all, [&](const ScreenElement& other) {
               return is_text(*other) && other->address() == element.address() &&
                      contains_middle(element.bound_box(), other->bound_box());
           });
}

ScreenElement label_beside(const ScreenElementModel& element, const std::vector<ScreenElement>& all)
{
    const Area& place = element.bound_box();
    ScreenElement left, above;
    for (const ScreenElement& other : all) {
        const Area& box = other->bound_box();
        if (!is_text(*other) || !has_letter(other->address()) ||
            std::ranges::any_of(all,
                                [&](const ScreenElement& control) { return is_text_of(*other, *control); }))
            continue;
        if (is_left_of(box, place) && (!left || box.x_max > left->bound_box().x_max))
            left = other;
        if (is_right_above(box, place) && (!above || box.y_max > above->bound_box().y_max))
            above = other;
    }
    return left ? left : above;
}

}
