#pragma once

#include "editor/core/python/interpreter.h"
#include "editor/core/python/variables.h"

#include <gtest/gtest.h>

namespace tarvik::editor {

// A test with variables, which its expressions may use.
class VariablesTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { static Interpreter interpreter; }

    void set(const char* name, const PyRef& value) { store.mapping().set_item(Value(name), value); }

    VariableDict store;
};

}
