/*
 * Separates what is drawn from the ground it is drawn on. One flag for each flat area tells
 * whether it is drawn: find_ink sets it where an area is neither ground nor rule, then clears it
 * for dotted lines, strips behind cursors, sure cursors and underlines, in this order. What keeps
 * its flag is joined into connected blots. Their grounds are voted for last, because blots that
 * are labelled anew have none. Cursors that may be strokes of letters stay in the ink, and their
 * boxes are listed beside it.
 */
#include "local_cloud/pixels/ink.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/dotted_lines.h"
#include "local_cloud/pixels/underlines.h"

#include <algorithm>
#include <array>
#include <map>
#include <opencv2/imgproc.hpp>
#include <set>

namespace tarvik::local_cloud {

Ink blots_of(const cv::Mat& mask)
{
    Ink ink;
    cv::Mat stats, centroids;
    int count = cv::connectedComponentsWithStats(mask, ink.labels, stats, centroids, 8, CV_32S);
    // Label 0 is the background, so label i belongs to blot i - 1. part_near relies on this shift.
    for (int i = 1; i < count; ++i) {
        const int* row = stats.ptr<int>(i);
        ink.blots.push_back(
            {{row[cv::CC_STAT_LEFT], row[cv::CC_STAT_TOP], row[cv::CC_STAT_WIDTH], row[cv::CC_STAT_HEIGHT]},
             row[cv::CC_STAT_AREA]});
    }
    return ink;
}

Ink blots_of(const FlatAreas& flat, const std::vector<std::uint8_t>& drawn)
{
    // The mask keeps nothing but whether an area is drawn, so a stroke and its soft edges become
    // one blot although their colours differ.
    cv::Mat mask(flat.labels.size(), CV_8U);
    for (int y = 0; y < mask.rows; ++y) {
        const int* areas = flat.labels.ptr<int>(y);
        std::uint8_t* pixels = mask.ptr(y);
        for (int x = 0; x < mask.cols; ++x)
            pixels[x] = drawn[areas[x]];
    }
    return blots_of(mask);
}

namespace {

// How high most of the letters beside the bar are.
int letter_height(const cv::Rect& bar, const std::vector<Blot>& blots)
{
    constexpr int LEAST_HEIGHT = 5, REACH = 4; // the latter in heights of the bar
    std::vector<int> heights;
    for (const Blot& blot : blots)
        if (blot.box.height >= LEAST_HEIGHT && 2 * common_height(bar, blot.box) > blot.box.height &&
            -common_width(bar, blot.box) <= REACH * bar.height)
            heights.push_back(blot.box.height);
    // Without letters the bar is compared with itself, and find_cursors, which asks for more than
    // this height, does not take it for a possible cursor.
    if (heights.empty())
        return bar.height;
    // The upper median: of 8, 9, 14 and 15 it is 14.
    auto middle = heights.begin() + static_cast<std::ptrdiff_t>(heights.size() / 2);
    std::ranges::nth_element(heights, middle);
    return *middle;
}

// Whether something is drawn all along one side, as the soft edge of a letter's stroke is.
bool has_edge(const FlatAreas& flat, const cv::Rect& bar, const std::vector<std::uint8_t>& drawn)
{
    // Nine tenths of a side are enough, 18 pixels beside a bar of 20. Columns outside of the
    // picture count as not drawn.
    return std::ranges::any_of(std::array{bar.x - 1, right(bar)}, [&](int x) {
        int count = 0;
        for (int y = bar.y; y < bottom(bar); ++y)
            count += x >= 0 && x < flat.labels.cols && drawn[flat.at(x, y)];
        return 10 * count >= 9 * bar.height;
    });
}

// As narrow as a cursor, and filled.
std::vector<int> find_bars(const FlatAreas& flat, const std::vector<std::uint8_t>& drawn)
{
    constexpr int GREATEST_WIDTH = 3, LEAST_HEIGHT = 10;
    std::vector<int> bars;
    // An area as large as its box is a full rectangle, which leaves out slanted and curved
    // strokes.
    for (int i = 0; i < static_cast<int>(drawn.size()); ++i)
        if (const FlatArea& area = flat.areas[i]; drawn[i] && area.box.width <= GREATEST_WIDTH &&
                                                  area.box.height >= LEAST_HEIGHT &&
                                                  area.size == area.box.area())
            bars.push_back(i);
    return bars;
}

// At the end of a field, a cursor cuts off a strip of the ground beside the border. It is no ink, nor are the
// soft corners of the border.
void erase_strips_behind_cursors(const FlatAreas& flat, std::vector<std::uint8_t>& drawn)
{
    constexpr int GREATEST_WIDTH = 4, CORNER = 3, ALIKE = 2;
    const cv::Rect picture({0, 0}, flat.labels.size());
    for (int bar : find_bars(flat, drawn)) {
        const cv::Rect& box = flat.areas[bar].box;
        const int ground = ground_of(flat, grown(box, 2)).area, middle = box.y + box.height / 2;
        if (ground < 0)
            continue;
        // A strip has nearly the colour of the ground but is flagged as drawn, as it is no part of
        // the ground's own area.
        auto is_bare = [&](int x) {
            const int area = flat.at(x, middle);
            return drawn[area] && apart(flat.areas[area].colour, flat.areas[ground].colour) <= ALIKE;
        };
        for (int direction : {-1, 1}) {
            const int first = direction < 0 ? box.x - 1 : right(box);
            int x = first;
            // Goes along the middle row over at most five pixels, and must then stand on a rule.
            // With a bar at the columns 100 and 101 and a rule from 104 on, the strip is 102 and
            // 103, `last` is 107, and what lies wholly within the columns 100 to 107 loses its
            // flag, except the bar.
            while (picture.contains({x, middle}) && std::abs(x - first) <= GREATEST_WIDTH && is_bare(x))
                x += direction;
            if (x == first || !picture.contains({x, middle}) || !is_rule(flat.areas[flat.at(x, middle)]))
                continue;
            const int last = x + direction * CORNER; // in the border
            const cv::Rect strip = cv::Rect(cv::Point(std::min(box.x, last), box.y - CORNER),
                                            cv::Point(std::max(right(box), last + 1), bottom(box) + CORNER)) &
                                   picture;
            for (int row = strip.y; row < bottom(strip); ++row)
                for (int column = strip.x; column < right(strip); ++column)
                    if (const int area = flat.at(column, row);
                        area != bar && contains(strip, flat.areas[area].box))
                        drawn[area] = false;
        }
    }
}

// The part of what is drawn that lies close to the bar. A comma and the digits behind it may be one piece.
cv::Rect part_near(const cv::Rect& bar, int blot, const Ink& ink)
{
    // Looks half the bar's height to either side, 8 pixels for a bar of 16. The box found in this
    // cut-out is moved back to its place in the picture; if no pixel of the blot is there, its
    // whole box is given.
    const cv::Rect near = ink.blots[blot].box & cv::Rect(bar.x - bar.height / 2, 0,
                                                         bar.width + 2 * (bar.height / 2), ink.labels.rows);
    const cv::Rect part = near.empty() ? near : cv::boundingRect(ink.labels(near) == blot + 1);
    return part.empty() ? ink.blots[blot].box : part + near.tl();
}

// Asks for two pixels at the foot but one at the top: a bar from 10 to 30 reaches beyond a letter
// from 12 to 28, but not beyond one from 12 to 29.
bool reaches_beyond(const cv::Rect& bar, const cv::Rect& letter)
{
    return bottom(bar) - bottom(letter) >= 2 && bar.y < letter.y;
}

// find_ink erases the sure ones; the possible ones stay ink.
struct Cursors
{
    std::vector<int> sure, possible; // flat areas
};

// The cursor that blinks in a field touches a letter, and reaches above and below it. Strokes of letters end
// where the other parts of the letter and its neighbours do, but those of a p or q may be as high as a cursor
// that only reaches below the digits beside it.
Cursors find_cursors(const FlatAreas& flat, const std::vector<std::uint8_t>& all_drawn)
{
    constexpr int GREATEST_GAP = 3, HOOK = 3;
    // The bars are taken out before the letters are joined, so that a bar neither melts into the
    // letter it touches nor counts as a neighbour of another bar.
    std::vector<std::uint8_t> drawn = all_drawn;
    const std::vector<int> bars = find_bars(flat, drawn);
    for (int bar : bars)
        drawn[bar] = false;
    const Ink rest = blots_of(flat, drawn);
    const std::vector<Blot>& others = rest.blots;
    Cursors cursors;
    for (int bar : bars) {
        const cv::Rect& box = flat.areas[bar].box;
        int inside = 0, below = 0, beyond = 0, before = 0, behind = 0;
        for (int i = 0; i < static_cast<int>(others.size()); ++i) {
            const int gap = -common_width(box, others[i].box);
            if (gap > box.height / 2 || common_height(box, others[i].box) <= 0 ||
                contains(others[i].box, grown(box, 1))) // the frame of its field
                continue;
            const cv::Rect& other = others[i].box;
            // Close neighbours are sorted by how the bar passes them. For a bar from 10 to 30, a
            // digit from 12 to 26 is inside; one from 9 to 27 is below, as the bar's top may be up
            // to three pixels lower; a letter from 8 to 30 is beyond, unless its part near the bar
            // is shorter.
            const int foot = bottom(box) - bottom(other);
            if (gap > GREATEST_GAP)
                ++(other.x > box.x ? behind : before);
            else if (reaches_beyond(box, other))
                ++inside;
            else if ((foot >= 1 && box.y <= other.y + HOOK) || reaches_beyond(box, part_near(box, i, rest)))
                ++below;
            else
                ++beyond;
        }
        // A single neighbour of this kind is enough to make the bar a stroke.
        if (beyond > 0)
            continue;
        // Weaker signs are letters that it passes at the foot, or a text before it and nothing
        // behind. Then it must also be higher than the letters around and have no soft edge, for
        // which the flags from before the bars were taken out are asked.
        if (inside > 0 && below == 0)
            cursors.sure.push_back(bar);
        else if ((below > 0 || (before > 0 && behind == 0)) && box.height > letter_height(box, others) &&
                 !has_edge(flat, box, all_drawn))
            cursors.possible.push_back(bar);
    }
    return cursors;
}

// A glossy button has two halves of nearly one colour, and its letters stand on both. Such blots get the
// upper half for their ground.
void join_halves(const FlatAreas& flat, Ink& ink)
{
    constexpr int LEAST_HEIGHT = 7, GREATEST_HEIGHT = 64, SAME_PLACE = 3, GREATEST_GAP = 1, ALIKE = 40;
    std::set<int> grounds;
    for (const Blot& blot : ink.blots)
        if (blot.ground >= 0 && flat.areas[blot.ground].box.height >= LEAST_HEIGHT &&
            flat.areas[blot.ground].box.height <= GREATEST_HEIGHT)
            grounds.insert(blot.ground);
    auto stands_on_both = [&](const cv::Rect& upper, const cv::Rect& lower) { // unlike the texts of two rows
        // The blot must cross the seam by more than a pixel on both sides: if the lower half
        // begins at 15, one from 8 to 22 does.
        return std::ranges::any_of(ink.blots, [&](const Blot& blot) {
            return contains(upper | lower, blot.box) && blot.box.y + 1 < lower.y &&
                   bottom(blot.box) > lower.y + 1;
        });
    };
    std::map<int, int> upper_half;
    for (int lower : grounds)
        for (int upper : grounds) {
            const FlatArea &a = flat.areas[upper], &b = flat.areas[lower];
            if (upper != lower && std::abs(a.box.x - b.box.x) <= SAME_PLACE &&
                std::abs(right(a.box) - right(b.box)) <= SAME_PLACE && a.box.y < b.box.y &&
                std::abs(b.box.y - bottom(a.box)) <= GREATEST_GAP && apart(a.colour, b.colour) <= ALIKE &&
                stands_on_both(a.box, b.box))
                upper_half[lower] = upper;
        }
    // Blots that stand on the lower half alone move too. The map is followed for one step: in a
    // stack of three, the lowest ground gives way to the middle one.
    for (Blot& blot : ink.blots)
        if (auto half = upper_half.find(blot.ground); half != upper_half.end())
            blot.ground = half->second;
}

}

Ground ground_of(const FlatAreas& flat, const cv::Rect& box)
{
    std::vector<std::pair<int, int>> votes; // area, pixels
    auto vote = [&](int x, int y) {
        // Pixels outside of the picture or on no ground have no vote, but they still count in the
        // share below and so lower it.
        if (x < 0 || y < 0 || x >= flat.labels.cols || y >= flat.labels.rows ||
            !is_ground(flat.areas[flat.at(x, y)]))
            return;
        int area = flat.at(x, y);
        for (auto& [known, count] : votes)
            if (known == area) {
                ++count;
                return;
            }
        votes.emplace_back(area, 1);
    };
    for (int x = box.x; x < right(box); ++x) {
        vote(x, box.y);
        vote(x, bottom(box) - 1);
    }
    // Without the corners, which the rows have already counted.
    for (int y = box.y + 1; y < bottom(box) - 1; ++y) {
        vote(box.x, y);
        vote(right(box) - 1, y);
    }
    // Of equal counts, the area met first wins.
    auto most =
        std::max_element(votes.begin(), votes.end(), [](auto a, auto b) { return a.second < b.second; });
    if (most == votes.end())
        return {};
    // Divided by the number of pixels along the edge, 28 for a box of 10 by 6.
    return {.area = most->first, .share = most->second / (2.0 * (box.width + box.height) - 4)};
}

bool is_within_word(const cv::Rect& piece, const Ink& ink)
{
    constexpr int OVERLAP = 2;
    // For a piece 18 high, neighbours may be up to 3 pixels away and must be at least 12 high. A
    // wider overlap than OVERLAP does not count, which leaves out what stands above or below.
    const int close = std::max(2, piece.height / 6);
    return std::ranges::any_of(ink.blots, [&](const Blot& blot) {
        int gap = -common_width(piece, blot.box);
        return gap >= -OVERLAP && gap <= close && 3 * blot.box.height >= 2 * piece.height &&
               2 * common_height(piece, blot.box) >= std::min(piece.height, blot.box.height);
    });
}

Ink find_ink(const FlatAreas& flat)
{
    std::vector<std::uint8_t> drawn(flat.areas.size());
    for (std::size_t i = 0; i < drawn.size(); ++i)
        drawn[i] = !is_ground(flat.areas[i]) && !is_rule(flat.areas[i]);
    erase_dotted_lines(flat, drawn);
    // Must come before the search for cursors, where such a strip would count as a neighbour of
    // its bar.
    if (!flat.is_paper)
        erase_strips_behind_cursors(flat, drawn);
    const Cursors cursors = flat.is_paper ? Cursors() : find_cursors(flat, drawn);
    for (int cursor : cursors.sure)
        drawn[cursor] = false;
    erase_straight_underlines(flat, drawn);
    erase_waves(flat, drawn);

    Ink ink = blots_of(flat, drawn);
    // Once underlines are erased, the boxes and labels are out of date and must be made anew.
    if (erase_underlines(flat, ink, drawn))
        ink = blots_of(flat, drawn);
    ink.is_paper = flat.is_paper;
    for (int cursor : cursors.possible)
        ink.possible_cursors.push_back(flat.areas[cursor].box);
    // Grown by a pixel, so that the edge asked runs around the blot and not through it.
    for (Blot& blot : ink.blots)
        blot.ground = ground_of(flat, grown(blot.box, 1)).area;
    join_halves(flat, ink);
    return ink;
}

}
