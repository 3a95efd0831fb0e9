/*
 * Lets the runtime reach the interpreter through the Host interface: install_host hands over one
 * PythonHost, whose methods then call Python's own modules. Each takes the interpreter lock first,
 * because the runtime may call from code that has released it.
 */
#include "host.h"

#include "tarvik/base/host.h"

#include <pybind11/functional.h>
#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

namespace {

class PythonHost final : public Host
{
public:
    std::string script_name() const override
    {
        py::gil_scoped_acquire lock;
        py::list arguments = py::module_::import("sys").attr("argv");
        if (arguments.empty())
            return "";
        // "/jobs/run.py" gives "run.py".
        return py::cast<std::string>(py::module_::import("os.path").attr("basename")(arguments[0]));
    }

    std::string interpreter_version() const override
    {
        py::gil_scoped_acquire lock;
        return py::cast<std::string>(py::module_::import("platform").attr("python_version")());
    }

    // The warning names the script's line, not one of the package's own. A filter that turns warnings into
    // errors raises here, as for any other Python code.
    void warn(WarningKind kind, const std::string& message) const override
    {
        py::gil_scoped_acquire lock;
        PyObject* category = kind == WarningKind::deprecation ? PyExc_DeprecationWarning : PyExc_UserWarning;
        // A nonzero answer means that a Python exception is already set, and the throw carries it
        // on.
        if (PyErr_WarnEx(category, message.c_str(), 1) != 0)
            throw py::error_already_set();
    }

    void at_exit(std::function<void()> action) const override
    {
        py::gil_scoped_acquire lock;
        py::module_::import("atexit").attr("register")(py::cpp_function([action] {
            // The interpreter calls this with the lock held; letting it go keeps an action that
            // waits for another thread from blocking that thread.
            py::gil_scoped_release unlocked;
            action();
        }));
    }
};

}

void install_host()
{
    set_host(std::make_unique<PythonHost>());
}

}
