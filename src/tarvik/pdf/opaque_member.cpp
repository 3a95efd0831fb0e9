/*
 * Turns byte strings and images into values that can be sent, and back. Receiving checks the shape
 * of a value first and gives false where it does not fit, so that the codec of OpaqueMember can go
 * on to its other cases.
 */
#include "tarvik/pdf/opaque_member.h"

namespace tarvik {

Value sent_content(const std::string& bytes)
{
    return Bytes(bytes.begin(), bytes.end());
}

Value sent_content(const cv::Mat& image)
{
    // A cut-out of a larger image has gaps between its rows; the clone has none, so its pixels can
    // be copied in one go.
    cv::Mat whole = image.isContinuous() ? image : image.clone();
    return ValueList{whole.rows, whole.cols, whole.channels(),
                     Bytes(whole.data, whole.data + whole.total() * whole.elemSize())};
}

bool receive_content(const Value& sent, std::string& bytes)
{
    if (!sent.is(Value::Kind::bytes))
        return false;
    bytes.assign(sent.as_bytes().begin(), sent.as_bytes().end());
    return true;
}

bool receive_content(const Value& sent, cv::Mat& image)
{
    if (!sent.is_list() || sent.as_list().size() != 4 || !sent.as_list()[3].is(Value::Kind::bytes))
        return false;
    auto number = [&](std::size_t i) { return static_cast<int>(sent.as_list()[i].as_integer()); };
    const Bytes& pixels = sent.as_list()[3].as_bytes();
    image.create(number(0), number(1), CV_8UC(number(2)));
    // Samples are taken to be single bytes: 2 rows, 3 columns and 3 channels need exactly 18. The
    // image has its new size already when this gives false.
    if (pixels.size() != image.total() * image.elemSize())
        return false;
    std::ranges::copy(pixels, image.data);
    return true;
}

}
