/*
 * Sorts the blots of a picture into lines of text and measures those lines. Blots tall enough for
 * letters are joined pairwise from left to right, and linked pairs grow into groups. Groups that
 * prove to be accents or dots of a larger group are broken up and, with the blots too low for
 * letters, given to the nearest line. Last, icons and bullets are cut off the ends and become
 * lines of their own. Blots are passed around as indices into ink.blots, while ink.labels holds
 * that index plus one.
 */
#include "local_cloud/text_lines.h"

#include "local_cloud/boxes.h"
#include "local_cloud/groups.h"

#include <algorithm>
#include <map>

namespace tarvik::local_cloud {
namespace {

// Lower blots are handled as dots and dashes, higher ones are left out of all lines.
constexpr int LEAST_LETTER_HEIGHT = 5;
constexpr int GREATEST_LETTER_HEIGHT = 120;

// Whether b can follow a in a text.
bool neighbours(const Blot& a, const Blot& b)
{
    // Heights may differ by a factor of 2.5 at most, and half of the lower blot must overlap the
    // other in height. The gap may be as wide as the higher blot is tall: 20 for heights 10 and
    // 20, but 12 for two of height 10, where a dot adds 2.
    int lower = std::min(a.box.height, b.box.height), higher = std::max(a.box.height, b.box.height);
    constexpr int LEAST_ICON = 15;
    int dot = higher < LEAST_ICON ? higher / 5 : 0; // may stand between them
    return a.ground == b.ground && b.box.x - right(a.box) <= higher + dot && 5 * lower >= 2 * higher &&
           2 * common_height(a.box, b.box) >= lower;
}

// The accents of large letters are as tall as small letters, but stand close above the small ones, and few
// together.
bool is_accent(const TextLine& few, const TextLine& line)
{
    const cv::Rect& box = few.box;
    return few.blots.size() <= 3 && common_width(box, line.box) == box.width &&
           bottom(box) <= centre(line.box).y && -common_height(box, line.box) <= line.box.height / 6;
}

// Large dots stand between the letters or behind them, at their foot.
bool is_dot(const TextLine& one, const TextLine& line)
{
    const cv::Rect& box = one.box;
    int above = bottom(line.box) - bottom(box);
    return box.width <= box.height + 1 && box.x >= line.box.x && box.x - right(line.box) <= line.box.height &&
           above >= 0 && above <= line.box.height / 4;
}

bool belongs_to_letters(const TextLine& small, const std::map<int, TextLine>& lines)
{
    return std::any_of(lines.begin(), lines.end(), [&](const auto& entry) {
        const TextLine& line = entry.second;
        return small.ground == line.ground && 5 * small.box.height < 2 * line.box.height &&
               (is_accent(small, line) || is_dot(small, line));
    });
}

// Dots, accents and dashes belong to the line that they stand closest to. Each dot of an ellipsis follows the
// one before it.
void add_small_blots(std::vector<TextLine>& lines, const Ink& ink, std::vector<int> small)
{
    // The order from left to right lets the first dot of an ellipsis extend the line before the
    // second one is measured.
    std::sort(small.begin(), small.end(),
              [&](int a, int b) { return ink.blots[a].box.x < ink.blots[b].box.x; });
    // Only the right edge is taken from the grown copy. Heights and upper and lower edges come
    // from the untouched lines, so an accent that was added does not widen the reach for the next
    // blot.
    std::vector<TextLine> grown = lines;
    for (int i : small) {
        const Blot& blot = ink.blots[i];
        const cv::Rect& box = blot.box;
        int best = -1, best_distance = 1000;
        for (int k = 0; k < static_cast<int>(lines.size()); ++k) {
            const cv::Rect& line = lines[k].box;
            int reach = std::max(2, line.height / 3);
            if (blot.ground != lines[k].ground || box.height > line.height || right(box) < line.x - reach ||
                box.x > right(grown[k].box) + reach)
                continue;
            int distance = std::max({0, line.y - bottom(box), box.y - bottom(line)});
            if (distance > 0 && box.width > line.height)
                continue; // the edge of an icon
            if (distance <= reach && distance < best_distance) {
                best = k;
                best_distance = distance;
            }
        }
        // A blot without a line in reach is dropped.
        if (best >= 0) {
            grown[best].box |= box;
            grown[best].blots.push_back(i);
        }
    }
    lines = std::move(grown);
}

// Read as a letter, a frame would bring what stands in it along once more.
bool is_frame(int blot, const std::vector<int>& letters, const Ink& ink)
{
    constexpr int LEAST_WIDTH = 20;
    const cv::Rect& frame = ink.blots[blot].box;
    auto is_inside = [&](int letter) {
        return letter != blot && contains(grown(frame, -2), ink.blots[letter].box);
    };
    // A frame of 60 by 20, one pixel thick, has 156 pixels of 1200, well below a third. Two other
    // letters inside are needed, so that a wide letter around a single blot stays.
    return frame.width >= LEAST_WIDTH && 3 * ink.blots[blot].size < frame.area() &&
           std::ranges::count_if(letters, is_inside) >= 2;
}

TextLine line_of(std::vector<int> blots, const Ink& ink)
{
    // Needs at least one blot; the first one gives the ground for all.
    TextLine line{.box = ink.blots[blots.front()].box, .ground = ink.blots[blots.front()].ground};
    for (int blot : blots)
        line.box |= ink.blots[blot].box;
    line.blots = std::move(blots);
    return line;
}

// An icon before or behind a text stands apart from it, is larger than its capitals and reaches below its
// base line. The bullet of a list stands further apart and above the base line.
bool is_icon_beside(const TextLine& icon, const TextLine& text, const Ink& ink)
{
    if (icon.box.width > 2 * icon.box.height || icon.box.width > text.box.width)
        return false;
    std::vector<int> bottoms;
    for (int blot : text.blots)
        if (ink.blots[blot].box.height >= LEAST_LETTER_HEIGHT)
            bottoms.push_back(bottom(ink.blots[blot].box));
    if (bottoms.empty())
        return false;
    // The median of the lower edges is the base line, so a few letters that reach below it do not
    // move it: 20, 20 and 24 give 20.
    auto middle = bottoms.begin() + (bottoms.size() - 1) / 2;
    std::nth_element(bottoms.begin(), middle, bottoms.end());
    int base = *middle, capital = base - text.box.y;
    int gap = -common_width(icon.box, text.box), below = bottom(icon.box) - base;
    bool is_tall = 5 * icon.box.height >= 9 * capital; // as no letter is
    // With capitals 10 high, an icon must be at least 12 high and 3 columns away; from a height of
    // 18 on, 2 columns are enough.
    bool is_icon = gap >= (is_tall ? 2 : std::max(3, icon.box.height / 5)) &&
                   5 * icon.box.height >= 6 * capital && below > 0 && icon.box.y < text.box.y &&
                   2 * icon.box.width >= icon.box.height;
    // With capitals 10 high, a bullet is at most 6 high, at least 8 columns away and ends 2 or
    // more rows above the base line. It counts before the text only.
    bool is_bullet = 4 * gap >= 3 * capital && below <= -2 && 3 * icon.box.height <= 2 * capital &&
                     2 * icon.box.height >= icon.box.width && icon.box.x < text.box.x;
    return is_icon || is_bullet;
}

// Takes the icons at both ends off the line.
std::vector<TextLine> without_icons(TextLine line, const Ink& ink)
{
    std::vector<TextLine> parts;
    auto by_side = [&](int a, int b) { return ink.blots[a].box.x < ink.blots[b].box.x; };
    std::sort(line.blots.begin(), line.blots.end(), by_side);
    // The left end goes first; the right end is then sought in what is left of the line.
    for (bool at_end : {false, true}) {
        // The outermost blots up to the first gap.
        std::vector<int> outer, inner = line.blots;
        auto take = [&] {
            auto blot = at_end ? inner.end() - 1 : inner.begin();
            outer.push_back(*blot);
            inner.erase(blot);
        };
        take();
        // Blots less than two columns apart stay together, so an icon of several pieces moves as a
        // whole.
        while (!inner.empty() && -common_width(line_of(outer, ink).box, line_of(inner, ink).box) < 2)
            take();
        // Without a gap there is nothing to part, and the line stays as it is.
        if (inner.empty())
            continue;
        TextLine icon = line_of(outer, ink), text = line_of(inner, ink);
        if (is_icon_beside(icon, text, ink)) {
            parts.push_back(std::move(icon));
            line = std::move(text);
        }
    }
    parts.push_back(std::move(line));
    return parts;
}

}

std::vector<TextLine> find_text_lines(const Ink& ink, const std::vector<bool>& taken)
{
    std::vector<int> letters, small;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        if (taken[i] || ink.blots[i].box.height > GREATEST_LETTER_HEIGHT)
            continue;
        (ink.blots[i].box.height >= LEAST_LETTER_HEIGHT ? letters : small).push_back(i);
    }
    // The test looks at a copy, because erase_if moves the elements of letters while it runs.
    std::erase_if(letters, [&, all = letters](int blot) { return is_frame(blot, all, ink); });
    std::sort(letters.begin(), letters.end(),
              [&](int a, int b) { return ink.blots[a].box.x < ink.blots[b].box.x; });

