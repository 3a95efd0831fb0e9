#pragma once

#include "editor/core/block/block_type_builder.h"

// What the families of blocks are based on, and the parameters that many of them share.
namespace tarvik::editor {

const BlockType& base_block();     // has the enable mode, "Run Action"
const BlockType& optional_block(); // may fail without failing the run: "Required success"

// How long to wait after an input: as the robot has it set, seconds, or not.
Parameter wait_parameter(std::string label = "Wait after");

// What stands in a parameter that holds a text; an empty text for null.
std::string text_in(const Block& block, const char* parameter);
// The same as its field shows it: scripts write an expression in another way than users.
std::string text_shown(const Block& block, const std::string& parameter);
std::string shortened(const std::string& text, std::size_t limit); // "..." stands for the rest
// For a parameter whose text is an expression over the scenario's variables.
Term expression_in(const Block& block, const char* parameter);
// Numbers and dates as texts, as the scenario's country writes them; in a sentence each of its values.
Term localised(Term value);
// The same for messages, which may show any value, such as a list.
Term text_for_readers(const std::string& code);

// The terms of some parameters, as arguments of the same names.
std::vector<Term::Argument> named(const Block& block, std::initializer_list<const char*> parameters);

}
