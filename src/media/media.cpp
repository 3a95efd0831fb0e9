/*
 * Encodes and decodes pictures in memory and writes MP4 videos through OpenCV. Callers get one
 * shared object without state from the exported function, and each video made by it owns its
 * writer and is finished when it is destroyed. What cannot be written raises ImageError, but what
 * cannot be decoded gives an empty picture.
 */
#include "tarvik/image/media.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/image/pixels.h"

#include <opencv2/imgcodecs.hpp>
#include <opencv2/videoio.hpp>

namespace tarvik {

namespace {

class OpenCvVideo final : public VideoFile
{
public:
    OpenCvVideo(const std::filesystem::path& path, cv::Size resolution, double frames_per_second)
        : writer_(path.string(), cv::CAP_FFMPEG, cv::VideoWriter::fourcc('m', 'p', '4', 'v'),
                  frames_per_second, resolution),
          resolution_(resolution)
    {
        if (!writer_.isOpened())
            throw ImageError("The video '" + path.string() + "' cannot be written.");
    }

    void add(const cv::Mat& frame) override
    {
        // OpenCV's writer takes only frames of the size it was opened with, so each frame is
        // brought to that size first.
        writer_.write(resize_image(frame, resolution_.width, resolution_.height));
    }

private:
    cv::VideoWriter writer_;
    const cv::Size resolution_;
};

class OpenCvFiles final : public MediaFiles
{
public:
    std::vector<std::uint8_t> encode(const cv::Mat& image, const std::string& extension) const override
    {
        std::vector<std::uint8_t> file;
        try {
            // OpenCV reports failure by false or by an exception, such as for an unknown
            // extension. Both end at the throw below.
            if (cv::imencode(extension, image, file))
                return file;
        } catch (const cv::Exception&) {
        }
        throw ImageError("The picture cannot be written as '" + extension + "'.");
    }

    cv::Mat decode(std::span<const std::uint8_t> file) const override
    {
        try {
            // This header only borrows the bytes, and decoding only reads them, so casting away
            // const changes nothing.
            cv::Mat bytes(1, static_cast<int>(file.size()), CV_8UC1, const_cast<std::uint8_t*>(file.data()));
            return file.empty() ? cv::Mat() : cv::imdecode(bytes, cv::IMREAD_COLOR);
        } catch (const cv::Exception&) {
            return {};
        }
    }

    std::unique_ptr<VideoFile> create_mp4(const std::filesystem::path& path, cv::Size resolution,
                                          double frames_per_second) const override
    {
        return std::make_unique<OpenCvVideo>(path, resolution, frames_per_second);
    }
};

}

extern "C" const MediaFiles* tarvik_media_files()
{
    static const OpenCvFiles files;
    return &files;
}

}
