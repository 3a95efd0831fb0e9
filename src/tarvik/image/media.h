#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <opencv2/core/mat.hpp>
#include <span>
#include <string>
#include <vector>

namespace tarvik {

// A video that grows frame by frame, and ends with this object.
class VideoFile
{
public:
    virtual ~VideoFile() = default;
    virtual void add(const cv::Mat& frame) = 0; // one of another size is fitted into the resolution
};

// Picture files other than PNG, and videos. The libraries for them take a sixth of a second to load, so they
// stand in a module that is opened on first use, and no program pays for them at its start.
class MediaFiles
{
public:
    virtual std::vector<std::uint8_t> encode(const cv::Mat& image, const std::string& extension) const = 0;
    virtual cv::Mat decode(std::span<const std::uint8_t> file) const = 0;
    virtual std::unique_ptr<VideoFile> create_mp4(const std::filesystem::path& path, cv::Size resolution,
                                                  double frames_per_second) const = 0;

protected:
    ~MediaFiles() = default;
};

const MediaFiles& media_files(); // throws ImportError when the module cannot be loaded

constexpr const char* MEDIA_MODULE = "libtarvik_media.so"; // stands beside this library
constexpr const char* MEDIA_MODULE_ENTRY = "tarvik_media_files";
using MediaModuleEntry = const MediaFiles* (*)();

}
