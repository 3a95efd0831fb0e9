#pragma once

// Every file that binds needs every caster, or the same type would cross the border in two ways.
#include "python/border/add_method.h"
#include "python/border/enumerations.h"
#include "python/border/pictures.h"
#include "python/border/record_class.h"
#include "python/border/records.h"
#include "python/border/search_targets.h"
#include "python/border/values.h"

#include <pybind11/functional.h>
#include <pybind11/stl/filesystem.h>

namespace py = pybind11;

namespace tarvik::python {

// An object that never changes is its own copy.
inline void copy_as_itself(py::object type)
{
    for (const char* name : {"__copy__", "__deepcopy__"})
        add_method(type, name, [](py::object self, const py::args&) { return self; });
}

// The last step of every module: its functions and classes get the signatures and texts that `help` prints.
inline void document(py::module_& module)
{
    py::module_::import("tarvik._documentation").attr("document")(module);
}

}
