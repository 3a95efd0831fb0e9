/*
 * Looks for a label's field in less common places and corrects a choice that fell on a small field
 * before the main one. unusual_field takes the labels in turn, tries the gap beside a label, then
 * the field under it, then the one right before it, and stops at the first field found. Each place
 * has its own tests for whether the field belongs to another text, mostly by distances in heights
 * of the label, so they hold for small and large fonts. Where the way down to a field is long, the
 * pixels between are checked too.
 */
#include "tarvik/lookup/unusual_fields.h"

#include "tarvik/image/pixels.h"
#include "tarvik/lookup/looks.h"
#include "tarvik/lookup/nearer_field.h"
#include "tarvik/lookup/whole_text.h"
#include "tarvik/recognition/field_labels.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

// "[ 3 ] copies are kept", "Wait [ 5 ] minutes": what such a text names when no field stands behind or below
// it.
std::optional<BoundBox> field_right_before(const BoundBox& text, const std::vector<BoundBox>& fields,
                                           const std::vector<BoundBox>& texts)
{
    // The text's height is the measure for the gap. With a height of 20 and a text starting at
    // 120, a field ending at 105 is near enough, one ending at 95 is not.
    const int letters = text.height(), middle = text.center_point().y;
    for (const BoundBox& field : fields) {
        const int gap = text.x_min - field.x_max;
        if (middle <= field.y_min || middle >= field.y_max || gap < 0 || gap > letters)
            continue;
        // A text above that starts at about the same left edge names the field. One before it does
        // so only with a colon or from farther away: "Wait" close to "[ 5 ]" is part of the
        // sentence and no name.
        const bool has_own_name = std::ranges::any_of(texts, [&](const BoundBox& other) {
            const int y = other.center_point().y;
            const bool is_before = field.y_min < y && y < field.y_max && other.x_max <= field.x_min,
                       is_above = other.y_max <= field.y_min && field.y_min - other.y_max < letters &&
                                  std::abs(other.x_min - field.x_min) <= letters;
            return is_above ||
                   (is_before && (other.text.ends_with(':') || field.x_min - other.x_max > letters));
        });
        if (!has_own_name)
            return field;
    }
    return {};
}

// Unlike a frame that was not recognised.
bool is_blank(const Area& place, const Screen& screen)
{
    constexpr int CLEAR = 12; // levels of a colour
    const cv::Mat picture = crop_image(screen.image(), place);
    // A place without pixels hides nothing, so it counts as blank.
    if (picture.empty())
        return true;
    cv::Mat least, most;
    // Each row is compared only with itself. A shading from top to bottom or a line across the
    // full width passes as blank, but the sides of a frame or letters do not.
    cv::reduce(picture, least, 1, cv::REDUCE_MIN);
    cv::reduce(picture, most, 1, cv::REDUCE_MAX);
    return cv::norm(least, most, cv::NORM_INF) < CLEAR;
}

// A heading is larger than the texts that it stands above.
bool is_heading(const BoundBox& text, const std::vector<BoundBox>& texts)
{
    constexpr double LARGE = 1.45;
    std::vector<int> heights;
    for (const BoundBox& other : texts)
        heights.push_back(other.height());
    if (heights.empty())
        return false;
    // The median is not moved by a few large texts. Heights 10, 10, 12 and 20 give 12, so a text
    // counts as a heading from 18 on.
    const auto middle = heights.begin() + static_cast<std::ptrdiff_t>(heights.size() / 2);
    std::ranges::nth_element(heights, middle);
    return text.height() > LARGE * *middle;
}

