#pragma once

#include "tarvik/pdf/file.h"

#include <opencv2/core/mat.hpp>

namespace tarvik::pdf {

// The pictures that a page's resources list, also those of the forms in it, whether or not they are drawn.
std::vector<QPDFObjectHandle> get_images_recursive(QPDFObjectHandle resources);

// 8 bits a channel, the channels as the file has them: grey, red-green-blue or CMYK. Throws an Error for a
// picture that cannot be read.
cv::Mat decode_image(QPDFObjectHandle image);

}
