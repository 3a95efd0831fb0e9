#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/pdf/page_content.h"

namespace tarvik::pdf {

struct Graphics
{
    std::vector<BoundBox> edges; // level and upright lines, also the sides of the rectangles
    std::vector<BoundBox> rects;
};

Graphics graphics_of(const PageContent& page, const PixelGrid& grid);

}