    Groups groups(ink.blots.size());
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const Blot& a = ink.blots[letters[i]];
        for (std::size_t j = i + 1; j < letters.size(); ++j) {
            const Blot& b = ink.blots[letters[j]];
            // Letters are sorted by their left edge, so all later ones are too far away as well.
            // No pair that neighbours() accepts has a wider gap.
            if (b.box.x > right(a.box) + GREATEST_LETTER_HEIGHT)
                break;
            if (neighbours(a, b))
                groups.join(letters[i], letters[j]);
        }
    }

    std::map<int, TextLine> by_group;
    for (int i : letters) {
        TextLine& line = by_group[groups.of(i)];
        line.box = line.blots.empty() ? ink.blots[i].box : line.box | ink.blots[i].box;
        line.ground = ink.blots[i].ground;
        line.blots.push_back(i);
    }
    std::vector<TextLine> lines;
    // The small groups must be sorted out before the small blots are added, as both are then
    // attached in one run from left to right.
    for (const auto& [group, line] : by_group)
        if (belongs_to_letters(line, by_group))
            small.insert(small.end(), line.blots.begin(), line.blots.end());
        else
            lines.push_back(line);
    add_small_blots(lines, ink, small);

    std::vector<TextLine> texts;
    for (TextLine& line : lines)
        for (TextLine& part : without_icons(std::move(line), ink))
            texts.push_back(std::move(part));
    return texts;
}

cv::Mat mask_of(const TextLine& line, const Ink& ink)
{
    cv::Mat mask(line.box.size(), CV_8U, cv::Scalar(0));
    for (int blot : line.blots) {
        const cv::Rect& box = ink.blots[blot].box;
        // The label test keeps out other blots that lie in the same box. Subtracting the corner
        // turns picture coordinates into those of the mask.
        mask(box - line.box.tl()).setTo(255, ink.labels(box) == blot + 1);
    }
    return mask;
}

double display_scale(const std::vector<TextLine>& lines)
{
    constexpr int COMMON_HEIGHT = 12; // of lines, without the space between them
    std::vector<int> heights;
    for (const TextLine& line : lines)
        if (line.box.width > 2 * line.box.height)
            heights.push_back(line.box.height);
    // Too few lines say nothing about the screen, so no enlargement is assumed.
    if (heights.size() < 3)
        return 1;
    std::nth_element(heights.begin(), heights.begin() + heights.size() / 2, heights.end());
    // The median keeps single headings from counting: heights 11, 18 and 40 give 18 / 12 = 1.5.
    return std::clamp(double(heights[heights.size() / 2]) / COMMON_HEIGHT, 1.0, 3.0);
}

}
