#include "local_cloud/pixels/frames.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/sides.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <opencv2/core/utility.hpp>
#include <optional>
#include <unordered_map>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_HEIGHT = 10;
constexpr int GREATEST_HEIGHT = 1600; // also of the width, of buttons in a row
constexpr int GREATEST_BORDER = 5;
constexpr int BORDER = 3, THICK_BORDER = 7;
constexpr int FAINT = 6;               // the least difference between two colours that tells something
constexpr int GREATEST_DIFFERENCE = 8; // between the ends of top and bottom, where only one has round corners
constexpr int TOLERANCE = 3;           // between the corners at the left and the right

using FourColours = std::array<cv::Vec3b, 4>; // top, bottom, left, right
constexpr std::size_t BOTTOM = 1, LEFT = 2, RIGHT = 3;

// The colour that most others are like, and how many these are.
template <std::size_t COUNT>
std::pair<cv::Vec3b, int> common_colour(const std::array<cv::Vec3b, COUNT>& colours, int tolerance)
{
    auto alike = [&](const cv::Vec3b& colour) {
        return std::ranges::count_if(
            colours, [&](const cv::Vec3b& other) { return apart(colour, other) <= tolerance; });
    };
    cv::Vec3b most = *std::ranges::max_element(colours, {}, alike);
    return {most, static_cast<int>(alike(most))};
}

std::pair<cv::Vec3b, int> common_colour(const FourColours& sides)
{
    return common_colour(sides, 16);
}

cv::Vec3b colour_between(const cv::Mat& picture, cv::Point from, cv::Point to)
{
    std::array<cv::Vec3b, 9> colours;
    for (int i = 0; i < static_cast<int>(colours.size()); ++i) {
        cv::Point point = from + (to - from) * (i + 1) / static_cast<int>(colours.size() + 1);
        colours[i] = picture.at<cv::Vec3b>(std::clamp(point.y, 0, picture.rows - 1),
                                           std::clamp(point.x, 0, picture.cols - 1));
    }
    return common_colour(colours, 8).first;
}

// Along the sides, so many pixels outside of the box.
FourColours side_colours(const cv::Mat& picture, const Frame& frame, int out)
{
    const cv::Rect around = grown(frame.box, out), straight = grown(frame.box, -frame.corner);
    int last_x = right(around) - 1, last_y = bottom(around) - 1;
    return {colour_between(picture, {straight.x, around.y}, {right(straight), around.y}),
            colour_between(picture, {straight.x, last_y}, {right(straight), last_y}),
            colour_between(picture, {around.x, straight.y}, {around.x, bottom(straight)}),
            colour_between(picture, {last_x, straight.y}, {last_x, bottom(straight)})};
}

// The four sides of one thing have one border, or the same is around them all. The gap between several things
// has neither.
bool is_one_thing(const cv::Mat& picture, const Frame& frame)
{
    int border = common_colour(side_colours(picture, frame, 0)).second,
        around = common_colour(side_colours(picture, frame, 2)).second;
    return border == 4 || around == 4 || (border == 3 && around == 3);
}

// A field that goes on behind the edge of its window, beside which something else stands.
bool is_cut_off(const cv::Mat& picture, const Sides& sides, const Frame& frame)
{
    constexpr int CLEAR = 24, ALIKE = 16, REACH = 12;
    const cv::Rect& box = frame.box;
    const FourColours border = side_colours(picture, frame, 0), around = side_colours(picture, frame, 2);
    const auto [colour, inside] = common_colour(side_colours(picture, frame, -BORDER));
    return inside == 4 && apart(around[0], around[BOTTOM]) <= ALIKE &&
           apart(around[0], around[LEFT]) <= ALIKE && apart(border[0], border[LEFT]) <= ALIKE &&
           apart(colour, around[0]) >= CLEAR && apart(colour, border[0]) >= CLEAR &&
           sides.stands(right(box), box.y - REACH, bottom(box) + REACH);
}

