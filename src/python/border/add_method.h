#pragma once

#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// Adds a method to a class that exists already. The function takes the object first.
template <class Function, class... Extra>
void add_method(py::object type, const char* name, Function&& function, const Extra&... extra)
{
    type.attr(name) =
        py::cpp_function(std::forward<Function>(function), py::name(name), py::is_method(type), extra...);
}

}
