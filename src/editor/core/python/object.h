#pragma once

// For the files of this folder only: everybody else uses a PyRef.
#include "editor/core/python/reference.h"
#include "python/border/bind.h"
#include "python/border/scripts.h"

namespace tarvik::editor {

struct PyRef::Object
{
    python::Kept kept;
};

PyRef reference(py::object object); // under the interpreter's lock

inline py::object object_of(const PyRef& reference) // under the interpreter's lock
{
    return reference.object().kept.get();
}

}