// Frames whose tops and bottoms begin and end with them.
std::vector<Frame> frames_between(const Sides& sides, const cv::Mat& picture)
{
    constexpr int CELL = 4;
    std::unordered_map<int, std::vector<Sides::Level>> by_middle;
    for (const Sides::Level& side : sides.level())
        by_middle[(side.begin + side.end) / CELL].push_back(side);

    std::vector<Frame> frames;
    auto close_below = [&](const Sides::Level& top, const std::vector<Sides::Level>& bottoms) {
        auto below = std::ranges::lower_bound(bottoms, top.y + LEAST_HEIGHT, {}, &Sides::Level::y);
        int nearest = GREATEST_HEIGHT; // what follows is another frame below this one
        for (; below != bottoms.end() && below->y - top.y <= nearest + GREATEST_BORDER; ++below) {
            if (std::abs(below->begin - top.begin) > GREATEST_DIFFERENCE)
                continue;
            auto left = sides.between({top.begin, top.y}, {below->begin, below->y}, -1),
                 right = sides.between({top.end, top.y}, {below->end, below->y}, 1);
            if (!left || !right || std::abs(left->corner - right->corner) > TOLERANCE)
                continue;
            Frame frame{.box = {cv::Point(left->x, top.y), cv::Point(right->x, below->y)},
                        .corner = std::max(left->corner, right->corner)};
            if (!is_one_thing(picture, frame) && !is_cut_off(picture, sides, frame))
                continue;
            frames.push_back(frame);
            nearest = std::min(nearest, frame.box.height);
        }
    };
    for (const auto& [middle, tops] : by_middle)
        for (int next : {middle - 1, middle, middle + 1})
            if (auto bottoms = by_middle.find(next); bottoms != by_middle.end())
                for (const Sides::Level& top : tops)
                    close_below(top, bottoms->second);
    return frames;
}

// Fields whose name stands in their top, which therefore begins behind it.
std::vector<Frame> notched_frames(const Sides& sides, const cv::Mat& picture)
{
    constexpr int CELL = 4, LEAST_NOTCH = 20, REACH = 6, LEAST_HEIGHT = 24, GREATEST_HEIGHT = 240;
    std::unordered_map<int, std::vector<Sides::Level>> by_end;
    for (const Sides::Level& side : sides.level())
        by_end[side.end / CELL].push_back(side);

    std::vector<Frame> frames;
    auto close_above = [&](const Sides::Level& bottom, const std::vector<Sides::Level>& tops) {
        auto top = std::ranges::lower_bound(tops, bottom.y - GREATEST_HEIGHT, {}, &Sides::Level::y);
        for (; top != tops.end() && top->y <= bottom.y - LEAST_HEIGHT; ++top) {
            if (std::abs(top->end - bottom.end) > 1 || top->begin - bottom.begin < LEAST_NOTCH ||
                sides.stands(top->begin, top->y - REACH, top->y)) // the tab of a panel
                continue;
            auto left = sides.between({bottom.begin, top->y}, {bottom.begin, bottom.y}, -1),
                 right = sides.between({top->end, top->y}, {bottom.end, bottom.y}, 1);
            if (!left || !right || std::abs(left->corner - right->corner) > TOLERANCE)
                continue;
            Frame frame{.box = {cv::Point(left->x, top->y), cv::Point(right->x, bottom.y)},
                        .corner = std::max(left->corner, right->corner),
                        .notched = true};
            if (is_one_thing(picture, frame))
                frames.push_back(frame);
        }
    };
    for (const Sides::Level& bottom : sides.level())
        for (int next : {bottom.end / CELL - 1, bottom.end / CELL, bottom.end / CELL + 1})
            if (auto tops = by_end.find(next); tops != by_end.end())
                close_above(bottom, tops->second);
    return frames;
}

// Finds those of many boxes that are nearly the same as another one.
class Places
{
public:
    void add(const cv::Rect& box) { by_corner_[cell(box.x / CELL, box.y / CELL)].push_back(box); }

