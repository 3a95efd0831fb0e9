/*
 * Works out which text names a control, and which part of a text is label and which is value.
 * is_text_of, is_named_by_value and label_beside compare elements by the position of their boxes,
 * whereas label_within splits the words of a single text. The elements passed in stay unchanged,
 * and the two parts of a split are new ones.
 */
#include "editor/core/screen/labels.h"

#include "tarvik/base/ascii.h"
#include "tarvik/geometry/plain_text.h"

#include <QRegularExpression>

#include <algorithm>

namespace tarvik::editor {

namespace {

using enum TarvikCoreElementLabels;

// A box that the user drew does not count as text, whatever its label.
bool is_text(const ScreenElementModel& element)
{
    return element.bound_box().label == TEXT_ELEMENT && element.origin() != ScreenElementOrigin::USER;
}

// A middle exactly on the edge counts as outside.
bool contains_middle(const Area& outer, const Area& inner)
{
    const Point middle = inner.center_point();
    return outer.x_min < middle.x && middle.x < outer.x_max && outer.y_min < middle.y &&
           middle.y < outer.y_max;
}

// The label may touch the element but not overlap it, and its middle has to be at the element's
// height. How far away it stands does not matter here.
bool is_left_of(const Area& label, const Area& element)
{
    const int y = label.center_point().y;
    return label.x_max <= element.x_min && element.y_min < y && y < element.y_max;
}

// The limits grow with the label: one that is 20 high may end up to 39 above the element, and
// their left edges may differ by up to 19.
bool is_right_above(const Area& label, const Area& element)
{
    return label.y_max <= element.y_min && element.y_min - label.y_max < 2 * label.height() &&
           std::abs(label.x_min - element.x_min) < label.height();
}

using Words = std::vector<BoundBox>;

bool begins_with_digit(const BoundBox& word)
{
    return !word.text.empty() && ascii::is_digit(word.text.front());
}

bool is_word(const BoundBox& word)
{
    return has_letter(word.text) && !begins_with_digit(word);
}

// Where a colon parts the words, as in "Status: open", but neither in "10:33" nor in an address.
Words::const_iterator behind_colon(const Words& words)
{
    for (auto word = words.begin(); word != words.end(); ++word) {
        // The colon may be a word of its own or end one. What it follows has to be a word, so
        // "10:" does not count.
        const bool has_label = word->text == ":" ? word != words.begin() && is_word(*std::prev(word))
                                                 : word->text.ends_with(':') && is_word(*word);
        // The first such colon decides. With nothing behind it, or a slash or backslash as in a
        // path, there is no value.
        if (has_label)
            return word + 1 == words.end() || word[1].text.find_first_of("/\\") == 0 ? words.end() : word + 1;
    }
    return words.end();
}

// Needs at least one word, which both ways through label_within ensure.
ScreenElement part(Words words)
{
    BoundBox box = words.size() == 1 ? std::move(words.front()) : merge_bboxes(words);
    std::vector<std::string> texts{box.text};
    return std::make_shared<ScreenElementModel>(std::move(box), std::move(texts), ZERO_BOX,
                                                ScreenElementOrigin::DETECTION);
}

bool is_amount_or_time(const BoundBox& value)
{
    // "1250.50", "10:33" and "5 %" match, a plain "12" does not.
    static const QRegularExpression pattern(R"(\d[.,:]\d|[$£¥€%]|Kč)");
    return QString::fromStdString(plain_text(value)).contains(pattern);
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
    // Other controls, such as buttons, are not named by a value; among them just a text is.
    const auto kind = element.bound_box().label;
    if (kind != INPUT_ELEMENT && kind != TEXT_AREA_ELEMENT)
        return is_text(element);
    // A field whose address is also that of a text inside it got its name from its content, not
    // from a label.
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
        // Texts without letters are passed over, and so are those inside a control: the caption of
        // a button does not label the field next to it.
        if (!is_text(*other) || !has_letter(other->address()) ||
            std::ranges::any_of(all,
                                [&](const ScreenElement& control) { return is_text_of(*other, *control); }))
            continue;
        // The label that ends closest to the element wins; of two that end at the same place, the
        // first.
        if (is_left_of(box, place) && (!left || box.x_max > left->bound_box().x_max))
            left = other;
        if (is_right_above(box, place) && (!above || box.y_max > above->bound_box().y_max))
            above = other;
    }
    // A label on the left wins even if one above is nearer.
    return left ? left : above;
}

std::optional<LabelledValue> label_within(const ScreenElementModel& text)
{
    Words words; // phrases stand beside them
    std::ranges::copy_if(text.bound_box().text_boxes, std::back_inserter(words),
                         [](const BoundBox& part) { return part.text_boxes.empty(); });
    auto value = behind_colon(words);
    const bool has_colon = value != words.end();
    if (!has_colon) {
        const auto number = std::find_if(words.cbegin(), words.cend(), begins_with_digit);
        if (number == words.end())
            return {};
        // Searches backwards from the first number for the nearest word; the value begins right
        // behind that word. In "Balance - 5" it is "- 5", not just "5".
        value =
            std::find_if(std::make_reverse_iterator(number), words.crend(), is_word).base(); // with its signs
    }
    if (value == words.begin()) { // "5 messages"
        // No word stands before the number, so the value comes first and the label is the rest. "5
        // of 12" is turned down, because its label would contain a number.
        const auto label = std::ranges::find_if(words, is_word);
        if (label == words.end() || std::any_of(label, words.end(), begins_with_digit))
            return {};
        return LabelledValue{part({label, words.end()}), part({words.begin(), label})};
    }
    // Drops a colon that is a word of its own, so that "Status : open" gives the label "Status". A
    // word with a letter stands before the value in both cases, so the loop ends.
    auto end_of_label = value;
    while (!has_letter(std::prev(end_of_label)->text))
        --end_of_label;
    LabelledValue found{part({words.cbegin(), end_of_label}), part({value, words.cend()})};
    // "Balance 1250.50" is certain by its amount and "Room: 12" by its colon.
    found.is_certain = has_colon || is_amount_or_time(found.value->bound_box());
    return found;
}

}
