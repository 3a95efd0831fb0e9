#include "tarvik/lookup/looks.h"

#include "tarvik/image/pixels.h"

#include <algorithm>
#include <cstdlib>
#include <opencv2/core.hpp>
#include <opencv2/imgproc.hpp>
#include <optional>

namespace tarvik {

namespace {

int apart(const Color& one, const Color& other)
{
    return std::max(
        {std::abs(one.r() - other.r()), std::abs(one.g() - other.g()), std::abs(one.b() - other.b())});
}

// Right above it, where a selected text has another one.
std::optional<Color> colour_behind_text(const Area& control, const Screen& screen)
{
    constexpr int BORDER = 4;
    if (std::min(control.width(), control.height()) <= 2 * BORDER)
        return {};
    const int y = control.y_min + BORDER;
    const cv::Mat line =
        crop_image(screen.image(), {control.x_min + BORDER, y, control.x_max - BORDER, y + 1});
    return line.empty() ? std::nullopt : std::optional(get_dominant_color(line));
}

// Between the darkest and the lightest place.
double contrast(const Area& text, const Screen& screen)
{
    double least = 0, most = 0;
    const cv::Mat picture = crop_image(screen.image(), text);
    if (!picture.empty())
        cv::minMaxLoc(picture.reshape(1), &least, &most);
    return most - least;
}

}

bool have_same_ground(const Area& one, const Area& other, const Screen& screen)
{
    constexpr int SAME = 2; // levels of a colour
    const cv::Mat picture = crop_image(screen.image(), one), compared = crop_image(screen.image(), other);
    return !picture.empty() && !compared.empty() &&
           apart(get_dominant_color(picture), get_dominant_color(compared)) <= SAME;
}

Area line_above(const Area& control)
{
    constexpr int NEAR = 3;
    const int y = std::max(control.y_min - NEAR, 0);
    return {control.x_min, y, control.x_max, y + 1};
}

cv::Mat ground_around(const Area& text, const Screen& screen)
{
    constexpr int SAME = 2; // levels of a colour
    const cv::Mat& picture = screen.image();
    cv::Mat ground = cv::Mat::zeros(picture.rows + 2, picture.cols + 2, CV_8U);
    const cv::Mat bare = drawn_pixels(crop_image(picture, text)) == 0;
    std::vector<cv::Point> places;
    cv::findNonZero(bare, places);
    if (!places.empty()) {
        cv::Mat copy = picture; // which stays as it is
        cv::floodFill(copy, ground, places.front() + cv::Point(text.x_min, text.y_min), {}, nullptr,
                      cv::Scalar::all(SAME), cv::Scalar::all(SAME),
                      4 | cv::FLOODFILL_MASK_ONLY | cv::FLOODFILL_FIXED_RANGE);
    }
    return ground(cv::Rect(1, 1, picture.cols, picture.rows));
}

bool look_alike(const Area& control, const Area& other, const Screen& screen)
{
    constexpr int SAME = 2; // pixels, or levels of a colour
    if (std::abs(control.height() - other.height()) > SAME)
        return false;
    const std::optional<Color> one = colour_behind_text(control, screen),
                               two = colour_behind_text(other, screen);
    return one && two && apart(*one, *two) <= SAME;
}

bool stands_out(const Area& control, const Screen& screen)
{
    constexpr int CLEAR = 6;
    const std::optional<Color> inside = colour_behind_text(control, screen);
    const cv::Mat above = crop_image(screen.image(), line_above(control));
    return inside && !above.empty() && apart(get_dominant_color(above), *inside) >= CLEAR;
}

bool is_faint(const Area& text, const Area& other, const Screen& screen)
{
    constexpr double FAINT = 0.75;
    return contrast(text, screen) <= FAINT * contrast(other, screen);
}

}
