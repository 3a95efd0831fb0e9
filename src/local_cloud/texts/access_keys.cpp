#include "local_cloud/texts/access_keys.h"

#include <algorithm>
#include <cstdlib>
#include <opencv2/imgproc.hpp>
#include <optional>

namespace tarvik::local_cloud {
namespace {

constexpr int FAINT = 24, CLEAR = 80; // shades of what is drawn
constexpr int TOLERANCE = 24;         // between the shades of one line

// Columns with a row in which a line may lie.
struct Stroke
{
    int begin, end;
    int row;
};

// Finds the short lines below single letters.
class KeyLines
{
public:
    explicit KeyLines(cv::Mat& drawn) : drawn_(drawn)
    {
        for (int x = 0; x < drawn.cols; ++x) {
            int row = drawn.rows - 1;
            while (row >= 0 && shade(row, x) < CLEAR)
                --row;
            lowest_.push_back(row);
        }
    }

    bool erase()
    {
        constexpr int LEAST_WIDTH = 3;
        std::vector<Stroke> strokes;
        for (int begin = 0, end = 0; begin < drawn_.cols; begin = end) {
            const int row = lowest_[begin];
            auto goes_on = [&](int x) {
                return x < drawn_.cols && lowest_[x] == row &&
                       std::abs(shade(row, x) - shade(row, x - 1)) <= TOLERANCE;
            };
            for (end = begin + 1; row >= 0 && goes_on(end);)
                ++end;
            if (2 * row >= drawn_.rows && end - begin >= LEAST_WIDTH &&
                2 * (end - begin) <= 3 * drawn_.rows && is_even(row, begin, end))
                strokes.push_back({begin, end, row});
        }
        bool found = false;
        for (const Stroke& stroke : strokes)
            if (std::optional<int> top = top_of_line(stroke)) {
                erase(stroke, *top);
                found = true;
            }
        return found;
    }

private:
    int shade(int y, int x) const { return drawn_.at<std::uint8_t>(y, x); }

    // Whether it has one shade from end to end. A line may begin and end between two pixels.
    bool is_even(int row, int begin, int end) const
    {
        const cv::Mat strip = drawn_.row(row).colRange(begin, end);
        double least = 0, most = 0;
        cv::minMaxLoc(strip.colRange(1, strip.cols - 1), &least, &most);
        return least >= FAINT && most - least <= TOLERANCE &&
               std::max(shade(row, begin), shade(row, end - 1)) <= most + TOLERANCE;
    }

    bool is_drawn(int top, int bottom, int begin, int end) const
    {
        const cv::Rect rows_above(begin, std::max(0, top), end - begin, bottom - std::max(0, top));
        return rows_above.height > 0 && cv::countNonZero(drawn_(rows_above) >= CLEAR) > 0;
    }

    int reach() const { return std::max(3, drawn_.rows / 5); } // of a line below the letters

    // The last row of the letter beside it. One that touches the stroke may be a part of what stands there,
    // and what ends below it, or far above as a dash does, tells nothing.
    std::optional<int> foot_beside(const Stroke& stroke) const
    {
        const int farthest = std::max(3, drawn_.rows / 3);
        auto look = [&](int first, int step) -> std::optional<int> {
            auto has_ink = [&](int x) { return x >= 0 && x < drawn_.cols && lowest_[x] >= 0; };
            int x = first;
            while (has_ink(x))
                x += step;
            for (int gap = 0; gap <= farthest && x >= 0 && x < drawn_.cols; x += step, ++gap) {
                int last = -1;
                for (; has_ink(x); x += step, gap = 0)
                    last = std::max(last, lowest_[x]);
                if (last >= std::max(0, stroke.row - reach()) && last <= stroke.row)
                    return last;
            }
            return {};
        };
        const std::optional<int> before = look(stroke.begin - 1, -1), behind = look(stroke.end, 1);
        return before && behind ? std::max(before, behind) : before ? before : behind;
    }

    // Where most of the columns end, when all letters touch each other.
    std::optional<int> common_foot(const Stroke& stroke) const
    {
        std::vector<int> counts(reach() + 1); // by the distance to the stroke
        for (int x = 0; x < drawn_.cols; ++x)
            if (const int distance = stroke.row - lowest_[x]; lowest_[x] >= 0 &&
                                                              (x < stroke.begin || x >= stroke.end) &&
                                                              distance >= 0 && distance <= reach())
                ++counts[distance];
        const auto most = std::ranges::max_element(counts);
        return *most > 0 ? std::optional(stroke.row - static_cast<int>(most - counts.begin())) : std::nullopt;
    }

    // The first row of the line, if the stroke is one. Others are the feet of letters, such as an E, and
    // parts of those that reach below the others.
    std::optional<int> top_of_line(const Stroke& stroke) const
    {
        const auto [begin, end, row] = stroke;
        const std::optional<int> beside = foot_beside(stroke), foot = beside ? beside : common_foot(stroke);
        if (!foot || *foot >= row)
            return {};
        int top = row;
        while (top - 1 > *foot && is_even(top - 1, begin, end) &&
               std::min(shade(top - 1, begin), shade(top - 1, end - 1)) >= FAINT)
            --top;
        const int thickest = 1 + drawn_.rows / 10;
        auto is_letter_above = [&](int x) { return is_drawn(0, top, x, x + 1); };
        auto is_part = [&](int x, int last) { // of what goes on beside it, or is bent upwards there
            return x >= 0 && x < drawn_.cols &&
                   (shade(row, x) >= CLEAR ? is_letter_above(last) : is_drawn(*foot + 1, top, x, x + 1));
        };
        const bool has_room =
            !is_drawn(top - 1, top, begin, begin + 1) && !is_drawn(top - 1, top, end - 1, end);
        if (row - top >= thickest || is_part(begin - 1, begin) || is_part(end, end - 1) ||
            is_drawn(*foot + 1, top, begin, end) || !is_drawn(*foot - 1, *foot + 1, begin, end) ||
            (!beside && !has_room))
            return {};
        return top;
    }

    void erase(const Stroke& stroke, int top)
    {
        drawn_(cv::Range(top, drawn_.rows), cv::Range(stroke.begin, stroke.end)).setTo(0);
        for (int x : {stroke.begin - 1, stroke.end})
            for (int y = top; x >= 0 && x < drawn_.cols && y <= stroke.row; ++y)
                if (shade(y, x) < CLEAR)
                    drawn_.at<std::uint8_t>(y, x) = 0;
    }

    cv::Mat& drawn_;
    std::vector<int> lowest_; // row that is clearly drawn, of each column; -1 where there is none
};

}

void erase_access_keys(DrawnLine& text)
{
    cv::Mat drawn = text.drawn.clone(); // which may be a part of a larger picture
    if (!KeyLines(drawn).erase())
        return;
    const cv::Rect rest = cv::boundingRect(drawn);
    text.drawn = drawn(rest).clone();
    text.line.box = rest + text.line.box.tl();
}

}
