#include "editor/core/python/interpreter.h"

#include "editor/core/python/object.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"

#include <pybind11/embed.h>

namespace tarvik::editor {

namespace {

void add_path(const std::filesystem::path& folder)
{
    if (std::filesystem::exists(folder))
        py::module_::import("sys").attr("path").attr("insert")(0, folder.string());
}

// As Debian's own interpreter would start, whatever comes first on PATH, and without the current folder among
// the places of modules.
void start()
{
    PyConfig config;
    PyConfig_InitPythonConfig(&config);
    config.install_signal_handlers = 0; // they belong to the application
    config.safe_path = 1;
    config.parse_argv = 0;
    PyStatus status = PyConfig_SetBytesString(&config, &config.program_name, TARVIK_PYTHON);
    if (!PyStatus_Exception(status))
        status = Py_InitializeFromConfig(&config);
    PyConfig_Clear(&config);
    if (PyStatus_Exception(status))
        throw RuntimeError(std::string("Python doesn't start: ") + (status.err_msg ? status.err_msg : ""));
}

}

Interpreter::Interpreter()
{
    start();
    add_path(library_folder() / "python3.11" / "dist-packages");
    add_path(resource_folder() / "editor" / "python");
    py::module_::import("tarvik");
    main_thread_ = PyEval_SaveThread();
}

Interpreter::~Interpreter()
{
    PyEval_RestoreThread(static_cast<PyThreadState*>(main_thread_));
    py::finalize_interpreter();
}

}
