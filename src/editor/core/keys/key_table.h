#pragma once

#include "tarvik/constants/keys.h"

#include <span>

namespace tarvik::editor {

struct KeyInfo
{
    BaseKey key;
    const char* text;    // tells left and right, and the numeric pad, apart
    const char* display; // as it stands on the key
    int codes[3];        // that Windows, Linux and macOS report; NO_CODE where there is no such key
};
inline constexpr int NO_CODE = -1;

std::span<const KeyInfo> key_table(); // in the order of BaseKey

}
