/*
 * Looks in each shape that has the size of a button for one small sign in its middle, and returns
 * it as a text. The ink between the corners is joined to one box, which drawn_sign turns into a
 * light sign on black and sign_like compares with the few signs it knows. Shapes with taken or too
 * large ink there are passed over, and a row of three points becomes three words.
 */
#include "local_cloud/controls/signs.h"

#include "local_cloud/pixels/boxes.h"
#include "tarvik/image/pixels.h"

#include <cstdlib>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int GREATEST_SIDE = 12;

bool is_in_the_middle(const cv::Rect& sign, const cv::Rect& button)
{
    cv::Point off = centre(sign) - centre(button);
    return std::abs(off.x) <= std::max(2, button.width / 20) && std::abs(off.y) <= button.height / 4;
}

// White on black and without the shadow that a light sign may have, or the light edge of a dark one.
cv::Mat drawn_sign(const cv::Mat& picture, const cv::Rect& sign)
{
    constexpr int BESIDE = 2, FAINT = 24;
    cv::Mat lighter(sign.size(), CV_32F), darker, drawn;
    for (int y = 0; y < sign.height; ++y)
        for (int x = 0; x < sign.width; ++x) {
            auto brightness = [&](int column) {
                return cv::sum(picture.at<cv::Vec3b>(sign.y + y, column))[0];
            };
            // Each row is compared with its own pixel two columns left of the sign, so a button
            // that darkens downwards does no harm. find_signs keeps the sign at least 2 pixels
            // away from the edge of the inside, so this pixel is still on the button.
            lighter.at<float>(y, x) = brightness(sign.x + x) - brightness(sign.x - BESIDE);
        }
    darker = -lighter;
    // The conversion to bytes below cuts negative values to 0, so only the stronger side is left.
    // The 1.0 in it prevents a division by zero.
    double light = 0, dark = 0;
    cv::minMaxLoc(lighter, nullptr, &light);
    cv::minMaxLoc(darker, nullptr, &dark);
    (light > dark ? lighter : darker).convertTo(drawn, CV_8U, 255 / std::max({1.0, light, dark}));
    return drawn(cv::boundingRect(drawn >= FAINT));
}

// As on the button beside a path. Their row is as flat as a dash.
bool are_three_points(const cv::Mat& drawn)
{
    constexpr int CLEAR = 110;
    cv::Mat columns;
    cv::reduce(drawn, columns, 0, cv::REDUCE_MAX);
    return connected_parts(columns >= CLEAR).size() == 3;
}

// Nothing for others, such as the arrow of a list.
std::optional<char> sign_like(const cv::Mat& drawn, const GlyphBook& book, double scale)
{
    constexpr int FAINT = 40, GREATEST_DOT = 5;
    bool is_whole = drawn.rows < 3 || cv::norm(drawn.row(drawn.rows / 2), cv::NORM_INF) >= FAINT; // unlike =
    // A row of three points passes here too and is told apart later. The dash is tried before the
    // point, as a sign 4 wide and 2 high would pass for both.
    if (is_whole && drawn.rows <= scale * GREATEST_DOT && drawn.cols >= 2 * drawn.rows)
        return '-';
    if (is_whole && std::max(drawn.rows, drawn.cols) <= scale * GREATEST_DOT)
        return '.';
    for (auto [sign, alike] :
         {std::pair('+', GlyphBook::ALIKE), {'=', GlyphBook::ALIKE}, {'*', 0.6}}) // a small star is a blur
        if (book.sign(drawn, sign) >= alike)
            return sign;
    return {};
}

}

std::vector<Finding> find_signs(const cv::Mat& picture, const Ink& ink, const std::vector<bool>& taken,
                                const std::vector<Shape>& shapes, const GlyphBook& book, double scale)
{
    constexpr int LEAST_BUTTON = 20, GREATEST_BUTTON = 200;
    std::vector<Finding> signs;
    for (const Shape& shape : shapes) {
        if (shape.ground < 0 || std::min(shape.box.width, shape.box.height) < LEAST_BUTTON ||
            std::max(shape.box.width, shape.box.height) > scale * GREATEST_BUTTON)
            continue;
        cv::Rect sign, between_corners = grown(shape.inside, -std::max(2, shape.radius));
        bool is_alone = true;
        // `taken` has its entries in the order of the blots.
        for (std::size_t i = 0; i < taken.size() && is_alone; ++i)
            if (ink.blots[i].ground == shape.ground && contains(between_corners, ink.blots[i].box)) {
                sign |= ink.blots[i].box;
                is_alone = !taken[i] && std::max(sign.width, sign.height) <= scale * GREATEST_SIDE;
            }
        if (!is_alone || sign.empty() || !is_in_the_middle(sign, shape.inside))
            continue;
        const cv::Mat drawn = drawn_sign(picture, sign);
        auto text = sign_like(drawn, book, scale);
        // As high as it is wide: clients take what is flatter for a line.
        if (const int missing = sign.width - sign.height; missing > 0)
            sign = {sign.x, sign.y - missing / 2, sign.width, sign.width};
        if (!text)
            continue;
        const int count = text == '-' && are_three_points(drawn) ? 3 : 1; // each is a word of its own
        for (int i = 0; i < count; ++i) {
            // Both ends are computed from the whole width, so rounding loses nothing: 10 pixels
            // give parts of 3, 3 and 4.
            const int begin = sign.width * i / count, end = sign.width * (i + 1) / count;
            signs.push_back({.label = TarvikCoreElementLabels::TEXT_ELEMENT,
                             .box = {sign.x + begin, sign.y, end - begin, sign.height},
                             .text = std::string(1, count == 3 ? '.' : *text)});
        }
    }
    return signs;
}

}
