#pragma once

#include "tarvik/geometry/bound_box.h"

#include <string>

namespace tarvik {

// With this note a text layer tells of a word whether a blank stands before it.
inline constexpr const char* FOLLOWS_BLANK = "follows_blank";

// The text as it stands on the page: "jan@example.com", where `text` has a blank on both sides of each sign.
// The places of its words tell where there is none.
std::string plain_text(const BoundBox& box);

}
