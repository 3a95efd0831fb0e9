#include "local_cloud/pixels/dotted_lines.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <algorithm>
#include <compare>
#include <span>

namespace tarvik::local_cloud {
namespace {

constexpr int GREATEST_DOT = 5; // pixels of one colour
constexpr int GREATEST_GAP = 3;
constexpr int LEAST_HEIGHT = 14;
constexpr int LEAST_WIDTH = 24; // more than the dots of an ellipsis
constexpr int LEAST_DOTS = 6;

struct Dot
{
    int line, begin, end; // row and columns, or column and rows
    int area;

    auto operator<=>(const Dot&) const = default;
};

// The soft edge of a letter changes its colour little by little, soft dots do not.
bool differ(const cv::Vec3b& a, const cv::Vec3b& b)
{
    constexpr int LEAST_DIFFERENCE = 16;
    return apart(a, b) >= LEAST_DIFFERENCE;
}

// One direction of lines.
class DottedLines
{
public:
    DottedLines(const FlatAreas& flat, std::vector<std::uint8_t>& drawn, bool upright)
        : flat_(flat), drawn_(drawn), upright_(upright), dots_(find_dots())
    {
    }

    void erase()
    {
        const std::vector<Dot>& dots = dots_;
        for (std::size_t begin = 0, end = 0; begin < dots.size(); begin = end) {
            for (end = begin + 1; end < dots.size() && follows(dots[end], dots[end - 1]);)
                ++end;
            int length = dots[end - 1].end - dots[begin].begin;
            if (end - begin < LEAST_DOTS)
                continue;
            const bool is_regular = are_regular({dots.begin() + begin, dots.begin() + end});
            const int least = !upright_ ? LEAST_WIDTH : is_regular ? LEAST_DOTS : LEAST_HEIGHT;
            if (length < least || !stands_alone(dots[begin], length, is_regular))
                continue;
            for (std::size_t i = begin; i < end; ++i)
                drawn_[dots[i].area] = false;
            for (std::size_t last : {begin, end - 1})
                erase_corner(flat_.areas[dots[last].area].box);
        }
    }

private:
    std::vector<Dot> find_dots() const
    {
        std::vector<Dot> dots;
        for (int i = 0; i < static_cast<int>(drawn_.size()); ++i) {
            const cv::Rect& box = flat_.areas[i].box;
            if (!drawn_[i] || flat_.areas[i].size > GREATEST_DOT || (upright_ ? box.width : box.height) > 2)
                continue;
            dots.push_back(upright_ ? Dot{box.x, box.y, bottom(box), i} : Dot{box.y, box.x, right(box), i});
        }
        std::sort(dots.begin(), dots.end());
        return dots;
    }
    bool follows(const Dot& dot, const Dot& last) const
    {
        if (dot.line != last.line || dot.begin - last.end > GREATEST_GAP ||
            (dot.begin == last.end && !differ(flat_.areas[dot.area].colour, flat_.areas[last.area].colour)))
            return false;
        for (int i = last.end; i < dot.begin; ++i)
            if (is_drawn(dot.line, i))
                return false;
        return true;
    }
    // Of one colour and at equal distances, as nothing in a text is.
    bool are_regular(std::span<const Dot> dots) const
    {
        const int distance = dots[1].begin - dots[0].begin;
        return std::ranges::adjacent_find(dots, [&](const Dot& last, const Dot& dot) {
                   return dot.begin - last.begin != distance ||
                          dot.end - dot.begin != last.end - last.begin ||
                          flat_.areas[dot.area].colour != flat_.areas[last.area].colour;
               }) == dots.end();
    }
    // Unlike a row of pixels in a text. Soft dots are two pixels thick. The frame of what has the focus may
    // touch its text.
    bool stands_alone(const Dot& first, int length, bool is_regular) const
    {
        auto is_bare = [&](int beside) {
            constexpr int CORNERS = 2;
            int drawn = 0;
            for (int i = first.begin; i < first.begin + length; ++i)
                drawn += is_drawn(first.line + beside, i);
            return drawn <= CORNERS + length / 20;
        };
        if (is_regular && (is_bare(-1) || is_bare(1)))
            return true;
        return is_bare(-1) ? is_bare(1) || is_bare(2) : is_bare(-2) && is_bare(1);
    }
    // Where it meets another such line, not a letter, as in a tree.
    void erase_corner(const cv::Rect& last)
    {
        cv::Rect around = grown(last, GREATEST_GAP) & cv::Rect({0, 0}, flat_.labels.size());
        std::vector<int> dots;
        for (int y = around.y; y < bottom(around); ++y)
            for (int x = around.x; x < right(around); ++x)
                if (int area = flat_.at(x, y); flat_.areas[area].size <= GREATEST_DOT)
                    dots.push_back(area);
                else if (drawn_[area])
                    return;
        for (int area : dots)
            drawn_[area] = false;
    }
    bool is_drawn(int line, int place) const
    {
        cv::Point pixel = upright_ ? cv::Point(line, place) : cv::Point(place, line);
        return cv::Rect({0, 0}, flat_.labels.size()).contains(pixel) && drawn_[flat_.at(pixel.x, pixel.y)];
    }

    const FlatAreas& flat_;
    std::vector<std::uint8_t>& drawn_;
    const bool upright_;
    const std::vector<Dot> dots_;
};

}

void erase_dotted_lines(const FlatAreas& flat, std::vector<std::uint8_t>& drawn)
{
    DottedLines level(flat, drawn, false), upright(flat, drawn, true); // they share the dots in the corners
    level.erase();
    upright.erase();
}

}
