#pragma once

#include "editor/core/python/interpreter.h"

namespace tarvik::editor {

// The interpreter can be started once in a program, so its tests share one.
inline void need_python()
{
    static const Interpreter interpreter;
}

}
