#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <functional>
#include <string>

namespace tarvik {

// Whether the element is surely a field of one line, where a line break is an Enter: it may press a button or
// lead to another field, and what follows it goes there.
bool is_one_line(const BoundBox& element);

// An Enter in such a field, on a target that can only be looked at.
struct EnterInField
{
    BoundBox field; // afterwards at its new place
    Screen before;  // the key
    std::function<Screen()> look;
    std::function<bool()> is_busy = [] { return false; }; // the target, with the key
};

// What the Enter has done that keeps the rest of a text from going on there; empty where the field still
// stands at its place, as one that takes an entry after the other does, and one that leads to the next.
std::string wait_for_enter(EnterInField& enter);

// The ways in which a line break can end the input of a text, as `BaseDevice::end_line` tells them.
namespace line_break {
inline constexpr const char* HAS_LEFT = "has led away from the field";
inline constexpr const char* HAS_NO_EFFECT = "has changed nothing, because the field takes one line only";
inline constexpr const char* WOULD_SEND = "would have sent the form";
}

}
