#pragma once

#include "editor/core/values/parameter_value.h"

// The types of simple values. Each is one object, made when it is first asked for.
namespace tarvik::editor::values {

const ValueType& none();
const ValueType& text();
const ValueType& text_or_none();
const ValueType& integer();
const ValueType& real();
const ValueType& boolean();

// A text that was typed into a field with its hide switch on. It is kept in the project's vault at once;
// throws when the vault refuses it.
ParameterValue hidden_text(const Secret& text);
const ValueType& hidden_text();
// Such entries are not shown in lists of the vault.
inline const std::string HIDDEN_TEXT_KEY = "__hidden__";
// An entry of the project's vault.
const ValueType& vault_entry();

// The ordinary wait after an input, as the robot has it set.
const ValueType& implicit_wait();

// An expression over the scenario's variables: `$price * 2`.
const ValueType& variable();
ParameterValue variable(std::string expression, std::string prompt = {});
bool is_variable(const ParameterValue& value);
bool is_blank_expression(const ParameterValue& value); // which gives nothing, not even an empty text

}
