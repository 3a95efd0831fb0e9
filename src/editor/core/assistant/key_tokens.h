#pragma once

#include "tarvik/record/value.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

// The keys that the AI service means, in whatever form it writes them: "Ctrl + Shift + X", "alt tab", a list
// of such texts. They come as the editor stores them: {"LEFT_CONTROL", "KEY_C"}. Empty when there is none,
// and nothing when one of them is no key.
std::optional<std::vector<std::string>> extract_keys(const Value& value);

}
