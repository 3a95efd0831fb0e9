#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// What the AI service sees of a value: plain data, "********" for a hidden text, the key of an entry of the
// vault, the text of an expression. A value that comes back looking the same brings nothing new.
Value seen(const ParameterValue& value);
inline const std::string HIDDEN = "********"; // of a hidden text

}
