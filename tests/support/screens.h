/*
 * Makes screens of one colour, puts white areas on them and reads single pixels back.
 */
#pragma once

#include "tarvik/image/screen.h"

#include <opencv2/core.hpp>

namespace tarvik {

inline Screen plain_screen(int width, int height, const cv::Scalar& color)
{
    return Screen(cv::Mat(height, width, CV_8UC3, color));
}

// The screen with a white rectangle.
inline Screen with_rectangle(const Screen& screen, const cv::Rect& rectangle)
{
    // Copies of a cv::Mat share their pixels; without the clone the given screen could turn white
    // too.
    cv::Mat image = screen.image().clone();
    image(rectangle).setTo(cv::Scalar(255, 255, 255));
    return Screen(image);
}

inline cv::Vec3b pixel(const Screen& screen, int x, int y)
{
    // OpenCV takes the row first, hence y before x.
    return screen.image().at<cv::Vec3b>(y, x);
}

}