    // One that reaches out of the box by no more than a border, and the box out of it by no more than `room`.
    std::optional<cv::Rect> twin(const cv::Rect& box, int room) const
    {
        for (int y = box.y / CELL - 1; y <= box.y / CELL + 1; ++y)
            for (int x = box.x / CELL - 1; x <= box.x / CELL + 1; ++x)
                if (auto near = by_corner_.find(cell(x, y)); near != by_corner_.end())
                    for (const cv::Rect& other : near->second)
                        if (contains(grown(other, room), box) && contains(grown(box, GREATEST_BORDER), other))
                            return other;
        return {};
    }

private:
    static constexpr int CELL = 8, ROW = 1 << 16;
    static int cell(int x, int y) { return y * ROW + x; }
    std::unordered_map<int, std::vector<cv::Rect>> by_corner_;
};

// Several lines lie close together where a border has a thickness: the outermost is the frame's.
std::vector<Frame> without_twins(std::vector<Frame> frames)
{
    std::ranges::sort(frames, std::greater(), [](const Frame& frame) {
        return std::tuple(!frame.is_gap, !frame.is_filled, frame.box.area(), frame.box.y, frame.box.x);
    });
    Places outer;
    std::erase_if(frames, [&](const Frame& frame) {
        if (outer.twin(frame.box, 1))
            return true;
        outer.add(frame.box);
        return false;
    });
    return frames;
}

cv::Rect turned(const cv::Rect& box)
{
    return {box.y, box.x, box.height, box.width};
}

// Whether its upright sides run on above or below.
bool goes_on(const Sides& sides, const cv::Rect& box, int corner)
{
    constexpr int REACH = 6, BORDER = 2;
    auto both = [&](int top, int bottom) {
        return sides.stands(box.x, top, bottom) && sides.stands(right(box), top, bottom);
    };
    bool is_round = corner > BORDER; // then what stands close to it is another frame
    return both(box.y - REACH, box.y + BORDER) || both(bottom(box) - BORDER, bottom(box) + REACH) ||
           (!is_round && (both(box.y - BORDER - REACH, box.y - BORDER) ||
                          both(bottom(box) + BORDER, bottom(box) + BORDER + REACH)));
}

// Whether its border bends at the corners and leaves them to the ground, as no cell does. Buttons that touch
// each other have such corners, though their sides seem to go on.
bool has_own_corners(const cv::Mat& picture, const Frame& frame)
{
    constexpr int CLEAR = 12;
    const cv::Rect& box = frame.box;
    const cv::Point last(right(box) - 1, bottom(box) - 1);
    if (!cv::Rect({}, picture.size()).contains(last) || box.x < 0 || box.y < 0)
        return false;
    const cv::Vec3b border = common_colour(side_colours(picture, frame, 0)).first,
                    ground = common_colour(side_colours(picture, frame, 2)).first;
    auto is_bare = [&](cv::Point corner) {
        const auto colour = picture.at<cv::Vec3b>(corner);
        return apart(colour, border) >= std::max(CLEAR, apart(colour, ground));
    };
    const std::array corners{box.tl(), last, cv::Point(box.x, last.y), cv::Point(last.x, box.y)};
    return std::ranges::count_if(corners, is_bare) >= 3; // the glow of another one may reach into the fourth
}

// A field that fills its cell has sides of its own inside of the table's lines, which go on below alone.
bool has_own_sides(const cv::Mat& picture, const Frame& frame)
{
    constexpr int REACH = 4, NONE = -REACH - 1, CLEAR = 12, MARGIN = 5;
    const cv::Rect& box = frame.box;
    const cv::Range inside(box.y + MARGIN, bottom(box) - MARGIN),
        below(bottom(box) + 2, bottom(box) + MARGIN);
    if (box.x < 2 * REACH || right(box) + 2 * REACH > picture.cols || below.end > picture.rows ||
        inside.size() <= 0)
        return false;
    auto is_line = [&](int x, const cv::Range& rows) {
        for (int y = rows.start; y < rows.end; ++y)
            if (apart(picture.at<cv::Vec3b>(y, x), frame.colour) < CLEAR)
                return false;
        return true;
    };
    auto innermost_line = [&](int x, int inwards, const cv::Range& rows) {
        int line = REACH;
        while (line > NONE && !is_line(x + line * inwards, rows))
            --line;
        return line;
    };
    auto has_own = [&](int x, int inwards) {
        const int line = innermost_line(x, inwards, inside), of_table = innermost_line(x, inwards, below);
        return line > of_table && (of_table > NONE || is_line(x + (line - 1) * inwards, inside));
    };
    return has_own(box.x, 1) && has_own(right(box) - 1, -1);
}

