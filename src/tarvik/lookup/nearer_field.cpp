#include "tarvik/lookup/nearer_field.h"

#include "tarvik/lookup/framed_places.h"
#include "tarvik/lookup/looks.h"
#include "tarvik/runner/working_area.h"
#include "tarvik/search/objects.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace tarvik {

namespace {

// In its middle, unlike the value of a field.
bool has_caption(const Area& place, const std::vector<BoundBox>& texts)
{
    constexpr int LEAST_MARGIN = 4, SAME = 4; // pixels
    return std::ranges::any_of(texts, [&](const BoundBox& text) {
        const int before = text.x_min - place.x_min, behind = place.x_max - text.x_max;
        return text.is_inside(place) && before >= LEAST_MARGIN && std::abs(before - behind) <= SAME;
    });
}

// The sign in front of a field, its unit, or a button that belongs to it.
bool is_joined_to(const Area& place, const Area& field)
{
    constexpr int BORDER = 4;
    const int middle = place.center_point().y;
    return field.y_min < middle && middle < field.y_max &&
           std::min(std::abs(place.x_max - field.x_min), std::abs(field.x_max - place.x_min)) <= BORDER;
}

enum class Nature
{
    field,
    doubtful,
    other,
};

// A frame that was taken for a button, or for nothing.
Nature nature_of(const BoundBox& place, const BoundBox& reference, const std::vector<BoundBox>& fields,
                 const std::vector<BoundBox>& texts, const Screen& screen)
{
    const bool is_button = place.label == TarvikCoreElementLabels::BUTTON_ELEMENT;
    std::string text;
    bool is_disabled = false;
    auto add = [&](const BoundBox& word) {
        if (!word.is_inside(place))
            return;
        text += word.text;
        is_disabled |= is_faint(word, reference, screen);
    };
    for (const BoundBox& line : texts) {
        add(line);
        std::ranges::for_each(line.text_boxes, add);
    }
    const auto has = [&](auto is_kind) {
        return std::ranges::any_of(text, [&](unsigned char sign) { return is_kind(sign); });
    };
    const bool has_letter = has([](unsigned char sign) { return std::isalpha(sign) || sign >= 0x80; }),
               has_digit = has([](unsigned char sign) { return std::isdigit(sign); });
    if (std::ranges::any_of(fields, [&](const Area& field) { return is_joined_to(place, field); }) ||
        (is_button && !has_letter && !has_digit))
        return Nature::other;
    const bool is_like_field =
        std::ranges::any_of(fields, [&](const Area& field) { return look_alike(place, field, screen); });
    if (is_like_field && stands_out(place, screen))
        return Nature::field;
    if (!is_button)
        return has_caption(place, texts) ? Nature::other : Nature::field;
    return is_like_field || !has_letter || is_disabled ? Nature::doubtful : Nature::other;
}

}

std::optional<Area> gap_beside(const BoundBox& reference, bool leftwards, const std::vector<BoundBox>& found,
                               const Screen& screen)
{
    constexpr int FAR = 20; // in heights of the reference
    const int reach = found.empty() ? FAR * reference.height() : screen.width();
    int begin = leftwards ? std::max(reference.x_min - reach, 0) : reference.x_max,
        end = leftwards ? reference.x_min : std::min(reference.x_max + reach, screen.width());
    for (const BoundBox& field : found)
        (leftwards ? begin : end) = leftwards ? std::max(begin, field.x_max) : std::min(end, field.x_min);
    if (begin >= end)
        return {};
    return Area(begin, reference.y_min, end, reference.y_max);
}

std::optional<Area> gap_before(const BoundBox& field, const BoundBox& label, const Screen& screen)
{
    constexpr int BORDER = 4; // in which a label may stand
    if (label.y_max > field.y_min + BORDER)
        return gap_beside(label, label.x_min > field.x_min, {field}, screen);
    const int begin = std::max(label.x_min - label.height(), 0);
    if (begin + 2 * label.height() >= field.x_min)
        return {};
    return Area(begin, field.y_min, field.x_min, field.y_max);
}

NearerField nearer_field(const ElementSearch& elements, const Screen& screen, const BoundBox& reference,
                         const Area& between, const WorkingAreaSettings& area,
                         const std::function<bool(const BoundBox& place)>& is_passed_over)
{
    const int middle = between.center_point().y;
    std::vector<BoundBox> buttons = elements.find_by_text(screen, Button(), area),
                          places = filter_boxes_by_working_area(
                              framed_places_beside(between, between, screen), area);
    std::erase_if(buttons, [&](const Area& button) {
        return button.x_min < between.x_min || button.x_max > between.x_max || button.y_min >= middle ||
               button.y_max <= middle;
    });
    auto leave_out = [&](const std::vector<BoundBox>& all) {
        for (const BoundBox& known : all)
            std::erase_if(places, [&](const Area& place) {
                const bool may_be_arrow = known.label == TarvikCoreElementLabels::ICON_ELEMENT &&
                                          2 * known.width() < place.width(); // of a list
                return place.overlap(known) && !may_be_arrow;
            });
    };
    leave_out(buttons);
    if (places.empty() && buttons.empty())
        return {};
    std::vector<BoundBox> fields = elements.find_by_text(screen, Input(), area);
    leave_out(fields);
    leave_out(elements.find_by_text(screen, TextArea(), area));
    std::vector<BoundBox> boxes = elements.find_by_text(screen, CheckBox(), area);
    std::erase_if(boxes, [&](const Area& box) { // an empty field for two digits looks like one
        return std::ranges::any_of(fields, [&](const Area& field) { return look_alike(box, field, screen); });
    });
    leave_out(boxes);
    leave_out(elements.find_by_text(screen, RadioButton(), area));
    leave_out(elements.find_by_text(screen, Toggle(), area));
    leave_out(elements.find_by_text(screen, Icon(), area));

    const std::vector<BoundBox> texts = elements.find_by_text(screen, Text(), area);
    std::ranges::copy(buttons, std::back_inserter(places));
    const bool is_left = between.x_max <= reference.x_min;
    std::ranges::sort(places, {}, [&](const Area& place) { return is_left ? -place.x_max : place.x_min; });
    for (BoundBox& place : places) {
        const Nature nature = nature_of(place, reference, fields, texts, screen);
        if (nature == Nature::other || (is_passed_over && is_passed_over(place)))
            continue;
        if (nature == Nature::doubtful)
            return {{}, true};
        place.label = TarvikCoreElementLabels::INPUT_ELEMENT;
        return {std::move(place)};
    }
    return {};
}

}
