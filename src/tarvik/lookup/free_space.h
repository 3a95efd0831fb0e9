#pragma once

#include "tarvik/geometry/bound_box.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

// Which places of a screen nothing covers, in cells of `lod` x `lod` pixels. Around what is covered a margin
// of so many cells stays free of results.
class FreeSpaceGrid
{
public:
    FreeSpaceGrid(const std::vector<BoundBox>& occupied, const std::optional<BoundBox>& working_area,
                  const UiSize& screen, int lod = 5, int margin = 3);

    // Any free place, with so many pixels on each side of it. Throws RuntimeError when there is none.
    BoundBox pick(int margin = 3) const;

private:
    cv::Rect cells_of(const Area& area, int margin) const;

    UiSize screen_;
    int lod_;
    cv::Mat free_;
};

}
