/*
 * Finds icons among the ink and flat areas of a picture and has the glyph book name them. In
 * find_icons() a blot that isn't taken either gives the icon of a raised button or becomes a part;
 * parts are joined, filtered and named, and solid icons are added from the flat areas at the end.
 * take_away_read_icons() clears flags in `taken`, so it has to run before find_icons() for that
 * ink to be looked at. find_icon_buttons() in turn needs icons that have been found already.
 */
#include "local_cloud/controls/icons.h"

#include "local_cloud/controls/cut_out.h"
#include "local_cloud/controls/relief.h"
#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/texts/line_picture.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

// In pixels of the picture, whereas the next two are multiplied by the scale.
constexpr int LEAST_SIDE = 8;
constexpr int LEAST_UNKNOWN_SIDE = 9;
constexpr int GREATEST_SIDE = 72;
constexpr double PLAIN_SURROUNDINGS = 0.7; // what lies between areas is no icon but their edge
constexpr double SURE = 0.85;              // below, the icon has no category

// A piece of an icon, or several joined, with the ground that it is drawn on.
struct Part
{
    cv::Rect box;
    int ground;
};

// Round corners and crossings of border lines are ink where the lines themselves are rules.
bool continues_rule(const FlatAreas& flat, const cv::Rect& box)
{
    // Only the ring one pixel outside the box is looked at. At the edge of the picture it is
    // clipped and falls on the box itself.
    cv::Rect around = grown(box, 1) & cv::Rect({0, 0}, flat.labels.size());
    auto on_rule = [&](int x, int y) { return is_rule(flat.areas[flat.at(x, y)]); };
    for (int x = around.x; x < right(around); ++x)
        if (on_rule(x, around.y) || on_rule(x, bottom(around) - 1))
            return true;
    for (int y = around.y; y < bottom(around); ++y)
        if (on_rule(around.x, y) || on_rule(right(around) - 1, y))
            return true;
    return false;
}

// As wide as each other, one below the other.
bool are_bars(const cv::Rect& a, const cv::Rect& b)
{
    // A negative common height is the gap between them, which may be a third of the width. Bars of
    // 18 x 2 belong together with a gap of 5 (15 <= 18), but not with one of 7 (21 > 18).
    return std::abs(a.x - b.x) <= 1 && std::abs(a.width - b.width) <= 2 &&
           a.width >= 3 * std::min(a.height, b.height) && -3 * common_height(a, b) <= a.width;
}

// The bars of a menu, the dots of an ellipsis, the pieces of a drawing. Two pieces that could each be an icon
// must be closer.
bool belong_together(const Part& a, const Part& b, double scale)
{
    constexpr int LEAST_ICON = 10;
    cv::Rect both = a.box | b.box;
    bool are_icons = std::min({a.box.width, a.box.height, b.box.width, b.box.height}) >= scale * LEAST_ICON;
    // The reach grows with the drawing. At scale 1, pieces that span 64 pixels together may be 8
    // apart, or 4 if each could be an icon; for small ones it is 3 and 1.
    int reach = std::max<int>((are_icons ? 1.5 : 3) * scale,
                              std::max(both.width, both.height) / (are_icons ? 16 : 8));
    // The larger of the gaps in both directions; 0 or less means that the boxes touch or overlap.
    int apart = std::max(-common_width(a.box, b.box), -common_height(a.box, b.box));
    // This goes before everything else, so even touching pieces stay separate if they would be too
    // large for an icon together.
    if (std::max(both.width, both.height) > scale * GREATEST_SIDE)
        return false;
    // Pieces that touch or contain each other may be on different grounds; those with a gap must
    // share one.
    return contains(a.box, b.box) || contains(b.box, a.box) || (a.ground == b.ground && apart <= reach) ||
           apart <= 0 || (a.ground == b.ground && are_bars(a.box, b.box));
}

