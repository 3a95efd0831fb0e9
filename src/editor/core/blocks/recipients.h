#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// Whom a mail goes to: addresses between semicolons, or an expression that gives such a text or a list.

std::vector<std::string>
validate_recipients(const std::string& text); // throws ValueError that names the bad ones

void check_recipients(const ParameterValue& value); // an expression is checked when it has its value
// A text that names no addresses gives one that nobody can have.
Term recipients(const ParameterValue& value);

}
