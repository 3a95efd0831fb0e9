#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// What the AI service writes arrives as plain data. Among it may stand values that a parameter can hold as
// they are, such as expressions and search objects.
Value typed(ParameterValue value);
const ParameterValue* typed_in(const Value& value); // null where it holds something else

// Builds what the service calls by a name, such as "Button" or "FindMethod", out of its arguments. Nothing is
// run or opened for it. A name that no value has becomes a text: "Pen(args=[1], kwargs={'a': 'b'})".
Value build_value(const std::string& type, const ValueList& args, const ValueMap& kwargs);

}
