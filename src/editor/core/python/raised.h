#pragma once

#include <exception>

namespace tarvik::editor {

// The runtime's own error, with all that it tells, where it came through a script. Null for any other
// failure.
std::exception_ptr origin_of(const std::exception& failure);

}
