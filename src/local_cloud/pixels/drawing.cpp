#include "local_cloud/pixels/drawing.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

namespace tarvik::local_cloud {

cv::Rect drawn_in(const cv::Mat& picture, const cv::Rect& place, const cv::Vec3b& ground)
{
    cv::Rect drawn;
    for (int y = place.y; y < bottom(place); ++y) {
        const auto* row = picture.ptr<cv::Vec3b>(y);
        for (int x = place.x; x < right(place); ++x)
            if (apart(row[x], ground) >= CLEAR)
                drawn |= cv::Rect(x, y, 1, 1);
    }
    return drawn;
}

}
