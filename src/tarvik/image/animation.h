#pragma once

#include <filesystem>
#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

// An animated GIF that repeats. Frames of other sizes are fitted into the largest. Optimised, later frames
// store only what changed. Throws ValueError without a frame.
void create_and_save_gif(const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
                         double seconds_per_frame, bool optimize = true);

constexpr double VIDEO_FRAMES_PER_SECOND = 5;

// An MP4 video. Frames of another size are fitted into the resolution. Throws ValueError without a frame.
void create_and_save_mp4(const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
                         cv::Size resolution = {1920, 1080},
                         double frames_per_second = VIDEO_FRAMES_PER_SECOND);

}