bool is_divided(const std::vector<Sides::Level>& sides, const Frame& frame)
{
    constexpr int BORDER = 6, MARGIN = 2;
    const cv::Rect& box = frame.box;
    auto side = std::ranges::lower_bound(sides, box.y + BORDER, {}, &Sides::Level::y);
    for (; side != sides.end() && side->y < bottom(box) - BORDER; ++side)
        if (side->begin <= box.x + MARGIN && side->end >= right(box) - MARGIN)
            return true;
    return false;
}

// What has the focus may have a thick border, or a glow around it.
bool has_thick_border(const Frame& frame, const cv::Mat& picture)
{
    constexpr int CLEAR = 16;
    if (frame.box.height < 3 * THICK_BORDER || frame.box.width < 2 * frame.box.height) // which may be an O
        return false;
    auto [colour, count] = common_colour(side_colours(picture, frame, -THICK_BORDER));
    return count >= 3 && apart(colour, common_colour(side_colours(picture, frame, -BORDER)).first) >= CLEAR;
}

void describe(Frame& frame, const cv::Mat& picture)
{
    constexpr int STRONG = 100, CLEAR = 16, DARK = 96;
    frame.border = has_thick_border(frame, picture) ? THICK_BORDER : BORDER;
    const FourColours inside = side_colours(picture, frame, -frame.border);
    auto [colour, count] = common_colour(inside);
    frame.colour = colour;
    frame.even = count == 4;
    FourColours around = side_colours(picture, frame, 2);
    const cv::Vec3b ground = common_colour(around).first;
    frame.contrast = apart(colour, ground);
    const bool is_darker = cv::norm(colour, cv::NORM_L1) < cv::norm(ground, cv::NORM_L1);
    frame.is_dark_on_light = frame.contrast >= STRONG && is_darker;
    frame.is_sunken = frame.contrast >= FAINT && is_darker && ground[1] < DARK;
    frame.stands_out = std::min(apart(colour, around[2]), apart(colour, around[3])) >= FAINT;
    FourColours outer = side_colours(picture, frame, 0), inner = side_colours(picture, frame, -1);
    int borders = 0, clear = 0;
    for (std::size_t i = 0; i < outer.size(); ++i) {
        int contrast = std::max(apart(outer[i], colour), apart(inner[i], colour));
        borders += contrast >= FAINT;
        clear += contrast >= CLEAR;
        if (i == BOTTOM)
            frame.underlined = contrast >= CLEAR;
    }
    auto is_stripe = [&](const cv::Vec3b& at_left) { return apart(at_left, outer[LEFT]) < CLEAR; };
    frame.striped =
        is_stripe(inner[LEFT]) && is_stripe(inside[LEFT]) && !is_stripe(outer[RIGHT]) && !is_stripe(colour);
    frame.bordered = borders >= 3;
    frame.outlined = clear >= 3;
    frame.is_gap = !frame.bordered && frame.contrast < FAINT;
}

// Where frames stand close together, the sides of one may be taken for those of another. What fills them
// tells which are its own.
void correct(Frame& frame, const Places& filled, const cv::Mat& picture)
{
    auto own = filled.twin(frame.box, GREATEST_BORDER);
    if (!own)
        return;
    Frame corrected = frame;
    corrected.box = *own;
    describe(corrected, picture);
    if (!corrected.is_gap || frame.is_gap)
        frame = corrected;
}

}

