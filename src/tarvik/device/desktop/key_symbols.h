#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace tarvik {

// What an X11 keyboard may have on the key of this name, the usual first; empty for an unknown name.
std::vector<std::uint32_t> key_symbols(std::string_view name);

}
