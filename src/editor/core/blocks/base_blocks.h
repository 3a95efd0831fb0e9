#pragma once

#include "editor/core/blocks/block_type_builder.h"

// What the families of blocks are based on, and the parameters that many of them share.
namespace tarvik::editor {

const BlockType& base_block();     // has the enable mode, "Run Action"
const BlockType& optional_block(); // may fail without failing the run: "Required success"

// How long to wait after an input: as the robot has it set, seconds, or not.
Parameter wait_parameter(std::string label = "Wait after");

// The terms of some parameters, as arguments of the same names.
std::vector<Term::Argument> named(const Block& block, std::initializer_list<const char*> parameters);

}
