#include "local_cloud/ink.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {

Ink find_ink(const FlatAreas& flat)
{
    std::vector<std::uint8_t> drawn(flat.areas.size());
    for (std::size_t i = 0; i < drawn.size(); ++i)
        drawn[i] = is_ground(flat.areas[i]) || is_rule(flat.areas[i]) ? 0 : 255;

    cv::Mat mask(flat.labels.size(), CV_8U);
    for (int y = 0; y < mask.rows; ++y) {
        const int* areas = flat.labels.ptr<int>(y);
        std::uint8_t* pixels = mask.ptr(y);
        for (int x = 0; x < mask.cols; ++x)
            pixels[x] = drawn[areas[x]];
    }

    Ink ink;
    cv::Mat stats, centroids;
    int count = cv::connectedComponentsWithStats(mask, ink.labels, stats, centroids, 8, CV_32S);
    for (int i = 1; i < count; ++i) {
        const int* row = stats.ptr<int>(i);
        ink.blots.push_back({{row[cv::CC_STAT_LEFT], row[cv::CC_STAT_TOP], row[cv::CC_STAT_WIDTH], row[cv::CC_STAT_HEIGHT]},
                             row[cv::CC_STAT_AREA]});
    }
    return ink;
}

}
