#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

namespace tarvik {

bool have_same_ground(const Area& one, const Area& other, const Screen& screen);

// What a control stands on.
Area line_above(const Area& control);

// Where the colour behind a text goes on without a gap: not 0 in a picture as large as the screen.
cv::Mat ground_around(const Area& text, const Screen& screen);

// Whether two controls are as high as each other and have the same colour behind their texts.
bool look_alike(const Area& control, const Area& other, const Screen& screen);

// Whether a control has another colour than the window around it.
bool stands_out(const Area& control, const Screen& screen);

// Whether a text is paler than another one, as hints and what is disabled are.
bool is_faint(const Area& text, const Area& other, const Screen& screen);

}
