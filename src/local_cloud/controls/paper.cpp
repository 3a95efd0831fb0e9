/*
 * Decides from the flags and the colour of a frame, and then from two rows of its pixels, whether
 * it is drawn like a place to write.
 */
#include "local_cloud/controls/paper.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <algorithm>

namespace tarvik::local_cloud {
namespace {

constexpr int SAME = 1, WHITE = 254;

// Whether it has one colour above and below its text.
bool is_flat(const Frame& frame, const cv::Mat& picture)
{
    const cv::Rect inside = grown(frame.box, -frame.border);
    auto is_blank = [&](int y) {
        int blank = 0;
        for (int x = inside.x; x < right(inside); ++x)
            blank += apart(picture.at<cv::Vec3b>(y, x), frame.colour) <= SAME;
        return 3 * blank >= 2 * inside.width;
    };
    // The size is checked before any pixel is read, as a thick border may leave nothing inside. In
    // each row two thirds must match, such as 60 of 90.
    return inside.width > 0 && inside.height > 0 && is_blank(inside.y) && is_blank(bottom(inside) - 1);
}

}

bool is_paper(const Frame& frame, const cv::Mat& picture)
{
    const auto& colour = frame.colour;
    const bool is_white = std::min({colour[0], colour[1], colour[2]}) >= WHITE && frame.outlined;
    return (is_white || frame.is_sunken) && frame.stands_out && !frame.striped && is_flat(frame, picture);
}

}
