/*
 * Embeds a Python interpreter in a C++ program and checks what passes between that program and the
 * compiled tarvik module: records, enumerations and errors. A last test runs in a child process
 * and checks that warnings and sleeps still work when the interpreter has ended.
 */
#include "python/border/bind.h"
#include "tarvik/base/host.h"
#include "tarvik/base/sleep.h"

#include <gtest/gtest.h>
#include <iostream>
#include <pybind11/embed.h>
#include <unistd.h>

namespace tarvik::python {
namespace {

// A program with an interpreter of its own, as the editor is.
class Border : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        // The interpreter is static, so it starts once for the suite and lives until the process
        // ends. The built package goes to the front of the path, before another tarvik that may be
        // installed.
        static py::scoped_interpreter interpreter;
        py::module_::import("sys").attr("path").attr("insert")(0, TARVIK_BUILT_PACKAGE);
    }

    // Fixture objects are made after SetUpTestSuite, so the interpreter already runs when this
    // import happens.
    py::module_ tarvik_ = py::module_::import("tarvik");
};

TEST_F(Border, SharesRecordsAndEnumerationsWithTheCompiledModule)
{
    py::object area = tarvik_.attr("Area")(1, 2, 30, 40);
    EXPECT_EQ(py::cast<Area>(area).width(), 29);
    EXPECT_TRUE(py::isinstance(to_python(from_python(area)), tarvik_.attr("Area")));
    // Identity is checked and not mere equality: C++ must hand out the very member that the module
    // holds.
    EXPECT_TRUE(py::cast(LayoutAnchor::LEFT).is(tarvik_.attr("layout_anchor").attr("LEFT")));
}

TEST_F(Border, RaisesTheErrorsOfTheRuntime)
{
    py::cpp_function fails([] { throw ValidationError("Settings", {{"port", "too large"}}); });
    try {
        fails();
        FAIL();
    } catch (py::error_already_set& raised) {
        // In Python the error can be caught as a ValueError and still carries its subject.
        EXPECT_TRUE(raised.matches(PyExc_ValueError));
        EXPECT_EQ(py::cast<std::string>(raised.value().attr("subject")), "Settings");
    }
}

struct EditorHost : Host
{
    void warn(WarningKind, const std::string& message) const override { std::cerr << "editor: " << message; }
};

void warn_after_the_end_of_python()
{
    // The host is set before Python starts, and it has to be the one in use again when the inner
    // scope has ended the interpreter.
    set_host(std::make_unique<EditorHost>());
    {
        py::scoped_interpreter interpreter;
        py::module_::import("sys").attr("path").attr("insert")(0, TARVIK_BUILT_PACKAGE);
        py::module_::import("tarvik");
    }
    warn("late");
    tarvik_sleep(0.001);
    // Leaves at once, without exit handlers or destructors of static objects, so the test covers
    // only the calls above.
    _exit(0);
}

TEST(EndOfPython, GivesTheFormerHostBack)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a process of its own: Python starts only once
    EXPECT_EXIT(warn_after_the_end_of_python(), testing::ExitedWithCode(0), "editor: late");
}

}
}
