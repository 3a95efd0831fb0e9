#pragma once

#include "local_cloud/pixels/flat_areas.h"

#include <cstdint>

namespace tarvik::local_cloud {

// Takes dotted and dashed frames out of the areas that are drawn. They run around what has the focus or was
// copied, closer to its text than other letters stand.
void erase_dotted_lines(const FlatAreas& flat, std::vector<std::uint8_t>& drawn);

}