// Of a label that stands above the middle of its field or its right end, of a column's heading, and of one
// with more room below it than usual. What has a name in front of it is another one's, but the first cell of
// a table's row is no name.
std::optional<BoundBox> field_under(const BoundBox& label, const FieldsOnScreen& seen, const Screen& screen)
{
    constexpr int CLOSE = 2, FAR = 5, FARTHEST = 48, NAME = 20; // heights of the label, but for pixels
    constexpr int BORDER = 4;                                   // pixels
    const int letters = label.height();
    auto share_column = [](const Area& one, const Area& other) {
        return one.x_min < other.x_max && other.x_min < one.x_max;
    };
    // The highest field or list below the label that shares some of its columns. Boxes may overlap
    // by up to BORDER, as their edges are not exact.
    const BoundBox* field = nullptr;
    for (const auto* fields : {&seen.fields, &seen.lists})
        for (const BoundBox& one : *fields)
            if (share_column(one, label) && one.y_min >= label.y_max - BORDER &&
                (!field || one.y_min < field->y_min))
                field = &one;
    if (!field || is_heading(label, seen.texts) || is_last_cell(label, seen.texts))
        return {};
    // A label 8 high may be 40 pixels away, one 12 high only 48, not 60.
    const int gap = field->y_min - label.y_max;
    if (shift_between(label, *field) > letters || gap > std::min(FAR * letters, FARTHEST) ||
        names_of_fields(seen).is_over_name(label, *field))
        return {};
    // Anything centred between the two, in the columns of either, is closer to the field or the
    // label and breaks the pair.
    auto is_between = [&](const BoundBox& other) {
        const int y = other.center_point().y;
        return label.y_max <= y && y < field->y_min &&
               (share_column(other, *field) || share_column(other, label));
    };
    // Up to two heights the gap is accepted without a look at the pixels. Beyond that it must be
    // blank; the area ends a little above the field, to leave out its border, but keeps at least
    // one row.
    if (std::ranges::any_of(seen.texts, is_between) || std::ranges::any_of(seen.others, is_between) ||
        (gap > CLOSE * letters &&
         !is_blank({std::max(std::min(label.x_min, field->x_min) - BORDER, 0), label.y_max + 1,
                    std::min(std::max(label.x_max, field->x_max) + BORDER, screen.width()),
                    std::max(field->y_min - BORDER, label.y_max + 2)},
                   screen)))
        return {};
    // A text below another heading in the label's row belongs to a table, so it does not name the
    // field beside it.
    auto is_cell = [&](const BoundBox& text) {
        return std::ranges::any_of(seen.texts, [&](const BoundBox& heading) {
            const int y = heading.center_point().y;
            return label.y_min < y && y < label.y_max && !heading.overlap(label) &&
                   share_column(heading, text);
        });
    };
    // A text in the field's row, at most NAME heights before it, claims the field unless it is the
    // content of a field or a cell.
    const bool has_name = std::ranges::any_of(seen.texts, [&](const BoundBox& text) {
        const int y = text.center_point().y, before = field->x_min - text.x_max;
        return field->y_min < y && y < field->y_max && before >= -BORDER && before < NAME * letters &&
               std::ranges::none_of(seen.fields, [&](const Area& other) { return text.is_inside(other); }) &&
               !is_cell(text);
    });
    return has_name ? std::nullopt : std::optional(*field);
}

}

BoundBox main_field(const BoundBox& first, const BoundBox& label, const FieldsOnScreen& seen,
                    const Screen& screen)
{
    auto text_in = [&](const Area& field) {
        return std::ranges::find_if(seen.texts, [&](const BoundBox& text) { return text.is_inside(field); });
    };
    const auto hint = text_in(first);
    // Only letters make a hint: a digit, blank or full stop means that the text may be a value.
    // Bytes from 0x80 on are parts of letters such as "ä" in UTF-8 and pass without being given to
    // isalpha.
    const auto has_sign = [](unsigned char sign) { return sign < 0x80 && !std::isalpha(sign); };
    if (hint == seen.texts.end() || std::ranges::any_of(hint->text, has_sign) ||
        !is_faint(*hint, label, screen))
        return first;
    // For a first field 100 wide and 30 high, the main one starts at most 14 pixels to its right,
    // is at least 200 wide, is level with it within 2 pixels and holds no text.
    auto next = std::ranges::find_if(seen.fields, [&](const BoundBox& field) {
        const int gap = field.x_min - first.x_max;
        return gap >= 0 && gap < first.height() / 2 && std::abs(field.y_min - first.y_min) <= 2 &&
               field.width() >= 2 * first.width() && text_in(field) == seen.texts.end() &&
               look_alike(first, field, screen); // or it is disabled
    });
    return next == seen.fields.end() ? first : *next;
}

std::vector<BoundBox> unusual_field(const ElementSearch& elements, const Screen& screen,
                                    const std::vector<BoundBox>& labels, const FieldsOnScreen& seen,
                                    const WorkingAreaSettings& area)
{
    auto is_in_control = [&](const BoundBox& label) {
        auto holds = [&](const Area& control) { return label.is_inside(control); };
        return std::ranges::any_of(seen.fields, holds) || std::ranges::any_of(seen.others, holds);
    };
    for (const BoundBox& label : labels) {
        // A text inside a control is its content or caption, not a label for another field.
        if (is_in_control(label))
            continue;
        const std::optional<Area> beside = gap_beside(label, false, {}, screen);
        // A label that is only a part of its text or similar to the searched one skips this step
        // and the one below it; only the field right before it remains.
        auto [field, is_in_doubt] =
            is_whole(label) && beside ? nearer_field(elements, screen, label, *beside, area) : NearerField();
        // Doubt ends the search for this label altogether, so the later steps cannot pick a field
        // in spite of it.
        if (is_in_doubt)
            continue;
        // Another text between label and field is the likelier name. Only this field is dropped,
        // and the places below and before are still tried.
        if (field && std::ranges::any_of(seen.texts, [&](const BoundBox& text) {
                const int y = text.center_point().y;
                return label.y_min < y && y < label.y_max && text.x_min >= label.x_max &&
                       text.x_max <= field->x_min;
            }))
            field.reset();
        if (!field && is_whole(label))
            field = field_under(label, seen, screen);
        if (!field)
            field = field_right_before(label, seen.fields, seen.texts);
        if (field) {
            // The field stands in for its label from here on, so it has to carry the notes on how
            // well the label matched.
            take_likeness(*field, label);
            return {*std::move(field)};
        }
    }
    return {};
}

}
