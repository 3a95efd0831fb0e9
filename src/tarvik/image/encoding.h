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

// A PNG, JPEG, BMP or TIFF file as 8-bit blue-green-red; empty when the bytes are none of these.
cv::Mat decode_image(std::span<const std::uint8_t> file);

// What the beginning of a PNG or JPEG file tells; a small file can hold a picture that fills the memory.
// Empty for other files.
cv::Size picture_size(std::span<const std::uint8_t> file);

}
