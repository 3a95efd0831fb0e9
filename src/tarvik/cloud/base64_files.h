#pragma once

#include <filesystem>
#include <opencv2/core/mat.hpp>
#include <string>
#include <string_view>

namespace tarvik {

std::string encode_base64_image(const cv::Mat& image); // as PNG
cv::Mat decode_image_base64(std::string_view text);    // empty when the text holds no picture
std::string encode_base64_file(const std::filesystem::path& path);

// A picture as the cloud takes it: shrunk where it is too large.
std::string encode_image_for_cloud(const cv::Mat& image);

}
