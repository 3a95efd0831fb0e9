#pragma once

#include "editor/core/block/block.h"

#include <functional>
#include <string>
#include <vector>

namespace tarvik::editor {

// A secret that this machine doesn't have, and the blocks that can't do without it.
struct MissingSecret
{
    UsedSecret secret;
    std::vector<Block*> blocks;

    std::string name() const;    // "door", or the field of the block in which a hidden text was typed
    std::string problem() const; // as the run tells it for each of its blocks
};

// `entries` are those of the project's vault that expressions may name; `is_set` tells whether one of them is
// an ordinary variable by now.
std::vector<MissingSecret> missing_secrets(const std::vector<Block*>& blocks,
                                           const std::vector<std::string>& entries,
                                           const std::function<bool(const std::string&)>& is_set);

// What a run asks its user for: a list of {"key", "name", "is_account"}. True means that they are in the
// vault by now, or some of them.
inline constexpr const char* SECRETS_REQUEST = "secrets";
Value described(const std::vector<MissingSecret>& missing);

}
