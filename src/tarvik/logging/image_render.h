#pragma once

#include "tarvik/logging/metadata_files.h"

#include <filesystem>
#include <functional>
#include <opencv2/core/mat.hpp>
#include <optional>
#include <string>

// Draws the pictures of a run after it is over.
namespace tarvik::logging {

using TakeImage = std::function<void(const std::string& name, const cv::Mat& image)>;

// Gives every line of the metadata file as a picture with its drawings, and the name to save it under. Throws
// for a line that cannot be read, and for a missing or broken screenshot.
void generate_metadata_image(const std::filesystem::path& metadata_json,
                             const std::filesystem::path& image_path, const TakeImage& take);

// Names of loggers may hold slashes, and a log may come from anybody: the picture lands in the folder itself.
// Throws OSError when it cannot be written.
std::filesystem::path save_metadata_image(const std::filesystem::path& folder, const std::string& name,
                                          const cv::Mat& image);

struct RenderOptions
{
    std::optional<std::filesystem::path> output_folder = {}; // else beside the metadata
    std::size_t last_n_images = 0;                           // about so many of the newest; 0 = all
    TimeBound since = {};                                    // both inclusive
    TimeBound before = {};
    std::uintmax_t max_size = 0;   // about so many bytes of the newest; 0 = all
    std::size_t num_processes = 0; // 0 = half the processors
};

// Draws what the bounds allow, several files at a time. A broken file does not keep the others from being
// drawn: it is logged, and the first failure is thrown at the end.
void generate_image_logs_from_metadata(const std::filesystem::path& input_folder,
                                       const RenderOptions& options = {});

}
