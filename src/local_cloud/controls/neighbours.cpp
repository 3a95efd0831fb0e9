/*
 * Corrects controls that were found earlier, judging them by the words, frames and colours around
 * them. Six passes run one after another on the same list `controls`, so each sees the labels and
 * boxes that the ones before it left. The passes here turn buttons into fields and fields into
 * buttons, drop buttons that hold only a unit, and put two buttons in the place of a joined pair.
 * A word belongs to the box that holds its centre, and the colour of a box is read a little below
 * its upper edge.
 */
#include "local_cloud/controls/neighbours.h"

#include "local_cloud/controls/filled_fields.h"
#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/drawing.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

using Label = TarvikCoreElementLabels;
constexpr int BORDER = 3;

// Joins the words in the order of the list and without spaces, so "+" and "420" give "+420". A
// word that sticks out of the box still counts if its centre is inside. Without such words the
// text is empty.
std::string text_in(const cv::Rect& box, const std::vector<Finding>& words)
{
    std::string text;
    for (const Finding& word : words)
        if (box.contains(centre(word.box)))
            text += word.text;
    return text;
}

// A gap or an overlap of up to 3 pixels counts as touching. The height is measured by `box` alone,
// so the order of the arguments matters: a button 20 high needs 15 in common with the field,
// however high that is.
bool touches(const cv::Rect& box, const cv::Rect& field)
{
    return std::abs(common_width(box, field)) <= BORDER && 4 * common_height(box, field) >= 3 * box.height;
}

// What values are counted in, or begin with: "kg", "EUR", "%", "+420", "https://". No caption of a button.
bool is_unit(const std::string& text)
{
    constexpr std::size_t LONGEST = 3, CURRENCY = 3;
    // Taken as unsigned, since std::islower and std::isupper are undefined for the negative values
    // that bytes of UTF-8 text can have as plain char.
    auto has = [&](auto is_kind) {
        return std::ranges::any_of(text, [&](unsigned char sign) { return is_kind(sign) != 0; });
    };
    const bool has_small = has([](int sign) { return std::islower(sign); }),
               has_capital = has([](int sign) { return std::isupper(sign); });
    // Without letters there must be a digit or one of these signs: "+420" is a unit, but "+" alone
    // and an empty text are not.
    if (!has_small && !has_capital)
        return text.find_first_of("0123456789$%@") != std::string::npos;
    // At most three small letters, or exactly three capitals: "kg" and "EUR" pass, while "OK" and
    // "Save" remain buttons.
    return text.ends_with("://") || (has_small && !has_capital && text.size() <= LONGEST) ||
           (has_capital && !has_small && text.size() == CURRENCY);
}

// The unit of a field has a frame of its own, but hardly another colour.
void erase_units(std::vector<Finding>& controls, const std::vector<Finding>& words, const cv::Mat& picture)
{
    constexpr int FAINT = 40;
    auto colour = [&](const cv::Rect& box) { return picture.at<cv::Vec3b>(box.y + BORDER, centre(box).x); };
    auto is_part_of = [&](const cv::Rect& box, const Finding& field) {
        return field.label == Label::INPUT_ELEMENT && touches(box, field.box) &&
               apart(colour(box), colour(field.box)) <= FAINT;
    };
    // The fields are looked up in a copy, since std::erase_if moves elements within `controls`
    // while the condition is still being asked.
    std::erase_if(controls, [&, all = controls](const Finding& button) {
        return button.label == Label::BUTTON_ELEMENT && is_unit(text_in(button.box, words)) &&
               std::ranges::any_of(all, [&](const Finding& field) { return is_part_of(button.box, field); });
    });
}

// Disabled buttons are as flat as fields. Their text may begin at the left, as that of the others does which
// stand close above or below them and are as large.
void name_stacked_buttons(std::vector<Finding>& controls, const std::vector<Finding>& words,
                          const cv::Mat& picture, double scale)
{
    constexpr int GREATEST_GAP = 8, GREATEST_WIDTH = 160, ROUNDING = 2, CLEAR = 24;
    auto colour = [&](const cv::Rect& box) { return picture.at<cv::Vec3b>(box.y + BORDER, centre(box).x); };
    auto is_next = [&](const cv::Rect& box, const cv::Rect& other) {
        return std::abs(box.x - other.x) <= ROUNDING && std::abs(box.width - other.width) <= ROUNDING &&
               std::abs(box.height - other.height) <= ROUNDING &&
               -common_height(box, other) <= scale * GREATEST_GAP;
    };
    // Goes on from each field it renames, so a whole stack follows from one button. It gets itself
    // as an argument because a lambda has no name by which it could call itself.
    auto name_next = [&](const cv::Rect& button, auto& name) -> void {
        for (Finding& field : controls)
            if (field.label == Label::INPUT_ELEMENT && is_next(field.box, button) &&
                apart(colour(field.box), colour(button)) < CLEAR && !text_in(field.box, words).empty()) {
                // Renamed before the next call: the new label keeps the search from coming back to
                // this field again and again.
                field.label = Label::BUTTON_ELEMENT;
                name(field.box, name);
            }
    };
    for (std::size_t i = 0; i < controls.size(); ++i)
        if (controls[i].label == Label::BUTTON_ELEMENT && controls[i].box.width <= scale * GREATEST_WIDTH)
            name_next(controls[i].box, name_next);
}