void join(std::vector<Part>& parts, double scale)
{
    // A joined box is larger and may now reach parts that were too far away before, so this
    // repeats until a whole round joins nothing.
    for (bool joined = true; joined;) {
        joined = false;
        for (std::size_t i = 0; i < parts.size(); ++i)
            for (std::size_t j = i + 1; j < parts.size();) {
                if (!belong_together(parts[i], parts[j], scale)) {
                    ++j;
                    continue;
                }
                // The larger piece decides the ground, so this must be compared before the box
                // grows.
                if (parts[j].box.area() > parts[i].box.area())
                    parts[i].ground = parts[j].ground;
                parts[i].box |= parts[j].box;
                // The next part moves to index j, which is therefore not advanced.
                parts.erase(parts.begin() + j);
                joined = true;
            }
    }
}

// The inside of a small button with an icon is too small to be a ground, so both are one piece of ink. Gives
// the icon alone, or nothing for what has no room around it.
std::optional<CutOut> icon_on_button(const cv::Mat& picture, const cv::Rect& button)
{
    constexpr int GREATEST_BORDER = 4, CLEAR_STEP = 36, LEAST_ICON = 6;
    // The thickness of the border isn't known, so it is tried from 1 to 4 pixels until the icon
    // stands clear inside.
    for (int border = 1; border <= GREATEST_BORDER; ++border) {
        const cv::Rect inside = grown(button, -border);
        if (std::min(inside.width, inside.height) < LEAST_ICON)
            return {};
        cv::Mat strength(inside.size(), CV_32F), drawn;
        for (int y = 0; y < strength.rows; ++y) {
            // Each row is compared with its own leftmost pixel, so a button that gets darker
            // downwards doesn't count as drawn on. The differences of the three channels are added
            // up: 12 in each is not yet clear, 13 is.
            const cv::Vec3i bare = picture.at<cv::Vec3b>(inside.y + y, inside.x); // may change downwards
            for (int x = 0; x < strength.cols; ++x)
                strength.at<float>(y, x) = static_cast<float>(cv::norm(
                    cv::Vec3i(picture.at<cv::Vec3b>(inside.y + y, inside.x + x)) - bare, cv::NORM_L1));
        }
        const cv::Rect icon = cv::boundingRect(strength > CLEAR_STEP);
        // Something that reaches the edge of the inside may still be the border, so a thicker one
        // is tried.
        if (std::max(icon.width, icon.height) < LEAST_ICON || !contains(grown({{}, inside.size()}, -1), icon))
            continue;
        // The strongest pixel becomes 255, which gives white on black whatever the colours of the
        // button are.
        strength(icon).convertTo(drawn, CV_8U, 255 / cv::norm(strength(icon), cv::NORM_INF));
        return CutOut{icon + inside.tl(), drawn};
    }
    return {};
}

bool has_even_border(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int FAINT = 12;
    // Up to 5:3 it may be a button: 30 x 18 passes, 31 x 18 doesn't.
    if (5 * std::min(box.width, box.height) < 3 * std::max(box.width, box.height))
        return false;
    // Corners may be round and are left out, a fifth of the shorter side at each end: 4 pixels of
    // 20.
    const int corner = std::max(2, std::min(box.width, box.height) / 5);
    const auto colour = picture.at<cv::Vec3b>(box.y, centre(box).x);
    auto is_border = [&](int x, int y) { return apart(picture.at<cv::Vec3b>(y, x), colour) <= FAINT; };
    for (int x = box.x + corner; x < right(box) - corner; ++x)
        if (!is_border(x, box.y) || !is_border(x, bottom(box) - 1))
            return false;
    for (int y = box.y + corner; y < bottom(box) - corner; ++y)
        if (!is_border(box.x, y) || !is_border(right(box) - 1, y))
            return false;
    return true;
}

// The score keeps the odds even where they are too low for the category to be given.
Finding finding(const cv::Rect& box, const IconGuess& guess)
{
    return {.label = TarvikCoreElementLabels::ICON_ELEMENT,
            .box = box,
            .score = guess.odds,
            .icon = guess.odds >= SURE ? guess.category : IconCategory::UNKNOWN};
}

