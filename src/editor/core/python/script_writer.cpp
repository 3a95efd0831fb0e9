/*
 * Hands the collected parts of a scenario to the package's Python script module and returns the
 * text that it builds.
 */
#include "editor/core/python/script_writer.h"

#include "editor/core/python/object.h"

namespace tarvik::editor {

namespace {

py::object script_module()
{
    return py::module_::import("tarvik_editor.script");
}

}

std::string write_script(const ScriptParts& parts)
{
    return python::in_script([&] {
        py::list pictures;
        // A picture is a binary file, so it goes over as bytes: pybind11 would turn a std::string
        // into a Python str and fail where it isn't valid UTF-8.
        for (const auto& [name, file] : parts.pictures)
            pictures.append(py::make_tuple(name, py::bytes(file)));
        return py::cast<std::string>(script_module().attr("write_script")(
            parts.body, pictures, parts.code_modules, parts.animation_timeout, parts.implicit_wait_timeout,
            parts.robots, py::make_tuple(parts.locale_name, Value(parts.locale_formats)), parts.vault,
            parts.secrets, parts.vault_entries));
    });
}

std::string write_statements(const ScriptParts& parts)
{
    return python::in_script([&] {
        return py::cast<std::string>(script_module().attr("write_statements")(
            parts.body, parts.vault, parts.secrets, parts.vault_entries));
    });
}

}
