#include "tarvik/image/media.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/image/pixels.h"

#include <opencv2/imgcodecs.hpp>
#include <opencv2/videoio.hpp>

namespace tarvik {

namespace {

class OpenCvFiles final : public MediaFiles
{
public:
    std::vector<std::uint8_t> encode(const cv::Mat& image, const std::string& extension) const override
    {
        std::vector<std::uint8_t> file;
        try {
            if (cv::imencode(extension, image, file))
                return file;
        } catch (const cv::Exception&) {
        }
        throw ImageError("The picture cannot be written as '" + extension + "'.");
    }

    cv::Mat decode(std::span<const std::uint8_t> file) const override
    {
        try {
            cv::Mat bytes(1, static_cast<int>(file.size()), CV_8UC1, const_cast<std::uint8_t*>(file.data()));
            return file.empty() ? cv::Mat() : cv::imdecode(bytes, cv::IMREAD_COLOR);
        } catch (const cv::Exception&) {
            return {};
        }
    }

    void write_mp4(const std::filesystem::path& path, const std::vector<cv::Mat>& frames, cv::Size resolution,
                   double frames_per_second) const override
    {
        cv::VideoWriter writer(path.string(), cv::CAP_FFMPEG, cv::VideoWriter::fourcc('m', 'p', '4', 'v'),
                               frames_per_second, resolution);
        if (!writer.isOpened())
            throw ImageError("The video '" + path.string() + "' cannot be written.");
        for (const cv::Mat& frame : frames)
            writer.write(resize_image(frame, resolution.width, resolution.height));
    }
};

}

extern "C" const MediaFiles* tarvik_media_files()
{
    static const OpenCvFiles files;
    return &files;
}

}
