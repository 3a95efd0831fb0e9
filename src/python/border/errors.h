#pragma once

#include "tarvik/base/errors.h"

#include <exception>
#include <functional>
#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// The runtime's errors arrive as the exception of the same name in tarvik.core.utils.exceptions, all others
// as the standard exception of their category.
void translate_errors(py::module_& module);

// What the runtime threw where a script let its exception pass, with all that Python does not know of it.
// Null for what the script raised itself.
std::exception_ptr origin_of(const std::exception& failure);
std::exception_ptr origin_of(py::handle exception);

// Sets attributes of one kind of error (`elements`, `status_code`...) on the Python exception.
void add_error_fields(std::function<void(const Error& error, py::object exception)> set);

}
