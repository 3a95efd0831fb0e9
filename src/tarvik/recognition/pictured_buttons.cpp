#include "tarvik/recognition/pictured_buttons.h"

#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/core.hpp>

namespace tarvik {

bool shows_picture(const Area& control, const Screen& screen)
{
    constexpr int BORDER = 4, CLEAR = 24; // pixels; levels of a colour
    constexpr double ROOM = 0.45;         // of the width; an empty list has its arrow at one end
    const cv::Mat inside = crop_image(screen.image(), {control.x_min + BORDER, control.y_min + BORDER,
                                                       control.x_max - BORDER, control.y_max - BORDER});
    if (inside.empty())
        return false;
    // A button may be darker at its lower edge, and the arrow of a list stand on another colour.
    cv::Mat from_begin, from_end, drawn;
    cv::absdiff(inside, cv::repeat(inside.col(0), 1, inside.cols), from_begin);
    cv::absdiff(inside, cv::repeat(inside.col(inside.cols - 1), 1, inside.cols), from_end);
    cv::transform(from_begin >= CLEAR, from_begin, cv::Matx13f(1, 1, 1));
    cv::transform(from_end >= CLEAR, from_end, cv::Matx13f(1, 1, 1));
    cv::reduce(from_begin & from_end, drawn, 0, cv::REDUCE_MAX);

    int room = 0, free_since = 0;
    for (int x = 0; x <= drawn.cols; ++x)
        if (x == drawn.cols || drawn.at<uchar>(x)) {
            room = std::max(room, x - free_since);
            free_since = x + 1;
        }
    return room < ROOM * drawn.cols;
}

}