using Halves = std::array<cv::Rect, 2>;

// Side by side when the box is more than one and a half times as wide as high, otherwise one above
// the other. The second takes the odd pixel, so both fill the box: 41 by 24 gives widths of 20 and
// 21.
Halves halves(const cv::Rect& box)
{
    if (2 * box.width > 3 * box.height) {
        const int width = box.width / 2;
        return {cv::Rect(box.x, box.y, width, box.height),
                cv::Rect(box.x + width, box.y, box.width - width, box.height)};
    }
    const int height = box.height / 2;
    return {cv::Rect(box.x, box.y, box.width, height),
            cv::Rect(box.x, box.y + height, box.width, box.height - height)};
}

// Such as "Retries: [ 3 ]", unlike the numbers of pages, of which more follow.
bool is_behind_colon(const Finding& number, const std::vector<Finding>& controls,
                     const std::vector<Finding>& words)
{
    constexpr int CLOSE = 12;
    const cv::Rect& box = number.box;
    auto is_colon = [&](const Finding& word) {
        const int gap = box.x - right(word.box);
        return word.text == ":" && gap >= 0 && gap <= CLOSE && common_height(word.box, box) > 0;
    };
    auto follows = [&](const Finding& other) {
        const int gap = other.box.x - right(box);
        return other.label == Label::BUTTON_ELEMENT && gap >= -BORDER && gap <= CLOSE &&
               common_height(other.box, box) > 0;
    };
    return std::ranges::any_of(words, is_colon) && std::ranges::none_of(controls, follows);
}

// The number between "-" and "+" is a field, but not on a calculator, where other keys are close.
void name_numbers(std::vector<Finding>& controls, const std::vector<Finding>& words)
{
    constexpr int CLOSE = 12;
    // An empty text passes as well, so a button at the left whose "-" was not read still counts.
    // That is why the number is also checked for having a text, and why "+" is compared exactly.
    auto is_button = [&](const Finding& control, const char* signs) {
        return control.label == Label::BUTTON_ELEMENT &&
               text_in(control.box, words).find_first_not_of(signs) == std::string::npos;
    };
    for (Finding& number : controls) {
        const cv::Rect& box = number.box;
        if (!is_button(number, "0123456789") || text_in(box, words).empty())
            continue;
        bool has_minus = false, has_plus = false, has_others = false;
        for (const Finding& other : controls) {
            const bool is_beside = touches(other.box, box);
            has_minus |= is_beside && other.box.x < box.x && is_button(other, "-");
            has_plus |= is_beside && other.box.x > box.x && text_in(other.box, words) == "+";
            // Something above or below that shares columns with the number and is at most 12
            // pixels away. It only overrules the signs at both sides, not a colon in front.
            has_others |= common_width(box, other.box) > 0 && common_height(box, other.box) < 0 &&
                          -common_height(box, other.box) <= CLOSE;
        }
        if ((has_minus && has_plus && !has_others) || is_behind_colon(number, controls, words))
            number.label = Label::INPUT_ELEMENT;
    }
}

