#pragma once

#include "editor/core/python/reference.h"

namespace tarvik::editor {

PyRef array_from_npy(const std::string& file); // an array of numpy, out of its own file format

}
