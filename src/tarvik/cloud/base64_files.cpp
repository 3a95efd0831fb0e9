#include "tarvik/cloud/base64_files.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/pixels.h"

namespace tarvik {

std::string encode_base64_image(const cv::Mat& image)
{
    return to_base64(encode_png(image));
}

cv::Mat decode_image_base64(std::string_view text)
{
    try {
        return decode_image(from_base64(text));
    } catch (const ValueError&) {
        return {};
    } catch (const ImageError&) { // larger than a picture may be
        return {};
    }
}

std::string encode_base64_file(const std::filesystem::path& path)
{
    return to_base64(as_bytes(read_file(path)));
}

std::string encode_image_for_cloud(const cv::Mat& image)
{
    return encode_base64_image(clamp_image_to_max_size(image));
}

}
