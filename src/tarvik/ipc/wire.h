#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

// How a Value travels between the processes of one run: plain data, secrets in the clear, and pictures.
// TypeError for what has no such form.
std::string to_wire(const Value& value);
Value from_wire(std::string_view bytes); // throws ValueError for damaged bytes

}
