#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// Normalised patterns put these around what can match a sign or something else: each takes a blank only
// beside a sign. They stand in caches and logs, so they stay as they are.
constexpr std::string_view LEFT_SEPARATOR = R"((?(?= [^\w\s]| _) ))";
constexpr std::string_view RIGHT_SEPARATOR = R"((?(?<=[^\w\s]|_) ))";

// The same pattern without what the engine does not know: conditions on look-arounds, the flag "u", and an
// anchor as an alternative of a repeated group.
std::string in_engine_dialect(std::string_view pattern);

}
