/*
 * Crops, compares, measures and scales pictures. The colour functions walk over all pixels through
 * for_each_pixel, which accepts only filled 8-bit pictures with three channels. drawn_pixels
 * builds on the dominant colour and yields the same kind of mask as differing_pixels, which
 * connected_parts can turn into boxes.
 */
#include "tarvik/image/pixels.h"

#include "tarvik/base/exceptions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <opencv2/imgproc.hpp>
#include <unordered_map>

namespace tarvik {

namespace {

// Red stands highest, so comparing two packed numbers compares red first, then green, then blue.
std::uint32_t packed_rgb(const cv::Vec3b& pixel)
{
    return static_cast<std::uint32_t>((pixel[2] << 16) | (pixel[1] << 8) | pixel[0]);
}

// Throws before the first visit when the picture is empty, so callers may rely on having seen at
// least one pixel.
template <class Visit>
void for_each_pixel(const cv::Mat& image, Visit visit)
{
    if (image.empty() || image.type() != CV_8UC3)
        throw ImageError("A picture with pixels in blue, green and red is needed.");
    for (int y = 0; y < image.rows; ++y) {
        const auto* row = image.ptr<cv::Vec3b>(y);
        std::for_each(row, row + image.cols, visit);
    }
}

}

cv::Mat crop_image(const cv::Mat& image, const Area& area)
{
    cv::Rect inside =
        cv::Rect(area.x_min, area.y_min, area.width(), area.height()) & cv::Rect({}, image.size());
    // An area that reaches over the border yields only its inner part, smaller than was asked for.
    return inside.empty() ? cv::Mat() : image(inside);
}

cv::Mat differing_pixels(const cv::Mat& before, const cv::Mat& after)
{
    cv::Mat changed, any;
    cv::compare(before, after, changed, cv::CMP_NE);
    // Adds up the three channels of 0 or 255. The sum saturates at 255, so one differing channel
    // marks the pixel as strongly as three.
    cv::transform(changed, any, cv::Matx13f(1, 1, 1));
    return any;
}

std::vector<cv::Rect> connected_parts(const cv::Mat& mask)
{
    cv::Mat numbers, statistics, centres;
    const int count = cv::connectedComponentsWithStats(mask, numbers, statistics, centres);
    std::vector<cv::Rect> parts;
    // Number 0 is the background.
    for (int number = 1; number < count; ++number) {
        const int* part = statistics.ptr<int>(number);
        parts.emplace_back(part[cv::CC_STAT_LEFT], part[cv::CC_STAT_TOP], part[cv::CC_STAT_WIDTH],
                           part[cv::CC_STAT_HEIGHT]);
    }
    return parts;
}

Color get_dominant_color(const cv::Mat& image)
{
    std::unordered_map<std::uint32_t, std::size_t> counts;
    std::size_t* count = nullptr; // of the pixel before, because screens consist of long runs of one colour
    std::uint32_t color = 0;
    for_each_pixel(image, [&](const cv::Vec3b& pixel) {
        if (!count || packed_rgb(pixel) != color) {
            color = packed_rgb(pixel);
            // The pointer stays valid while the map grows, because an unordered_map does not move
            // its elements when it rehashes.
            count = &counts[color];
        }
        ++*count;
    });
    auto best = std::ranges::max_element(counts, [](const auto& a, const auto& b) {
        // Among equal counts the smaller packed colour ranks as the greater element, so the result
        // does not hang on the order of the map.
        return a.second != b.second ? a.second < b.second : a.first > b.first;
    });
    auto rgb = static_cast<int>(best->first);
    return {rgb >> 16, rgb >> 8 & 255, rgb & 255};
}

cv::Mat drawn_pixels(const cv::Mat& image)
{
    const auto [blue, green, red] = get_dominant_color(image).bgr();
    return differing_pixels(cv::Mat(image.size(), image.type(), cv::Scalar(blue, green, red)), image);
}

double get_color_in_image_likelihood(const cv::Mat& image, const Color& expected)
{
    auto difference = [&](const cv::Vec3b& pixel) {
        return std::array{pixel[0] - expected.b(), pixel[1] - expected.g(), pixel[2] - expected.r()};
    };
    int nearest_distance = std::numeric_limits<int>::max();
    cv::Vec3b nearest;
    for_each_pixel(image, [&](const cv::Vec3b& pixel) {
        auto [b, g, r] = difference(pixel);
        int distance = std::abs(b) + std::abs(g) + std::abs(r);
        // Ties go to the lower blue, then green, then red, so the answer does not depend on where
        // the pixels stand.
        if (distance < nearest_distance ||
            (distance == nearest_distance && std::ranges::lexicographical_compare(pixel.val, nearest.val))) {
            nearest_distance = distance;
            nearest = pixel;
        }
    });
    auto [b, g, r] = difference(nearest);
    double seen = std::sqrt(0.114 * b * b + 0.587 * g * g + 0.299 * r * r); // as strongly as an eye sees it
    // The curve starts at 1.0 and reaches 0 at 15, where the other branch takes over. A nearest
    // colour that is off by 6 in each channel gives 1 - 0.1 - 0.12 = 0.78.
    return seen < 15 ? 1.0 - 0.0166667 * seen - 0.00333333 * seen * seen : 0.0;
}

cv::Mat resize_image(const cv::Mat& image, int width, int height)
{
    if (image.cols == width && image.rows == height)
        return image;
    // The smaller factor lets both sides fit: 200 x 100 into 100 x 100 becomes 100 x 50, with 25
    // black rows above and below. The clamp keeps a very thin picture at least one pixel wide.
    double scale = std::min(double(width) / image.cols, double(height) / image.rows);
    cv::Size size(std::clamp(static_cast<int>(std::lround(image.cols * scale)), 1, width),
                  std::clamp(static_cast<int>(std::lround(image.rows * scale)), 1, height));
    cv::Mat canvas = cv::Mat::zeros(height, width, image.type());
    cv::Mat middle = canvas(cv::Rect({(width - size.width) / 2, (height - size.height) / 2}, size));
    // `middle` is a view into the canvas and already has the right size and type, so the result is
    // written there and not into new memory.
    cv::resize(image, middle, size, 0, 0, cv::INTER_LINEAR);
    return canvas;
}

cv::Mat clamp_image_to_max_size(const cv::Mat& image, std::size_t max_elements)
{
    std::size_t elements = image.total() * static_cast<std::size_t>(image.channels());
    if (elements <= max_elements)
        return image;
    // The root, because the factor applies to both sides: four times too many elements give 0.495.
    // The 0.99 leaves room for rounding the sides.
    double scale = 0.99 * std::sqrt(double(max_elements) / double(elements));
    cv::Mat smaller;
    cv::resize(image, smaller, {}, scale, scale, cv::INTER_LINEAR);
    return smaller;
}

}