// A button around an icon that isn't known looks like a power sign, but the ring of that is open.
Finding finding_with_border(const cv::Mat& picture, const cv::Rect& box, const IconGuess& guess)
{
    // The empty guess has odds of 0, so in named() any icon with a category found inside the
    // border wins over it.
    const bool is_button = guess.category == IconCategory::POWER_OFF && has_even_border(picture, box);
    return finding(box, is_button ? IconGuess{} : guess);
}

// An outline may leave nothing of its ground but the corners, whose pixels have a part of its colour.
cv::Mat drawn_part(const cv::Mat& picture, const FlatAreas& flat, const Part& part)
{
    constexpr int BESIDE = 2;
    // Drawn with a margin, so that some of the ground is in view, and then cut back to the part,
    // since the book wants no margins.
    const cv::Rect around = grown(part.box, BESIDE) & cv::Rect({}, picture.size());
    return drawing(picture, flat, around, part.ground)(part.box - around.tl());
}

// Buttons with a flat border may be as small, such as those in the title of a window. But a calendar has a
// border too.
Finding named(const cv::Mat& picture, const FlatAreas& flat, const Part& part, const GlyphBook& book)
{
    // Both readings are tried, the whole with its border and what is inside. The inner one wins
    // only if it has a category and the whole has none or a lower score: 0.95 beats 0.9, but 0.87
    // doesn't. The box is then that of the inner icon.
    const Finding whole = finding_with_border(picture, part.box, book.icon(drawn_part(picture, flat, part)));
    const auto inner = has_even_border(picture, part.box) ? icon_on_button(picture, part.box) : std::nullopt;
    if (!inner)
        return whole;
    const Finding icon = finding(inner->box, book.icon(inner->drawn));
    const bool is_better = whole.icon == IconCategory::UNKNOWN || icon.score > whole.score;
    return icon.icon != IconCategory::UNKNOWN && is_better ? icon : whole;
}

}

Finding name_icon(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& box, const GlyphBook& book)
{
    cv::Rect piece = box & cv::Rect(0, 0, picture.cols, picture.rows);
    // A box outside the picture has nothing to draw and is unknown with a score of 0.
    if (piece.empty())
        return {.label = TarvikCoreElementLabels::ICON_ELEMENT,
                .box = box,
                .score = 0,
                .icon = IconCategory::UNKNOWN};
    int ground = ground_of(flat, piece).area;
    // This drawing only serves to find the margins, and faint pixels don't widen the box. named()
    // draws the icon again with all its shades.
    cv::Mat drawn = drawing(picture, flat, piece, ground) > 100;
    cv::Rect tight = cv::boundingRect(drawn);
    Finding icon = named(picture, flat, {tight.empty() ? piece : tight + piece.tl(), ground}, book);
    // The caller gets back the box it asked about, not the tighter one that was used for naming.
    icon.box = box;
    return icon;
}

namespace {

// The hole of a cogwheel looks like a control.
bool is_part_of_icon(const cv::Rect& part, const cv::Rect& icon)
{
    // The icon must be at least one and a half times as large. In one of 20 x 20, 16 x 16 is a
    // part but 17 x 17 is not, so a control that fills its box remains a control.
    return contains(icon, part) && 2 * icon.area() >= 3 * part.area();
}

// One that is drawn all over, because its inside is too small to be a ground.
bool is_small_button(const cv::Mat& picture, const Blot& blot)
{
    constexpr int LEAST = 14, GREATEST = 40;
    const cv::Rect& box = blot.box;
    // As many pixels of ink as the box has means that there is no gap in it.
    return blot.size == box.area() && std::min(box.width, box.height) >= LEAST &&
           std::max(box.width, box.height) <= GREATEST && relief(picture, box) == Relief::RAISED;
}

// Icons so large and solid that something could be drawn on them. `icons` are those that were found as ink.
void add_solid_icons(std::vector<Finding>& icons, const std::vector<Finding>& known, const cv::Mat& picture,
                     const FlatAreas& flat, const GlyphBook& book, double scale)
{
    constexpr int GREATEST_SOLID = 48, ROOM = 3;
    for (const FlatArea& area : flat.areas) {
        if (!is_ground(area) || std::max(area.box.width, area.box.height) > scale * GREATEST_SOLID)
            continue;
        const auto whole = cut_out_around(picture, area.box);
        // A control that overlaps the icon rules it out, unless it is small enough to be a hole in
        // it.
        if (!whole || std::ranges::any_of(known, [&](const Finding& control) {
                return (control.box & whole->box).area() > 0 && !is_part_of_icon(control.box, whole->box);
            }))
            continue;
        const Finding icon = finding_with_border(picture, whole->box, book.icon(whole->drawn));
        // Ink with a category is preferred if it lies on this area, which is then its button, or
        // if it is the same icon: 20 x 20 and 20 x 18 have 360 pixels in common, more than 4/5 of
        // 400.
        const bool is_found = std::ranges::any_of(icons, [&](const Finding& other) {
            const int common = (other.box & icon.box).area();
            const bool is_on_button = contains(grown(area.box, -ROOM), other.box),
                       is_same = 5 * common > 4 * std::max(other.box.area(), icon.box.area());
            return other.icon != IconCategory::UNKNOWN && (is_on_button || is_same);
        });
        if (icon.icon == IconCategory::UNKNOWN || is_found)
            continue;
        // Pieces of the icon that were found as ink go, or it would be listed along with its own
        // parts.
        std::erase_if(icons, [&](const Finding& other) { return contains(grown(icon.box, 1), other.box); });
        icons.push_back(icon);
    }
}

}

