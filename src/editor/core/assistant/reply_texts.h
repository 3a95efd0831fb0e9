#pragma once

#include "editor/core/block/block.h"

#include <set>

// Where a field takes an expression, the AI service may write a text as people do: "Invoices are paid".
namespace tarvik::editor {

using VariableNames = std::set<std::string>;

// The variables that the block and those inside it set.
VariableNames names_set_by(Block& block);

// The expression that was meant. What is none is the text that it is, and so is a lone word that nobody
// knows.
std::string expression_meant_by(const std::string& written, const VariableNames& known);

// Gives such a field of a new value the expression that was meant by `written`, which it got as it came.
void mend_texts(const Parameter& parameter, const Value& written, ParameterValue& value,
                const VariableNames& known);

}
