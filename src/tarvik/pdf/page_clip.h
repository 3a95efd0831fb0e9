#pragma once

#include "tarvik/pdf/matrix.h"
#include "tarvik/pdf/page_content.h"

#include <optional>
#include <span>

namespace tarvik::pdf {

// What can be seen of a page through a path that clips it. Upright rectangles are what cuts texts off; other
// paths cut nothing, and give nothing.
std::optional<Rect> shown_through(std::span<const PaintedPath::Point> path, const Matrix& to_page);

}
