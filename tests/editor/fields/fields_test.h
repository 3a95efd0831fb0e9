#pragma once

#include "editor/core/python/interpreter.h"

#include <gmock/gmock.h>

class Fields : public testing::Test
{
protected:
    static void SetUpTestSuite() { static tarvik::editor::Interpreter interpreter; }
};
