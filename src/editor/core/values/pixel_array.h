#pragma once

#include "tarvik/record/value.h"

#include <cstdint>
#include <string>
#include <vector>

namespace tarvik::editor {

// The pixels of a picture that a scenario looks for, in whatever shape they were captured.
struct PixelArray
{
    std::string element = "|u1"; // as numpy writes it: unsigned bytes
    std::vector<std::size_t> shape;
    std::string bytes;

    bool operator==(const PixelArray&) const = default;
};

// numpy's file format, version 1.0.
std::string to_npy(const PixelArray& array);
PixelArray from_npy(std::string_view file); // throws ValueError; refuses everything but numbers

}
