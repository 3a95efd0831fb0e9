#pragma once

#include <filesystem>
#include <opencv2/core/mat.hpp>

namespace tarvik {

// Blue-green-red, 8 bits a channel; empty when the file cannot be read. Throws ImageError as decode_image
// does.
cv::Mat load_image(const std::filesystem::path& path);

// The extension chooses the format. Does not throw, so that a full disk ends no run for the sake of a
// picture: warns and returns false when the file was not written.
bool save_image(const std::filesystem::path& path, const cv::Mat& image, bool create_dir = true);

}
