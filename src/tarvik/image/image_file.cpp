#include "tarvik/image/image_file.h"

#include "tarvik/base/files.h"
#include "tarvik/base/host.h"

#include <opencv2/imgcodecs.hpp>
#include <string_view>
#include <vector>

namespace tarvik {

cv::Mat load_image(const std::filesystem::path& path)
{
    return cv::imread(path.string(), cv::IMREAD_COLOR);
}

bool save_image(const std::filesystem::path& path, const cv::Mat& image, bool create_dir)
{
    try {
        if (create_dir && path.has_parent_path())
            std::filesystem::create_directories(path.parent_path());
        // Encoded in memory first, because OpenCV's own writer reports success on a full disk.
        std::vector<unsigned char> bytes;
        if (!cv::imencode(path.extension().string(), image, bytes))
            throw cv::Exception(cv::Error::StsError, "unknown format", "save_image", __FILE__, __LINE__);
        write_file(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        return true;
    } catch (const std::exception& error) {
        warn("Image '" + path.string() + "' was not saved: " + error.what());
        return false;
    }
}

}
