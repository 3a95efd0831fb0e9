#include "tarvik/lookup/free_space.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <opencv2/core.hpp>
#include <random>

namespace tarvik {

FreeSpaceGrid::FreeSpaceGrid(const std::vector<BoundBox>& occupied,
                             const std::optional<BoundBox>& working_area, const UiSize& screen, int lod,
                             int margin)
    : screen_(screen), lod_(lod),
      free_(cv::Mat::zeros((screen.height + lod - 1) / lod, (screen.width + lod - 1) / lod, CV_8U))
{
    cv::Rect limits(0, 0, free_.cols, free_.rows);
    if (working_area)
        limits &= cells_of(*working_area, margin);
    free_(limits).setTo(1);
    for (const BoundBox& box : occupied)
        free_(cells_of(box, margin) & limits).setTo(0);
}

cv::Rect FreeSpaceGrid::cells_of(const Area& area, int margin) const
{
    return {cv::Point(area.x_min / lod_ - margin, area.y_min / lod_ - margin),
            cv::Point((area.x_max + lod_ - 1) / lod_ + margin, (area.y_max + lod_ - 1) / lod_ + margin)};
}

BoundBox FreeSpaceGrid::pick(int margin) const
{
    std::vector<cv::Point> places;
    cv::findNonZero(free_, places);
    if (places.empty())
        throw RuntimeError("Could not find space not occupied by elements.");
    thread_local std::mt19937 numbers{std::random_device{}()};
    cv::Point at = places[std::uniform_int_distribution<std::size_t>(0, places.size() - 1)(numbers)] * lod_;
    return {std::max(at.x - margin, 0),
            std::max(at.y - margin, 0),
            std::min(at.x + margin, screen_.width),
            std::min(at.y + margin, screen_.height),
            TarvikCoreElementLabels::EMPTY_SPACE,
            1.0};
}

}
