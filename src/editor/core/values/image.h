/*
 * Declares how pictures get into and out of generic values, and the value type that parameters use
 * for them.
 */
#pragma once

#include "editor/core/values/parameter_value.h"
#include "editor/core/values/pixel_array.h"

namespace tarvik {
class Screen;
}

namespace tarvik::editor {

Value picture_value(const PixelArray& pixels);
Value picture_value(const Screen& picture);
const PixelArray* picture_in(const Value& value); // null where it holds something else

namespace values {

const ValueType& image();

}

}
