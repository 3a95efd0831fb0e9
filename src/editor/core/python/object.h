#pragma once

// For the files of this folder only: everybody else uses a PyRef.
#include "editor/core/python/reference.h"
#include "python/border/bind.h"
#include "python/border/scripts.h"

#include <functional>
#include <optional>

namespace tarvik::editor {

struct PyRef::Object
{
    mutable std::optional<python::Kept> kept;
    mutable std::function<py::object()> make; // as long as nobody has needed it
};

PyRef reference(py::object object);                   // under the interpreter's lock
PyRef reference_to(std::function<py::object()> make); // without it: what is made with the first use

py::object object_of(const PyRef& reference); // under the interpreter's lock

}
