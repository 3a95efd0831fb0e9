#pragma once

#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// One per folder of the runtime, in bind_<topic>.cpp; module.cpp calls them from the ground floor up.
void bind_base(py::module_& module);
void bind_constants(py::module_& module);

}
