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

}
