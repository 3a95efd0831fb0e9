/*
 * Corrects the boxes that were recognised on a screen by the controls that the target tells, and
 * swaps the words read inside captioned buttons for the told captions. Whether two boxes mean the
 * same control is judged by how much of their areas they share, together with their labels.
 * with_told_controls first clears away false fields, then takes each told control in turn: it
 * either replaces, corrects or joins what was recognised.
 */
#include "tarvik/recognition/told_controls.h"

#include "tarvik/constants/switches.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/recognition/ui_group.h"

#include <algorithm>

namespace tarvik {

bool holds_most_of(const Area& area, const Area& part)
{
    // Half is enough: of a part with an area of 100, a common area of 50 will do. The test has a
    // direction, as a large box holds a small one inside it but not the reverse, so
    // are_about_the_same asks both ways.
    const auto common = area.overlap(part);
    return common && 2 * common->area() >= part.area();
}

bool is_in_told_list(const Area& box, const std::vector<BoundBox>& told)
{
    return std::ranges::any_of(told, [&](const BoundBox& list) {
        return list.label == TarvikCoreElementLabels::WINDOW && holds_most_of(list, box);
    });
}

namespace {

bool are_about_the_same(const Area& a, const Area& b)
{
    return holds_most_of(a, b) && holds_most_of(b, a);
}

bool tells_caption(const BoundBox& control)
{
    return control.label == TarvikCoreElementLabels::BUTTON_ELEMENT && !control.text.empty();
}

}

std::vector<BoundBox> with_told_controls(std::vector<BoundBox> recognised, const std::vector<BoundBox>& told)
{
    // Kept apart until the end, so that a told control is compared with recognised boxes and not
    // with one told before it.
    std::vector<BoundBox> missed;
    // A frame around several fields is none itself.
    std::erase_if(recognised, [&](const BoundBox& box) {
        return is_text_field(box) && std::ranges::count_if(told, [&](const BoundBox& control) {
                                         return is_text_field(control) && holds_most_of(box, control);
                                     }) > 1;
    });
    std::erase_if(recognised,
                  [&](const BoundBox& box) { return is_text_field(box) && is_in_told_list(box, told); });
    for (const BoundBox& control : told) {
        if (control.label == TarvikCoreElementLabels::WINDOW)
            continue;
        if (tells_caption(control)) {
            // The told button takes the place of any box of about its size, but an icon stays,
            // since a button may show one.
            std::erase_if(recognised, [&](const BoundBox& box) {
                return box.label != TarvikCoreElementLabels::ICON_ELEMENT && are_about_the_same(box, control);
            });
            missed.push_back(control);
            continue;
        }
        // A switch may be recognised by its drawn part alone, so for switches it is also enough
        // that the told area holds most of the recognised box.
        const bool may_be_drawn_smaller = is_switch(UIElement(control).type);
        auto known = std::ranges::find_if(recognised, [&](const BoundBox& box) {
            return (holds_most_of(box, control) || (may_be_drawn_smaller && holds_most_of(control, box))) &&
                   (box.label == control.label || (is_text_field(box) && is_text_field(control)));
        });
        if (known != recognised.end()) {
            // The recognised place stays, while the label and the inner boxes come from the
            // target. Matching later reads these inner boxes as the places of the control's
            // labels.
            known->label = control.label;
            known->text_boxes = control.text_boxes;
            if (!holds_most_of(*known, control)) // there may be the name, too
                known->text_boxes.push_back(BoundBox::from_area(control));
            if (control.icon_info) // the state of a check box, which some pages draw in their own way
                known->icon_info = control.icon_info;
            continue;
        }
        // Such as a bracket in the text of a field, or the check mark in a box.
        std::erase_if(recognised, [&](const BoundBox& box) {
            return holds_most_of(control, box) && (is_text_field(box) || holds_most_of(box, control));
        });
        missed.push_back(control);
    }
    std::ranges::move(missed, std::back_inserter(recognised));
    return recognised;
}

std::vector<BoundBox> told_captions(const std::vector<BoundBox>& controls)
{
    std::vector<BoundBox> captions;
    for (const BoundBox& button : controls) {
        if (!tells_caption(button))
            continue;
        BoundBox& caption =
            captions.emplace_back(BoundBox::from_area(button, TarvikCoreElementLabels::TEXT_ELEMENT));
        caption.text = button.text;
        // As a word, the caption adds no inner boxes to its group.
        caption.text_type = BBoxExtraConstants::TEXT_TYPE_WORD;
    }
    return captions;
}

std::vector<BoundBox> without_told_captions(std::vector<BoundBox> words,
                                            const std::vector<BoundBox>& controls)
{
    std::erase_if(words, [&](const BoundBox& word) {
        return std::ranges::any_of(controls, [&](const BoundBox& button) {
            return tells_caption(button) && word.is_inside(button);
        });
    });
    return words;
}

}
