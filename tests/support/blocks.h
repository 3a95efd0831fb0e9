/*
 * Builds blocks for tests from a class name, plain values and child blocks, with a shortcut for
 * titled sections.
 */
#pragma once

#include "editor/core/blocks/families.h"

namespace tarvik::editor {

// The block of this class with values for some of its parameters.
inline BlockPtr block(const std::string& name, const std::vector<std::pair<std::string, Value>>& values = {},
                      std::vector<BlockPtr> children = {})
{
    ParameterValues set;
    for (const auto& [parameter, value] : values)
        set.set(parameter, wrap_value(value));
    // Compares the name with the one in each type's key; it must be that of a class in
    // block_types().
    const auto type = std::ranges::find(block_types(), name, [](auto* type) { return type->key.name; });
    return Block::create(**type, std::move(set), std::move(children));
}

inline BlockPtr section(const std::string& title, std::vector<BlockPtr> children = {})
{
    return block("Section", {{"title", title}}, std::move(children));
}

}
