#pragma once

#include "local_cloud/pixels/ink.h"

namespace tarvik::local_cloud {

// The line below a word that the spelling check doesn't know would be read as a part of its letters. Returns
// whether there was one.
bool erase_underlines(const FlatAreas& flat, const Ink& ink, std::vector<std::uint8_t>& drawn);

// The straight line below a link or a name, which may have gaps around the letters that reach below it.
void erase_straight_underlines(const FlatAreas& flat, std::vector<std::uint8_t>& drawn);

// The same where a wavy line touches the letters, so that only its colour tells it from them.
void erase_waves(const FlatAreas& flat, std::vector<std::uint8_t>& drawn);

}
