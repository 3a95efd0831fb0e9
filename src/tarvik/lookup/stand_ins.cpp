/*
 * Decides which texts may be clicked in place of a control that was not recognised. Each candidate
 * passes through cheap tests first: what its Standing tells about it, then whether its whole text
 * says the same as the searched one. Only texts that are still in doubt are compared with their
 * surroundings, for which the fields, switches, buttons and texts of the screen are searched once
 * and shared by the candidates that follow. The tests can only reject, so the captions keep the
 * order of the texts.
 */
#include "tarvik/lookup/stand_ins.h"

#include "tarvik/constants/switches.h"
#include "tarvik/image/pixels.h"
#include "tarvik/lookup/labelled_fields.h"
#include "tarvik/lookup/looks.h"
#include "tarvik/lookup/whole_text.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

// "Save..." and "Inbox (3)" do, also with an icon in front that was read as a letter, but no longer text
// does.
bool says_same(const BoundBox& text, const InternalElement& element)
{
    // A merely similar text must be the whole text already and must not differ in its ending. The
    // tolerance for icons and additions below is for the other texts only.
    std::string whole = whole_text_of(text);
    if (likeness_of(text) == Likeness::similar)
        return text.text == whole &&
               !has_other_ending(normalize_string(element.text), normalize_string(whole));
    // Bytes from 0x80 on count as letters, so a UTF-8 letter of two bytes counts twice. That does
    // no harm, as both sides are counted in the same way.
    const auto count_letters = [](const std::string& of) {
        return std::ranges::count_if(
            of, [](unsigned char sign) { return std::isalpha(sign) != 0 || sign >= 0x80; });
    };
    // Drops a first sign that stands alone before a space, so "x Save" is compared as "Save".
    if (whole.find(' ') == 1)
        whole.erase(0, 2);
    // Digits, dots and brackets do not count: "Inbox" and "Inbox (3)" have 5 letters each and
    // agree, while "Save" with 4 and "Save as" with 6 do not.
    return is_whole(text) || count_letters(whole) == count_letters(text.text);
}

// What else is on the screen, as far as it tells what a text is.
class Surroundings
{
public:
    // Runs seven searches over the screen, so it is built only when needed. It keeps a reference
    // to the screen, which must outlive it.
    Surroundings(const ElementSearch& elements, const Screen& screen)
        : screen_(screen), texts_(elements.find_by_text(screen, Text(), {})),
          fields_(elements.find_by_text(screen, Input(), {})),
          switches_(elements.find_by_text(screen, CheckBox(), {})),
          controls_(elements.find_by_text(screen, Button(), {}))
    {
        // The text areas must be added before the fields are copied into controls_ and papers_
        // below, or both would lack them.
        std::ranges::move(elements.find_by_text(screen, TextArea(), {}), std::back_inserter(fields_));
        std::ranges::move(elements.find_by_text(screen, RadioButton(), {}), std::back_inserter(switches_));
        std::ranges::move(elements.find_by_text(screen, Toggle(), {}), std::back_inserter(switches_));
        std::ranges::copy(fields_, std::back_inserter(controls_));
        std::ranges::copy_if(fields_, std::back_inserter(papers_),
                             [&](const Area& field) { return stands_out(field, screen); });
    }

    bool is_value(const Area& text) const
    {
        return std::ranges::any_of(fields_, [&](const Area& field) { return text.is_inside(field); });
    }
    bool is_switch_label(const Area& text) const { return switch_before(text, switches_) != nullptr; }
    bool is_entry(const Area& text) const;
    bool has_sign_beside(const Area& text) const;

private:
    bool is_on_paper(const Area& text) const;

    const Screen& screen_;
    Boxes texts_, fields_, switches_;
    Boxes controls_; // fields and buttons
    Boxes papers_;   // fields that are clearly lighter or darker than the window
};

// The ground of lists, which is that of fields too.
bool Surroundings::is_on_paper(const Area& text) const
{
    // With papers, the text must share the ground of one of them. Without, the paper cannot be
    // told from the window by a field, so the text must lie on another ground than the one just
    // above each control.
    if (!papers_.empty())
        return std::ranges::any_of(papers_,
                                   [&](const Area& field) { return have_same_ground(field, text, screen_); });
    return std::ranges::none_of(
        controls_, [&](const Area& control) { return have_same_ground(line_above(control), text, screen_); });
}

