#include "local_cloud/texts/points.h"

#include "local_cloud/pixels/boxes.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

std::vector<cv::Rect> strokes_of(const cv::Mat& drawn)
{
    constexpr int CLEAR = 110;
    return connected_parts(drawn >= CLEAR);
}

// The digit that stands around the column, with the others that it touches.
cv::Rect digit_at(double column, const std::vector<cv::Rect>& strokes)
{
    cv::Rect highest;
    for (const cv::Rect& stroke : strokes)
        if (stroke.x <= column + 1 && right(stroke) >= column - 1 && stroke.height > highest.height)
            highest = stroke;
    return highest;
}

// Unlike the foot of a 7 with a thin stroke.
bool is_bare_above(const cv::Rect& point, const cv::Mat& drawn, int digit_height)
{
    constexpr int FAINT = 50;
    cv::Rect above(point.x, point.y - std::max(2, digit_height / 4), point.width,
                   std::max(2, digit_height / 4));
    above &= cv::Rect({0, 0}, drawn.size());
    return !above.empty() && cv::norm(drawn(above), cv::NORM_INF) < FAINT;
}

// How far two digits without a point between them are apart; nothing where too few stand together.
double digit_pitch(const std::vector<Letter>& letters)
{
    constexpr std::size_t LEAST_PAIRS = 3;
    std::vector<double> steps;
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (u_isdigit(letters[i - 1].character) && u_isdigit(letters[i].character) && !letters[i].after_space)
            steps.push_back(letters[i].middle - letters[i - 1].middle);
    if (steps.size() < LEAST_PAIRS)
        return 0;
    auto middle = steps.begin() + static_cast<std::ptrdiff_t>(steps.size() / 2);
    std::ranges::nth_element(steps, middle);
    return *middle;
}

}

std::vector<Letter> with_points(std::vector<Letter> letters, const cv::Mat& drawn)
{
    auto are_digits = [&](std::size_t i) {
        return u_isdigit(letters[i - 1].character) && u_isdigit(letters[i].character) &&
               !letters[i].after_space;
    };
    const double pitch = digit_pitch(letters); // the foot of a 3 may look like a point, but needs no room
    std::vector<cv::Rect> strokes;
    for (std::size_t i = 1; i < letters.size(); ++i) {
        if (!are_digits(i) || 3 * (letters[i].middle - letters[i - 1].middle) < 4 * pitch)
            continue;
        if (strokes.empty())
            strokes = strokes_of(drawn);
        const double left = letters[i - 1].middle, right_end = letters[i].middle;
        const cv::Rect a = digit_at(left, strokes), b = digit_at(right_end, strokes), both = a | b;
        auto point = std::ranges::find_if(strokes, [&](const cv::Rect& stroke) {
            bool is_between =
                stroke.x > left && right(stroke) - 1 <= b.x; // it may stand below the arm of a 7
            bool is_small = 3 * std::max(stroke.width, stroke.height) <= both.height + 1;
            bool is_low = 4 * stroke.y >= 4 * both.y + 3 * both.height - 4;
            return is_between && is_small && is_low && is_bare_above(stroke, drawn, both.height);
        });
        if (point == strokes.end())
            continue;
        bool is_comma = bottom(*point) > bottom(both) + 1 || point->height > point->width + 1;
        letters.insert(letters.begin() + static_cast<std::ptrdiff_t>(i),
                       {.character = is_comma ? U',' : U'.',
                        .middle = point->x + point->width / 2.0,
                        .confidence = letters[i].confidence});
        ++i;
    }
    return letters;
}

}
