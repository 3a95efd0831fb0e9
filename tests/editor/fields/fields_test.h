/*
 * Calls need_python() once, before the first test of the suite.
 */
#pragma once

#include "support/python.h"

#include <gmock/gmock.h>

class Fields : public testing::Test
{
protected:
    static void SetUpTestSuite() { tarvik::editor::need_python(); }
};
