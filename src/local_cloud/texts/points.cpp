#include "local_cloud/texts/points.h"

#include "local_cloud/pixels/boxes.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>
#include <optional>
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

// Unlike the foot of a 7 with a thin stroke, or the head of a 5.
bool is_bare(const cv::Rect& place, const cv::Mat& drawn)
{
    constexpr int FAINT = 50;
    const cv::Rect inside = place & cv::Rect({0, 0}, drawn.size());
    return !inside.empty() && cv::norm(drawn(inside), cv::NORM_INF) < FAINT;
}

// The sign that a small stroke between digits is; nothing for a part of one of them.
std::optional<char32_t> sign_of(const cv::Rect& stroke, const cv::Rect& digits, const cv::Mat& drawn,
                                const std::vector<cv::Rect>& strokes)
{
    const int room = std::max(2, digits.height / 4);
    if (3 * stroke.width > digits.height + 1)
        return {};
    if (4 * stroke.y >= 4 * digits.y + 3 * digits.height - 4 && 3 * stroke.height <= digits.height + 1 &&
        is_bare({stroke.x, stroke.y - room, stroke.width, room}, drawn)) {
        const bool has_dot_above = std::ranges::any_of(strokes, [&](const cv::Rect& other) {
            return bottom(other) < stroke.y && other.height <= stroke.height + 1 &&
                   other.width <= stroke.width + 1 && common_width(other, stroke) >= 0;
        });
        if (has_dot_above)
            return U':';
        return bottom(stroke) > bottom(digits) + 1 || stroke.height > stroke.width + 1 ? U',' : U'.';
    }
    if (4 * (stroke.y - digits.y) <= digits.height && 2 * stroke.height <= digits.height + 1 &&
        is_bare({stroke.x, bottom(stroke), stroke.width, 2 * room}, drawn))
        return U'\'';
    return {};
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
    constexpr double LEAST_ROOM = 0.9; // in heights of a digit, for two with a sign between them
    auto are_digits = [&](std::size_t i) {
        return u_isdigit(letters[i - 1].character) && u_isdigit(letters[i].character) &&
               !letters[i].after_space;
    };
    for (std::size_t i = 1; i + 1 < letters.size(); ++i) // a comma that is drawn aslant
        if (letters[i].character == U'›' && !letters[i].after_space && u_isdigit(letters[i - 1].character) &&
            u_isdigit(letters[i + 1].character) && !letters[i + 1].after_space)
            letters[i].character = U',';
    const double pitch = digit_pitch(letters); // the foot of a 3 may look like a point, but needs no room
    std::vector<cv::Rect> strokes;
    for (std::size_t i = 1; i < letters.size(); ++i) {
        const double left = letters[i - 1].middle, right_end = letters[i].middle;
        if (!are_digits(i) || 3 * (right_end - left) < 4 * pitch)
            continue;
        if (strokes.empty())
            strokes = strokes_of(drawn);
        const cv::Rect a = digit_at(left, strokes), b = digit_at(right_end, strokes), both = a | b;
        if (pitch == 0 && right_end - left < LEAST_ROOM * both.height)
            continue;
        for (const cv::Rect& stroke : strokes) {
            if (stroke.x <= left || right(stroke) - 1 > b.x) // it may stand below the arm of a 7
                continue;
            const std::optional<char32_t> sign = sign_of(stroke, both, drawn, strokes);
            const bool is_flag = sign == U'\'' && pitch == 0 && right_end - left <= both.height; // of a 1
            if (sign && !is_flag) {
                letters.insert(letters.begin() + static_cast<std::ptrdiff_t>(i),
                               {.character = *sign,
                                .middle = stroke.x + stroke.width / 2.0,
                                .confidence = letters[i].confidence});
                ++i;
                break;
            }
        }
    }
    return letters;
}

}
