#pragma once

#include "cli/kit/arguments.h"

#include <utility>

// The commands that draw the pictures of past runs.
namespace tarvik::cli {

void generate_images(const Arguments& arguments);
void create_videos(const Arguments& arguments);

// Each folder of metadata below another one, with the folder for its pictures.
std::vector<std::pair<std::filesystem::path, std::filesystem::path>>
auto_detect_metadata_folders(const std::filesystem::path& folder);

struct VideoOptions
{
    int frames_per_video = 200;
    int frames_per_second = 0; // 0 = the usual
    bool is_low_quality = false;
};
// Of all the pictures of a folder. Throws ValueError where there are none.
std::vector<std::filesystem::path> generate_video(const std::filesystem::path& source,
                                                  const std::filesystem::path& output,
                                                  const VideoOptions& options);

}
