#pragma once

#include <compare>
#include <string>

namespace tarvik::editor {

// What stored files call a class: {"tarvik_editor.actions.block", "ActionBlock"}. Files outlive versions, so
// these texts never change.
struct ClassKey
{
    std::string module;
    std::string name;

    auto operator<=>(const ClassKey&) const = default;
};

}
