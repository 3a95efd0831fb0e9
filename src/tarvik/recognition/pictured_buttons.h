#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

namespace tarvik {

// Whether something is drawn all over a control without a text, so that there is no room to type one: the
// icons of a tool bar, for instance, which may have been recognised as one button.
bool shows_picture(const Area& control, const Screen& screen);

}
