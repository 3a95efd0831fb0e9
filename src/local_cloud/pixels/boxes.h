#pragma once

#include <algorithm>
#include <opencv2/core/types.hpp>

namespace tarvik::local_cloud {

inline int right(const cv::Rect& box)
{
    return box.x + box.width;
}
inline int bottom(const cv::Rect& box)
{
    return box.y + box.height;
}
inline cv::Point centre(const cv::Rect& box)
{
    return {box.x + box.width / 2, box.y + box.height / 2};
}

// Common columns or rows; negative = the gap between the boxes.
inline int common_width(const cv::Rect& a, const cv::Rect& b)
{
    return std::min(right(a), right(b)) - std::max(a.x, b.x);
}
inline int common_height(const cv::Rect& a, const cv::Rect& b)
{
    return std::min(bottom(a), bottom(b)) - std::max(a.y, b.y);
}

inline bool contains(const cv::Rect& outer, const cv::Rect& inner)
{
    return (outer & inner) == inner;
}
inline cv::Rect grown(const cv::Rect& box, int by)
{
    return {box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by};
}

}
