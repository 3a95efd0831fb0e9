#pragma once

#include <filesystem>
#include <opencv2/core/types.hpp>
#include <vector>

// The pictures of a run's log, drawn after it: as files, and as videos.
namespace tarvik::cli {

inline const cv::Size FULL_SIZE{1920, 1080}, LOW_QUALITY{1280, 720};

struct FrameOptions
{
    bool save_images = false; // into a folder "images"
    bool save_video = false;  // video_0.mp4, and more where the frames are many
    int frames_per_video = 200;
    int frames_per_second = 0; // 0 = 5
    cv::Size size = FULL_SIZE;
};

// Draws each line of the metadata files, in their order, and gives the videos.
std::vector<std::filesystem::path> save_images_and_video(const std::filesystem::path& output_folder,
                                                         const std::vector<std::filesystem::path>& metadata,
                                                         const FrameOptions& options);

// The metadata files of a folder in the order of their times.
std::vector<std::filesystem::path> metadata_in(const std::filesystem::path& folder);

}
