#pragma once

#include "tarvik/constants/keys.h"

#include <string_view>

namespace tarvik::editor {

// The key that was pressed, whatever the layout of the keyboard, by the code that Qt got from the system:
// the native virtual key on macOS, else the native scan code. Throws ValueError for an unknown code.
BaseKey get_key_from_native_code(int native_code,
                                 std::string_view platform = {}); // "Windows", "Linux", "Darwin"

}