// Gives the indices of blots that are buttons with an icon of a known category. `taken` is only
// read; marking them is left to the caller.
std::vector<int> ink_of_icon_buttons(const cv::Mat& picture, const Ink& ink, const std::vector<bool>& taken,
                                     const GlyphBook& book)
{
    std::vector<int> found;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i)
        if (!taken[i] && is_small_button(picture, ink.blots[i]))
            if (const auto icon = icon_on_button(picture, ink.blots[i].box))
                if (finding(icon->box, book.icon(icon->drawn)).icon != IconCategory::UNKNOWN)
                    found.push_back(i);
    return found;
}

std::vector<Finding> find_icon_buttons(const cv::Mat& picture, const Ink& ink,
                                       const std::vector<Finding>& icons)
{
    std::vector<Finding> buttons;
    for (const Blot& blot : ink.blots)
        if (is_small_button(picture, blot) && std::ranges::any_of(icons, [&](const Finding& icon) {
                // The icon must leave at least a pixel of the button on every side, so a blot that
                // is itself the icon doesn't become a button.
                return contains(grown(blot.box, -1), icon.box);
            }))
            buttons.push_back({.label = TarvikCoreElementLabels::BUTTON_ELEMENT, .box = blot.box});
    return buttons;
}

void take_away_read_icons(std::vector<Finding>& words, const cv::Mat& picture, const Ink& ink,
                          std::vector<bool>& taken, const GlyphBook& book)
{
    // Higher than SURE, because a wrong guess here removes a word.
    constexpr double VERY_SURE = 0.95;
    constexpr std::size_t MOST_LETTERS = 2;
    constexpr int LEAST_ICON = 10;
    // Another word on the same line makes it text if it is nearer than twice the height: for a
    // height of 12, a gap of 23 does and 24 doesn't.
    auto is_alone = [&](const Finding& word) {
        return std::ranges::none_of(words, [&](const Finding& other) {
            return &other != &word && common_height(word.box, other.box) > 0 &&
                   -common_width(word.box, other.box) < 2 * word.box.height;
        });
    };
    auto with_ink = [&](const cv::Rect& word) { // of which only a part may look like letters
        cv::Rect whole = word;
        for (int y = word.y; y < bottom(word); ++y)
            for (int x = word.x; x < right(word); ++x)
                if (const int blot = ink.labels.at<int>(y, x))
                    whole |= ink.blots[blot - 1].box;
        return whole;
    };
    // Words are erased only after all have been judged, as each one is judged by its neighbours in
    // the same list.
    std::vector<cv::Rect> icons;
    for (const Finding& word : words)
        if (word.text.size() <= MOST_LETTERS && is_alone(word))
            if (const auto whole = cut_out_around(picture, with_ink(word.box));
                whole && std::min(whole->box.width, whole->box.height) >= LEAST_ICON &&
                2 * whole->box.area() >= 3 * word.box.area() && // a part of it was read
                std::ranges::none_of(words, [&](const Finding& other) {
                    return &other != &word && (other.box & whole->box).area() > 0;
                }))
                if (const IconGuess guess = book.icon(whole->drawn);
                    guess.odds >= VERY_SURE && guess.category != IconCategory::UNKNOWN)
                    icons.push_back(whole->box);
    auto is_icon = [&](const cv::Rect& box) {
        return std::ranges::any_of(icons,
                                   [&](const cv::Rect& icon) { return contains(grown(icon, 1), box); });
    };
    std::erase_if(words, [&](const Finding& word) { return is_icon(word.box); });
    // The ink of these icons is free again, so that find_icons() can make icons of it.
    for (std::size_t i = 0; i < taken.size(); ++i)
        if (taken[i] && is_icon(ink.blots[i].box))
            taken[i] = false;
}

