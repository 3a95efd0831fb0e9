#pragma once

#include "editor/core/expression/catalogue.h"
#include "editor/core/expression/completion.h"

namespace tarvik::editor {

// Rich text that explains a function and marks one of its arguments; -1 marks none.
QString function_hint(const FunctionDoc& function, int argument = -1);
QString function_hint(const Signature& function, int argument);

}
