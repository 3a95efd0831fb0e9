#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/color.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

// The part of a picture inside the area; shares its pixels. Empty when the area lies outside.
cv::Mat crop_image(const cv::Mat& image, const Area& area);

// 255 where the colours of two pictures of the same size differ, 0 elsewhere.
cv::Mat differing_pixels(const cv::Mat& before, const cv::Mat& after);

// The boxes of what belongs together in such a picture.
std::vector<cv::Rect> connected_parts(const cv::Mat& mask);

// The most frequent colour; of equally frequent ones the one with least red, then green, then blue.
Color get_dominant_color(const cv::Mat& image);

// 255 where something is drawn on the background, the most frequent colour.
cv::Mat drawn_pixels(const cv::Mat& image);

// 1.0 when the picture holds the colour, falling to 0.0 for nearest colours that look clearly different.
double get_color_in_image_likelihood(const cv::Mat& image, const Color& expected);

// Exactly this size: scaled as a whole and centred on black.
cv::Mat resize_image(const cv::Mat& image, int width, int height);

// What the recognition server accepts at most: height x width x channels.
constexpr std::size_t MAX_IMAGE_ELEMENTS = 47'737'500;
cv::Mat clamp_image_to_max_size(const cv::Mat& image, std::size_t max_elements = MAX_IMAGE_ELEMENTS);

}