std::vector<Finding> find_icons(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                const std::vector<bool>& taken, const std::vector<Finding>& known,
                                const GlyphBook& book, double scale)
{
    // Known if more than half of the smaller box is covered, so a small blot inside a large
    // control counts, and so does a large one around a small control. Only what could be a hole in
    // the icon is let through.
    auto is_known = [&](const cv::Rect& box) {
        return std::any_of(known.begin(), known.end(), [&](const Finding& finding) {
            return 2 * (finding.box & box).area() > std::min(finding.box.area(), box.area()) &&
                   !is_part_of_icon(finding.box, box);
        });
    };
    auto holds_known = [&](const cv::Rect& box) {
        return std::ranges::any_of(known,
                                   [&](const Finding& finding) { return is_part_of_icon(finding.box, box); });
    };
    std::vector<Part> parts;
    std::vector<Finding> icons;
    for (std::size_t i = 0; i < ink.blots.size(); ++i)
        if (!taken[i] && std::max(ink.blots[i].box.width, ink.blots[i].box.height) <= scale * GREATEST_SIDE &&
            !continues_rule(flat, ink.blots[i].box)) {
            const cv::Rect& box = ink.blots[i].box;
            // Icons on raised buttons skip the joining, which would otherwise merge the button
            // with pieces around it. If there is none, or it is known already, the blot is treated
            // like any other.
            const auto on_button =
                relief(picture, box) == Relief::RAISED ? icon_on_button(picture, box) : std::nullopt;
            if (on_button && !is_known(on_button->box))
                icons.push_back(finding(on_button->box, book.icon(on_button->drawn)));
            else
                parts.push_back({ink.blots[i].box, ink.blots[i].ground});
        }
    // Must come before the sizes are checked, since a single dot of an ellipsis would be too
    // small.
    join(parts, scale);

    for (const Part& part : parts) {
        const cv::Rect& box = part.box;
        // What remains too small after joining is dropped, as is what lies on an edge between
        // areas, where no single ground makes up 70% of the surroundings.
        if (std::max(box.width, box.height) < LEAST_SIDE || std::min(box.width, box.height) < 2 ||
            is_known(box) || ground_of(flat, grown(box, 1)).share < PLAIN_SURROUNDINGS)
            continue;
        Finding icon = named(picture, flat, part, book);
        // Thin and tiny pieces are leftovers of lines, unless they look like dots or a dash.
        bool is_leftover = 4 * std::min(box.width, box.height) < std::max(box.width, box.height) ||
                           std::max(box.width, box.height) < scale * LEAST_UNKNOWN_SIDE;
        // A category is enough to be kept. Without one, thin pieces go (20 x 4 is a leftover, 16 x
        // 4 isn't), and so does a drawing around a known control, which is more likely its frame.
        if (icon.icon != IconCategory::UNKNOWN || (!is_leftover && !holds_known(box)))
            icons.push_back(std::move(icon));
    }
    // Comes last, because it compares with the icons found as ink and may replace some of them.
    add_solid_icons(icons, known, picture, flat, book, scale);
    return icons;
}

}
