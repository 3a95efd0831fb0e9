#pragma once

#include "tarvik/actions/signature.h"

#include <pybind11/pybind11.h>
#include <string>

namespace py = pybind11;

// Functions whose arguments the runtime lists itself.
namespace tarvik::python {

ValueList values_in(const py::args& arguments, std::size_t from = 0);
ValueMap values_in(const py::kwargs& arguments);

// Makes one that reads as if it were written in Python, see tarvik/_documentation.py. With an owner it is a
// method of that class.
py::object operation(py::object compiled, const Signature& signature, const std::string& doc,
                     const std::string& module, py::object owner = py::none());

}
