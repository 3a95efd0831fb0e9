#include "python/border/bind.h"

#include <gtest/gtest.h>
#include <pybind11/embed.h>

namespace tarvik::python {
namespace {

// A program with an interpreter of its own, as the editor is.
class Border : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        static py::scoped_interpreter interpreter;
        py::module_::import("sys").attr("path").attr("insert")(0, TARVIK_BUILT_PACKAGE);
    }

    py::module_ tarvik_ = py::module_::import("tarvik");
};

TEST_F(Border, SharesRecordsAndEnumerationsWithTheCompiledModule)
{
    py::object area = tarvik_.attr("Area")(1, 2, 30, 40);
    EXPECT_EQ(py::cast<Area>(area).width(), 29);
    EXPECT_TRUE(py::isinstance(to_python(from_python(area)), tarvik_.attr("Area")));
    EXPECT_TRUE(py::cast(LayoutAnchor::LEFT).is(tarvik_.attr("layout_anchor").attr("LEFT")));
}

TEST_F(Border, RaisesTheErrorsOfTheRuntime)
{
    py::cpp_function fails([] { throw ValidationError("Settings", {{"port", "too large"}}); });
    try {
        fails();
        FAIL();
    } catch (py::error_already_set& raised) {
        EXPECT_TRUE(raised.matches(PyExc_ValueError));
        EXPECT_EQ(py::cast<std::string>(raised.value().attr("subject")), "Settings");
    }
}

}
}
