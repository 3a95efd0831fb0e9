#pragma once

#include <algorithm>
#include <cstdlib>
#include <opencv2/core/matx.hpp>

namespace tarvik::local_cloud {

// By how much two colours differ in the channel that tells them apart best.
inline int apart(const cv::Vec3b& a, const cv::Vec3b& b)
{
    return std::max({std::abs(a[0] - b[0]), std::abs(a[1] - b[1]), std::abs(a[2] - b[2])});
}

// How far a colour is from white, grey and black.
inline int tint(const cv::Vec3b& colour)
{
    auto [least, most] = std::minmax({colour[0], colour[1], colour[2]});
    return most - least;
}

}
