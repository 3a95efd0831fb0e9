#pragma once

#include "editor/core/python/variables.h"
#include "support/python.h"

#include <gtest/gtest.h>

namespace tarvik::editor {

// A test with variables, which its expressions may use.
class VariablesTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { need_python(); }

    void set(const char* name, const PyRef& value) { store.mapping().set_item(Value(name), value); }

    VariableDict store;
};

}