int Frame::radius() const
{
    // A circle leaves its tangent by one pixel after the root of twice its radius.
    double root = (std::sqrt(2.0) + std::sqrt(2.0 + 4 * corner)) / 2;
    return corner > 0 ? cvRound(root * root) : 0;
}

namespace {

// Digits that stand below each other in two columns leave more room at the corners than a circle does.
bool can_be_round(const Frame& frame)
{
    constexpr int INACCURACY = 2;
    return frame.radius() <= std::min(frame.box.width, frame.box.height) / 2 + INACCURACY;
}

}

std::vector<Frame> find_frames(const cv::Mat& picture, const std::vector<Shape>& shapes)
{
    // The top of buttons that stand in a row runs through them all. Their upright sides are their own, so
    // they are found on the picture that is turned over.
    struct View
    {
        cv::Mat picture;
        std::optional<Sides> sides;
        std::vector<Frame> frames;
    };
    std::array<View, 2> views{View{picture}, View{picture.t()}};
    cv::parallel_for_(cv::Range(0, 2), [&](const cv::Range& range) {
        for (int i = range.start; i < range.end; ++i) {
            views[i].sides.emplace(views[i].picture);
            views[i].frames = frames_between(*views[i].sides, views[i].picture);
        }
    });
    std::vector<Frame> frames = std::move(views[0].frames);
    std::ranges::move(notched_frames(*views[0].sides, picture), std::back_inserter(frames));
    for (const Frame& frame : views[1].frames)
        frames.push_back({.box = turned(frame.box), .corner = frame.corner});
    std::erase_if(frames, [](const Frame& frame) { return !can_be_round(frame); });
    // The sides of a button may be too soft to be found, as at 125 %, and those of a field too close to the
    // lines of the cell that it fills.
    constexpr int LEAST_RADIUS = 3, LEAST_THICKNESS = 3;
    Places filled;
    for (const Shape& shape : shapes) {
        if (shape.ground < 0)
            continue;
        filled.add(shape.box);
        const bool is_round = shape.radius >= LEAST_RADIUS,
                   is_thick = right(shape.box) - right(shape.inside) >= LEAST_THICKNESS;
        if ((is_round || is_thick) && 10 * shape.box.width >= 11 * shape.box.height)
            frames.push_back(
                {.box = shape.box, .corner = is_round ? shape.radius / 2 : 0, .is_filled = true});
    }
    for (Frame& frame : frames) {
        frame.goes_on = goes_on(*views[0].sides, frame.box, frame.corner);
        frame.in_row = goes_on(*views[1].sides, turned(frame.box), frame.corner);
        describe(frame, picture);
        if (frame.goes_on || frame.in_row)
            correct(frame, filled, picture);
        if (frame.bordered && (has_own_corners(picture, frame) ||
                               (frame.goes_on && frame.in_row && has_own_sides(picture, frame))))
            frame.goes_on = frame.in_row = false;
        frame.divided = is_divided(views[0].sides->level(), frame);
    }
    std::erase_if(frames, [](const Frame& frame) { // a mere cell
        return frame.is_filled && frame.corner == 0 && frame.goes_on;
    });
    return without_twins(std::move(frames));
}

