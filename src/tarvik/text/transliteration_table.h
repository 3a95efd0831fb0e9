#pragma once

#include <cstdint>

namespace tarvik {

// Made by make_transliteration_table.py while the runtime is built.
extern const char ASCII_FORMS[];                // one behind the other, each ended by NUL
extern const std::uint16_t ASCII_FORM_PLACES[]; // where the form of U+0080 + i starts

}