// Entries stand close below each other on paper, on which no other control stands.
bool Surroundings::is_entry(const Area& text) const
{
    constexpr int ALIGNED = 3; // pixels
    bool is_in_column = false, is_on_paper = this->is_on_paper(text);
    for (const Area& other : texts_) {
        // The distance between the two texts, whichever is the upper one. It is negative where
        // they share a height, which also skips the text itself. For a text 12 high, gaps of 0 to
        // 29 pixels count as close.
        const int gap = std::max(other.y_min - text.y_max, text.y_min - other.y_max);
        if (gap < 0 || 2 * gap >= 5 * text.height() || std::abs(other.x_min - text.x_min) > ALIGNED)
            continue;
        is_in_column = true;
        is_on_paper |= this->is_on_paper(other); // the text itself may be selected
    }
    if (!is_in_column || !is_on_paper || controls_.empty())
        return false;
    // If the ground around the text reaches the line above some control, it is the window itself
    // and not the paper of a list.
    const cv::Mat ground = ground_around(text, screen_);
    return std::ranges::none_of(controls_, [&](const Area& control) {
        return cv::countNonZero(crop_image(ground, line_above(control))) > 0;
    });
}

// Such as a check box, unlike the border of a tab or a cell, which is higher.
bool Surroundings::has_sign_beside(const Area& text) const
{
    const int letters = text.height();
    // Three text heights to the left and right and one above and below, cut off at the edges of
    // the screen.
    const Area place(std::max(text.x_min - 3 * letters, 0), std::max(text.y_min - letters, 0),
                     std::min(text.x_max + 3 * letters, screen_.width()),
                     std::min(text.y_max + letters, screen_.height()));
    const cv::Mat picture = crop_image(screen_.image(), place);
    return std::ranges::any_of(connected_parts(drawn_pixels(picture)), [&](const cv::Rect& part) {
        const Area sign(place.x_min + part.x, place.y_min + part.y, place.x_min + part.x + part.width,
                        place.y_min + part.y + part.height);
        const int y = text.center_point().y;
        // The sign must be higher than half the text, cross its middle line and overlap no text,
        // which excludes the letters themselves. Parts that touch the edge of the cut-out are
        // dropped, as they may go on outside it. Beside a text 12 high, a sign is thus 7 to 34
        // pixels high.
        return 2 * part.height > letters && part.y > 0 && part.br().y < picture.rows && part.x > 0 &&
               part.br().x < picture.cols && sign.y_min < y && y < sign.y_max &&
               std::ranges::none_of(texts_,
                                    [&](const Area& other) { return sign.overlap(other).has_value(); });
    });
}

}

// Rejects by what was told about the text alone, without a look at the screen. A label of a switch
// is refused for a button only.
bool may_stand_for(const InternalElement& element, const Standing& text)
{
    return text.takes_click != false && !text.is_value &&
           !(element.ui_element_type == UIElementType::BUTTON_ELEMENT && text.is_switch_label);
}

// The two lists run in parallel: standing[i] tells about texts[i], so standing must not be the
// shorter one.
std::vector<BoundBox> only_captions(std::vector<BoundBox> texts, const std::vector<Standing>& standing,
                                    const InternalElement& element, const ElementSearch& elements,
                                    const Screen& screen)
{
    const bool may_be_switch = is_switch(element.ui_element_type);
    // Stays empty until a text needs it, which spares the searches when the earlier tests settle
    // every text.
    std::optional<Surroundings> around;
    auto is_something_else = [&](const BoundBox& text, const Standing& told) {
        if (told.is_in_menu || (may_be_switch && told.is_switch))
            return false;
        if (!around)
            around.emplace(elements, screen);
        // For a switch, the words alone are not enough: a recognised switch or a drawn sign must
        // be beside them, even if the text takes clicks.
        if (may_be_switch && !around->is_switch_label(text) && !around->has_sign_beside(text))
            return true;
        // A set takes_click outweighs these guesses from the picture. may_stand_for has already
        // dropped the texts where it is false.
        return !told.takes_click && (around->is_value(text) || around->is_entry(text) ||
                                     (!may_be_switch && around->is_switch_label(text)));
    };
    Boxes captions;
    for (std::size_t i = 0; i < texts.size(); ++i)
        if (may_stand_for(element, standing[i]) && says_same(texts[i], element) &&
            !is_something_else(texts[i], standing[i]))
            captions.push_back(std::move(texts[i]));
    return captions;
}

}
