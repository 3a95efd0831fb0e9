/*
 * Turns a picture into words and controls by a chain of steps: flat areas, ink, shapes and frames
 * first, then texts, small controls, signs and icons, and then the larger controls that are built
 * from them. The steps share `taken`, one flag per blot, which keeps ink that one step has used
 * from later ones. Contradictions are settled between the steps, so their order matters. A scan
 * takes the same way in its cleaned picture, and its boxes are carried back afterwards. The line
 * reader and the glyph book are made at first use.
 */
#include "local_cloud/recogniser.h"

#include "local_cloud/controls/controls.h"
#include "local_cloud/controls/icons.h"
#include "local_cloud/controls/signs.h"
#include "local_cloud/controls/small_controls.h"
#include "local_cloud/controls/underlined_fields.h"
#include "local_cloud/controls/underlined_lists.h"
#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/scan.h"
#include "local_cloud/texts/texts.h"

#include <algorithm>
#include <cctype>
#include <opencv2/core/utility.hpp>
#include <string_view>

namespace tarvik::local_cloud {
namespace {

// A tick may reach out of its box.
void mark_ink_inside(const std::vector<Finding>& findings, const Ink& ink, std::vector<bool>& taken)
{
    // Three quarters of a blot's box must lie in the finding, grown by a pixel: a blot of 20 by 10
    // needs 150 of its 200. Flags are only set here, so what was taken before remains so.
    for (const Finding& finding : findings)
        for (std::size_t i = 0; i < taken.size(); ++i)
            if (const cv::Rect& box = ink.blots[i].box;
                4 * (grown(finding.box, 1) & box).area() >= 3 * box.area())
                taken[i] = true;
}

// A check box much lower than the text behind it may have been read as that one's first letter.
void cut_off_boxes(std::vector<Finding>& words, const std::vector<Finding>& controls)
{
    constexpr int SAME = 2;
    for (const Finding& control : controls)
        for (Finding& word : words) {
            // The word must start within 2 pixels of the box, cover all its rows and be more than
            // half as high again: a box 12 high needs a word of at least 19.
            const cv::Rect& box = control.box;
            if (control.label != TarvikCoreElementLabels::CHECK_BOX_ELEMENT ||
                std::abs(word.box.x - box.x) > SAME || common_height(word.box, box) < box.height ||
                3 * box.height >= 2 * word.box.height || word.box.width < 2 * box.width ||
                word.text.size() < 2 || !std::isalnum(static_cast<unsigned char>(word.text.front())))
                continue;
            // The right end stays where it was. The new start is too far from the box for a second
            // control at the same place to cut off another letter.
            word.text.erase(0, 1);
            const int end = right(word.box);
            word.box.x = right(box) + SAME;
            word.box.width = end - word.box.x;
        }
}

// A letter may look like a box or a ring, and the tick in a box like a letter. But what holds a text, such as
// the number of new messages on a round sign, is no control.
void settle_conflicts(std::vector<Finding>& controls, std::vector<Finding>& words)
{
    constexpr double SURE = 0.9, LIKELY = 0.6;
    // More than half of the word must lie in the control; the control may be far larger.
    auto holds = [](const Finding& control, const Finding& word) {
        return 2 * (control.box & word.box).area() > word.box.area();
    };
    // A small word in a large control is its content, so the control goes: 20 by 20 in 40 by 40 is
    // 400 of 1600. A word that nearly fills the control is taken for the control misread as a
    // letter. The text must not be empty, as its first character is read.
    auto is_text = [&](const Finding& control, const Finding& word) {
        if (!holds(control, word) || word.score < SURE ||
            !std::isalnum(static_cast<unsigned char>(word.text.front())))
            return false;
        if (control.icon == IconCategory::CHECK)
            return word.text.size() > 1; // the selected part of a date
        return 2 * word.box.area() < control.box.area();
    };
    // Two zeros look like a toggle, but the word goes on beside them.
    auto is_part_of_text = [&](const Finding& control, const Finding& word) {
        // For a control of 40 by 20 the word must be at least 16 high, reach 10 pixels past one
        // side and leave a gap of 2 at most.
        int room = std::max(1, control.box.height / 8);
        int outside = std::max(control.box.x - word.box.x, right(word.box) - right(control.box));
        return word.score >= SURE && 4 * outside >= control.box.width &&
               5 * word.box.height >= 4 * control.box.height && // unlike the text of a check box
               common_height(control.box, word.box) > 0 && -common_width(control.box, word.box) <= room;
    };
    // What stands beside them is a word of its own: the signs in "1,250.00", "08:15" and "B-495", and the
    // digits behind a blank in "60 365".
    auto is_part_of_value = [&](const Finding& control, const Finding& word) {
        constexpr std::string_view SIGNS = ".,:/-", DIGITS = "0123456789";
        auto is_number = [&](const Finding& other) {
            return other.text.size() > 1 && other.text.find_first_not_of(DIGITS) == std::string::npos;
        };
        return holds(control, word) && word.score >= LIKELY &&
               std::isalnum(static_cast<unsigned char>(word.text.front())) &&
               std::ranges::any_of(words, [&](const Finding& other) {
                   // Overlapping boxes give a negative gap, which also keeps the word from being
                   // its own neighbour. With a word 30 high, a sign may be 10 pixels away and a
                   // number 20.
                   const int gap = -common_width(word.box, other.box), height = word.box.height;
                   const bool is_sign = other.text.size() == 1 && SIGNS.find(other.text) != SIGNS.npos;
                   return gap >= 0 && std::abs(bottom(other.box) - bottom(word.box)) <= 4 &&
                          ((is_sign && 3 * gap <= height) ||
                           (is_number(word) && is_number(other) && 3 * gap <= 2 * height));
               });
    };
    // Controls go first, judged by all the words. The other way round, the number on a round sign
    // would be dropped before it could speak against the control.
    std::erase_if(controls, [&](const Finding& control) {
        return std::ranges::any_of(words, [&](const Finding& word) {
            return is_text(control, word) || is_part_of_text(control, word) ||
                   is_part_of_value(control, word);
        });
    });
    // Only the controls that are left count here, so a word whose control was just erased is kept.
    std::erase_if(words, [&](const Finding& word) {
        return std::ranges::any_of(controls, [&](const Finding& control) { return holds(control, word); });
    });
}

// Boxes that merely touch share no area and don't overlap.
bool overlap(const Finding& one, const Finding& other)
{
    return (one.box & other.box).area() > 0;
}

// Which looked like an empty check box before its window was known.
void erase_fields(const std::vector<Finding>& controls, std::vector<Finding>& small)
{
    // The small box must cover more than three quarters of the input field, so a real check box
    // within a large field stays.
    std::erase_if(small, [&](const Finding& box) {
        return std::ranges::any_of(controls, [&](const Finding& control) {
            return control.label == TarvikCoreElementLabels::INPUT_ELEMENT &&
                   4 * (control.box & box.box).area() > 3 * control.box.area();
        });
    });
}

// Their line may have been taken for an icon.
void erase_lines_below(const std::vector<Finding>& fields, std::vector<Finding>& icons)
{
    // The icon must be wider than half the field, which spares a small icon inside it.
    std::erase_if(icons, [&](const Finding& icon) {
        return std::ranges::any_of(fields, [&](const Finding& field) {
            return overlap(field, icon) && 2 * icon.box.width > field.box.width;
        });
    });
}

// Takes a box from the scan's picture through its tilt and cuts the result to the picture. What
// falls wholly outside becomes an empty box.
cv::Rect on_scan(const cv::Rect& level, const CleanScan& scan)
{
    const Area place = scan.tilt.done(Area(level.x, level.y, right(level), bottom(level)));
    return cv::Rect(place.x_min, place.y_min, place.width(), place.height()) &
           cv::Rect({0, 0}, scan.picture.size());
}

}

// Threads that come at the same time wait for the one that makes the reader. If making it throws,
// the next call tries again. The reference is good as long as the Recogniser lives.
LineReader& Recogniser::reader()
{
    std::call_once(reader_made_, [this] { reader_.emplace(); });
    return *reader_;
}

// Made once in the same way, with a flag of its own, so that the book can be had without the
// reader.
const GlyphBook& Recogniser::book()
{
    std::call_once(book_written_, [this] { book_.emplace(); });
    return *book_;
}

Recognition Recogniser::recognise(const cv::Mat& picture)
{
    constexpr int LEAST_SIDE = 5; // of the smallest letter
    // This also turns away an empty picture before any step sees it.
    if (std::min(picture.cols, picture.rows) < LEAST_SIDE)
        return {};
    const std::optional<CleanScan> scan = scan_as_screen(picture);
    if (!scan)
        return recognise(picture, false);
    Recognition found = recognise(scan->picture, true);
    // Both lists were found in the scan's picture, so both need their boxes carried back.
    for (auto* findings : {&found.words, &found.controls})
        for (Finding& finding : *findings)
            finding.box = on_scan(finding.box, *scan);
    return found;
}

Recognition Recogniser::recognise(const cv::Mat& picture, bool is_paper)
{
    FlatAreas flat = find_flat_areas(picture);
    flat.is_paper = is_paper;
    Ink ink = find_ink(flat);
    std::vector<Shape> shapes = find_shapes(flat, ink);
    if (is_paper)
        std::erase_if(shapes, &Shape::is_circle); // letters and digits
    std::vector<Frame> frames = find_frames(picture, shapes);
    std::vector<bool> taken = ink_of_borders(frames, shapes, ink);
    std::vector<int> outlines = ink_of_outlines(picture, ink, shapes);
    // Gets `taken` as the borders left it, before the outlines are marked.
    std::ranges::copy(ink_of_icon_buttons(picture, ink, taken, book()), std::back_inserter(outlines));
    auto mark_outlines = [&](bool is_taken) {
        for (int blot : outlines)
            taken[blot] = is_taken;
    };
    // The outlines are hidden only while texts are read. Afterwards they are free again, or the
    // search for signs and icons would miss them.
    mark_outlines(true); // no letters
    auto [words, icons, scale] = find_texts(picture, flat, ink, reader(), taken);
    mark_outlines(false);
    take_away_read_icons(words, picture, ink, taken, book());
    Recognition found{.words = std::move(words)};
    std::vector<Finding> small = find_small_controls(picture, ink, shapes, frames, book(), scale);
    // Must come before the conflicts are settled: a word that still covers the check box could
    // pass for a text that goes on beside it, and the box would be dropped.
    cut_off_boxes(found.words, small);
    settle_conflicts(small, found.words);
    // Done only now, so that the ink of controls just turned down stays free for signs and icons.
    mark_ink_inside(small, ink, taken);
    std::vector<Finding> signs = find_signs(picture, ink, taken, shapes, book(), scale);
    found.words.insert(found.words.end(), signs.begin(), signs.end());
    mark_ink_inside(signs, ink, taken);
    std::vector<Finding> others = find_icons(picture, flat, ink, taken, small, book(), scale);
    icons.insert(icons.end(), others.begin(), others.end());
    // A small control within an icon that has a name is a part of its drawing. Unknown icons prove
    // nothing, so controls inside them stay.
    std::erase_if(small, [&](const Finding& control) {
        return std::ranges::any_of(others, [&](const Finding& icon) {
            return icon.icon != IconCategory::UNKNOWN && contains(icon.box, control.box);
        });
    });
    // The frames must be complete before find_controls, which builds on them.
    std::ranges::move(take_dashed_frames(icons, found.words, picture), std::back_inserter(frames));
    found.controls = find_controls(picture, frames, found.words, icons, small, scale);
    // Each button is also compared with those added before it, so of two that overlap the first
    // one stays.
    for (const Finding& button : find_icon_buttons(picture, ink, icons))
        if (std::ranges::none_of(found.controls,
                                 [&](const Finding& control) { return overlap(button, control); }))
            found.controls.push_back(button);
    // Needs the labels that find_controls gives, and must come before the small controls are
    // handed on and added to the result.
    erase_fields(found.controls, small);
    // Takes the fields by value, drops those that overlap a control already found, and returns the
    // rest. Icons made from their lines are erased along the way.
    auto add_underlined = [&](std::vector<Finding> fields) {
        std::erase_if(fields, [&](const Finding& field) { // a part of another control
            return std::ranges::any_of(found.controls,
                                       [&](const Finding& control) { return overlap(field, control); });
        });
        erase_lines_below(fields, icons);
        found.controls.insert(found.controls.end(), fields.begin(), fields.end());
        return fields;
    };
    // Lists come before fields: once they are among the controls, a field found at the same place
    // is dropped.
    const std::vector<Finding> lists =
        add_underlined(find_underlined_lists(picture, ink, found.words, book(), scale));
    add_underlined(find_underlined_fields(picture, flat, frames, found.words, lists, small, scale));
    // Small controls and icons are added last, because the steps above still remove some of them.
    found.controls.insert(found.controls.end(), small.begin(), small.end());
    found.controls.insert(found.controls.end(), icons.begin(), icons.end());
    return found;
}

// Gives one finding for each box, in the same order. The flat areas are found once for the whole
// picture, and no text is read.
std::vector<Finding> Recogniser::name_icons(const cv::Mat& picture, const std::vector<cv::Rect>& boxes)
{
    FlatAreas flat = find_flat_areas(picture);
    std::vector<Finding> icons;
    for (const cv::Rect& box : boxes)
        icons.push_back(name_icon(picture, flat, box, book()));
    return icons;
}

}
