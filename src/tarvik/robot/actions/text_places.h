#pragma once

#include "tarvik/device/added_text.h"
#include "tarvik/image/screen.h"
#include "tarvik/lookup/objects.h"

namespace tarvik {

// Where to click into a recognised field or text area for a text: on the last letter that it holds, because
// beside that there may be a button, a unit or an edge that takes no click. In an empty one it is the widest
// free part.
struct PlaceForText
{
    BoundBox place;
    AddedText text;
};
PlaceForText place_for_text(SearchObjectService& search, const Screen& screen, const BoundBox& control,
                            bool is_number);

// The text with up to so many pixels left and right of it, but not beyond its background: a pointer pressed
// there would move the edge of a window, or mark something else.
BoundBox with_background(const Screen& screen, BoundBox text, int left, int right);

}
