#pragma once

#include <string_view>

// The editor stands beside the programs that its robots work, but is no part of their screen.
namespace tarvik {

inline constexpr const char* BESIDE_EDITOR_KEY = "TARVIK_BESIDE_EDITOR"; // in the environment of these robots
inline constexpr std::string_view EDITOR_WINDOW = "_TARVIK_EDITOR";      // a property of each of its windows
inline constexpr int HIDDEN_GREY = 128; // red, green and blue of what robots see in their place

}