// A text that fills its field seems to stand in the middle of a button. Other fields of the window tell,
// whose text begins as far from the border: buttons have another colour there, or their text is in the middle
// indeed.
void name_full_fields(std::vector<Finding>& controls, const std::vector<Finding>& words,
                      const cv::Mat& picture, double scale)
{
    constexpr int GREATEST_PADDING = 14, TIGHT = 7, OFF_MIDDLE = 3, LEAST_REST = 16;
    struct Line
    {
        cv::Rect box, text;
        cv::Vec3b ground;
        int before() const { return text.x - box.x; }
        int behind() const { return right(box) - right(text); }
    };
    // `text` spans all words in the box. Without words it stays empty and the distances mean
    // nothing, so they count only together with a check for text.
    auto line_in = [&](const cv::Rect& box) {
        Line line{.box = box, .ground = picture.at<cv::Vec3b>(box.y + BORDER, centre(box).x)};
        for (const Finding& word : words)
            if (box.contains(centre(word.box)))
                line.text |= word.box;
        return line;
    };
    auto is_bare_beside = [&](const Line& line) { // without an icon or an arrow
        const cv::Rect inside = grown(line.box, -BORDER);
        const cv::Rect before(inside.x, inside.y, line.text.x - inside.x - 1, inside.height),
            behind(right(line.text) + 1, inside.y, right(inside) - right(line.text) - 1, inside.height);
        return drawn_in(picture, before, line.ground).empty() &&
               drawn_in(picture, behind, line.ground).empty();
    };
    // Only fields known before this pass serve as models, so a control renamed below can't draw
    // others after it. Their text must begin near the left and leave at least 16 pixels more
    // behind it than before it, such as 8 and 24.
    std::vector<Line> fields;
    for (const Finding& control : controls)
        if (control.label == Label::INPUT_ELEMENT)
            if (Line line = line_in(control.box); !line.text.empty() &&
                                                  line.before() <= scale * GREATEST_PADDING &&
                                                  line.behind() >= line.before() + LEAST_REST)
                fields.push_back(line);
    for (Finding& control : controls) {
        if (control.label != Label::BUTTON_ELEMENT)
            continue;
        const Line line = line_in(control.box);
        const std::string text = text_in(control.box, words);
        const int before = line.before(), behind = line.behind(), off = behind - before;
        // Such as a date of which only a part shows.
        const bool has_letters =
                       std::ranges::any_of(text, [](unsigned char sign) { return std::isalpha(sign); }),
                   is_number = text.find_first_not_of("0123456789") == std::string::npos,
                   is_value = !has_letters && text.find_first_of("0123456789") != std::string::npos &&
                              (!is_number || std::max(before, behind) <= scale * TIGHT);
        auto is_alike = [&](const Line& field) {
            const int shift = std::abs(field.before() - before);
            return std::abs(field.box.height - line.box.height) <= 1 &&
                   apart(field.ground, line.ground) <= 1 &&
                   (is_value ? std::min(shift, std::abs(field.before() - behind)) : shift) <= 1;
        };
        // A caption with 8 pixels before and 13 behind becomes a field if a similar one also
        // begins at 8 and nothing else is drawn beside the text. With 10 on both sides it is
        // centred and remains a button, unless it is a value.
        if (!line.text.empty() && off < LEAST_REST && std::ranges::any_of(fields, is_alike) &&
            (is_value || (off >= OFF_MIDDLE && is_bare_beside(line))))
            control.label = Label::INPUT_ELEMENT;
    }
}

bool is_at_end(const cv::Rect& box, const cv::Rect& field)
{
    return contains(grown(field, BORDER), box) && right(field) - right(box) <= BORDER &&
           box.x > centre(field).x;
}

// The buttons that change the number in a field may have no border between them, but each has a sign in its
// middle. The field ends where they begin.
void split_number_buttons(std::vector<Finding>& controls, const std::vector<Frame>& frames,
                          const cv::Mat& picture, double scale)
{
    constexpr int GREATEST_SIGN = 16, GREATEST_WIDTH = 100, OFF_MIDDLE = 2, LEAST_HEIGHT = 24;
    auto is_button = [&](const cv::Rect& half, const cv::Vec3b& ground) {
        const cv::Rect inside = grown(half, -BORDER), sign = drawn_in(picture, inside, ground);
        const cv::Point off = centre(sign) - centre(half);
        return !sign.empty() && contains(grown(inside, -1), sign) &&
               std::max(sign.width, sign.height) <= scale * GREATEST_SIGN &&
               std::max(std::abs(off.x), std::abs(off.y)) <= scale * OFF_MIDDLE;
    };
    for (const Frame& frame : frames) {
        const cv::Rect& box = frame.box;
        auto is_field = [&](const Finding& control) {
            return control.label == Label::INPUT_ELEMENT &&
                   (touches(box, control.box) || is_at_end(box, control.box));
        };
        auto field = std::ranges::find_if(controls, is_field);
        if (field == controls.end() || frame.is_gap || frame.goes_on || box.height < LEAST_HEIGHT ||
            box.width > scale * GREATEST_WIDTH || 2 * box.height > 3 * box.width ||
            box.width > 3 * box.height)
            continue;
        const Halves buttons = halves(box);
        if (!std::ranges::all_of(buttons,
                                 [&](const cv::Rect& half) { return is_button(half, frame.colour); }))
            continue;
        // With a field from 10 to 210 and buttons from 170 to 210, the field keeps a width of 160.
        // This has to come before the erasing, which moves elements and can make `field` invalid.
        if (is_at_end(box, field->box))
            field->box.width = box.x - field->box.x;
        // Whatever was found in this place before, such as the pair taken for one button, gives
        // way to the two halves.
        std::erase_if(controls,
                      [&](const Finding& other) { return contains(grown(box, BORDER), other.box); });
        for (const cv::Rect& half : buttons)
            controls.push_back({.label = Label::BUTTON_ELEMENT, .box = half});
    }
}

}

void correct_by_neighbours(std::vector<Finding>& controls, const std::vector<Frame>& frames,
                           const std::vector<Finding>& words, const std::vector<Finding>& small,
                           const cv::Mat& picture, double scale)
{
    // The order matters. Units go first, so that the later passes don't meet them as buttons.
    // Stacked buttons lose the label of a field before name_full_fields looks for its models.
    // Splitting comes last, since it relies on the labels of the fields and changes their width.
    erase_units(controls, words, picture);
    name_stacked_buttons(controls, words, picture, scale);
    name_numbers(controls, words);
    name_full_fields(controls, words, picture, scale);
    name_filled_fields(controls, frames, words, small, picture, scale);
    split_number_buttons(controls, frames, picture, scale);
}

}
