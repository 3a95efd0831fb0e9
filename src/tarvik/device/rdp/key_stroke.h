#pragma once

#include <optional>

namespace tarvik {

// How a US keyboard writes a character; nothing when it cannot.
struct KeyStroke
{
    int code; // as RDPKeyboard has it
    bool is_shifted = false;
};

std::optional<KeyStroke> key_stroke(char32_t character);

}