namespace {

// In a low cell the accent of a capital stands as close to the border as to its letter.
bool is_accent(const cv::Rect& mark, const Ink& ink)
{
    constexpr int GREATEST_HEIGHT = 4, GREATEST_WIDTH = 9, GREATEST_GAP = 2;
    return mark.height <= GREATEST_HEIGHT && mark.width <= GREATEST_WIDTH &&
           std::ranges::any_of(ink.blots, [&](const Blot& letter) {
               int gap = letter.box.y - bottom(mark);
               return gap >= 0 && gap <= GREATEST_GAP && letter.box.height >= 2 * mark.height &&
                      common_width(letter.box, mark) == mark.width;
           });
}

// The arc of a large round corner, which begins and ends at two sides of the frame.
bool is_corner(const cv::Rect& blot, const std::vector<Frame>& frames)
{
    constexpr int LEAST_SIDE = 8, BORDER = 2;
    if (std::min(blot.width, blot.height) < LEAST_SIDE)
        return false;
    return std::ranges::any_of(frames, [&](const Frame& frame) {
        const cv::Rect& box = frame.box;
        bool is_at_end = std::abs(blot.x - box.x) <= BORDER || std::abs(right(blot) - right(box)) <= BORDER,
             is_at_edge =
                 std::abs(blot.y - box.y) <= BORDER || std::abs(bottom(blot) - bottom(box)) <= BORDER;
        return is_at_end && is_at_edge && !frame.is_gap && frame.bordered &&
               std::max(blot.width, blot.height) <= frame.radius() + BORDER &&
               3 * blot.height < 2 * box.height;
    });
}

// One side of the soft glow around a control: higher than that, and bent around its corners.
bool is_side_of_glow(const cv::Rect& blot, const std::vector<Frame>& frames)
{
    constexpr int LEAST_HEIGHT = 24, GREATEST_WIDTH = 24, REACH = 12;
    if (blot.height < LEAST_HEIGHT || blot.width > GREATEST_WIDTH)
        return false;
    return std::ranges::any_of(frames, [&](const Frame& frame) {
        const cv::Rect& box = frame.box;
        bool is_left = blot.x < box.x && right(blot) >= box.x && right(blot) <= box.x + REACH,
             is_right = right(blot) > right(box) && blot.x <= right(box) && blot.x >= right(box) - REACH;
        return (is_left || is_right) && !frame.is_gap && box.width >= 2 * blot.width && blot.y < box.y &&
               bottom(blot) > bottom(box) && 2 * box.height > blot.height;
    });
}

}

std::vector<bool> ink_of_borders(const std::vector<Frame>& frames, const std::vector<Shape>& shapes,
                                 const Ink& ink)
{
    constexpr int LEAST_WIDTH = 30, LEAST_HEIGHT = 14; // icons and letters may be frames too
    const cv::Rect picture({0, 0}, ink.labels.size());
    std::vector<bool> marked(ink.blots.size());
    std::unordered_map<int, int> pixels; // of each blot that are on the border
    auto count = [&](const cv::Rect& strip) {
        const cv::Rect seen = strip & picture;
        for (int y = seen.y; y < bottom(seen); ++y)
            for (int x = seen.x; x < right(seen); ++x)
                if (int blot = ink.labels.at<int>(y, x))
                    ++pixels[blot - 1];
    };
    auto mark = [&](const cv::Rect& box, int corner, int border = BORDER) {
        pixels.clear();
        const cv::Rect outer = grown(box, 1);
        const int depth = border + 1, height = outer.height - 2 * depth;
        count({outer.x, outer.y, outer.width, depth});
        count({outer.x, bottom(outer) - depth, outer.width, depth});
        count({outer.x, outer.y + depth, depth, height});
        count({right(outer) - depth, outer.y + depth, depth, height});
        if (const int side = 2 * corner / 3 - depth; side > 0) // where the border is round
            for (int x : {outer.x + depth, right(outer) - depth - side})
                for (int y : {outer.y + depth, bottom(outer) - depth - side})
                    count({x, y, side, side});
        for (auto [blot, on_border] : pixels)
            if (5 * on_border >= 4 * ink.blots[blot].size && !is_accent(ink.blots[blot].box, ink))
                marked[blot] = true;
    };
    for (const Frame& frame : frames)
        if (!frame.is_gap && frame.box.width >= LEAST_WIDTH && frame.box.height >= LEAST_HEIGHT)
            mark(frame.box, 0, frame.border);
    for (const Shape& shape : shapes)
        if (shape.ground >= 0)
            mark(shape.box, shape.radius);
    for (std::size_t i = 0; i < marked.size() && !ink.is_paper; ++i)
        if (!marked[i] && (is_side_of_glow(ink.blots[i].box, frames) || is_corner(ink.blots[i].box, frames)))
            marked[i] = true;
    return marked;
}

}
