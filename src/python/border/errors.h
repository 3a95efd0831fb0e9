#pragma once

#include "tarvik/base/errors.h"

#include <functional>
#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// The runtime's errors arrive as the exception of the same name in tarvik.core.utils.exceptions, all others
// as the standard exception of their category.
void translate_errors();

// Sets attributes of one kind of error (`elements`, `status_code`...) on the Python exception.
void add_error_fields(std::function<void(const Error& error, py::object exception)> set);

}
