#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// What an argument means. One name means the same in every operation of a robot.
std::string argument_doc(std::string_view name);

}
