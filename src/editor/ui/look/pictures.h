#pragma once

#include "editor/core/values/pixel_array.h"
#include "tarvik/image/screen.h"

#include <QImage>

namespace tarvik::editor {

// Shares the screen's pixels, so that a live picture costs no copy.
QImage to_qimage(const Screen& screen);

// Uses the pixels as long as they live. Throws ValueError for what is no picture.
QImage to_qimage(const PixelArray& pixels);

}
