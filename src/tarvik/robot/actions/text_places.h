#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/lookup/objects.h"

namespace tarvik {

// Where a click puts the cursor into a recognised field or text area: behind its text, or into its widest
// free part. In the middle of a number field there may be a button.
BoundBox place_for_cursor(SearchObjectService& search, const Screen& screen, const BoundBox& control);

// The text with up to so many pixels left and right of it, but not beyond its background: a pointer pressed
// there would move the edge of a window, or mark something else.
BoundBox with_background(const Screen& screen, BoundBox text, int left, int right);

}
