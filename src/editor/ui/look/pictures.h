#pragma once

#include "tarvik/image/screen.h"

#include <QImage>

namespace tarvik::editor {

// Shares the screen's pixels, so that a live picture costs no copy.
QImage to_qimage(const Screen& screen);

}
