/*
 * Wraps the bytes of a .npy file in a BytesIO, so that numpy loads them without a file on disk.
 */
#include "editor/core/python/arrays.h"

#include "editor/core/python/object.h"

namespace tarvik::editor {

PyRef array_from_npy(const std::string& file)
{
    return python::in_script([&] {
        py::object stream = py::module_::import("io").attr("BytesIO")(py::bytes(file));
        return reference(py::module_::import("numpy").attr("load")(stream));
    });
}

}
