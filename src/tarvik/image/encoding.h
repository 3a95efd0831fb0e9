#pragma once

#include <cstdint>
#include <opencv2/core/mat.hpp>
#include <span>
#include <string>
#include <vector>

namespace tarvik {

// The PNG file of a picture; quick, and small for screens. Throws ImageError.
std::vector<std::uint8_t> encode_png(const cv::Mat& image);

// The extension, such as ".jpg", names the format. Throws ImageError.
std::vector<std::uint8_t> encode_image(const cv::Mat& image, const std::string& extension);

// A PNG, JPEG, BMP or TIFF file as 8-bit blue-green-red; empty when the bytes are none of these. Throws
// ImageError for a picture that is larger than the content of a file may be.
cv::Mat decode_image(std::span<const std::uint8_t> file);

// What such a file tells of its picture, without reading that. Empty for other files.
cv::Size picture_size(std::span<const std::uint8_t> file);

}
