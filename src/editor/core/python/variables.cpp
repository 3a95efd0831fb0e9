/*
 * Connects the editor with the Python modules that keep, show and write variables. VariableDict
 * owns a Python mapping whose changes come back as a Qt signal, while the free functions work on
 * any value or mapping given to them. Some build their Python objects with pybind11 inside
 * in_script, the others go through PyRef calls. Results are turned into plain structs that hold
 * references to the Python values.
 */
#include "editor/core/python/variables.h"

#include "editor/core/python/object.h"

namespace tarvik::editor {

using python::in_script;

VariableDict::VariableDict(QObject* parent) : QObject(parent)
{
    in_script([&] {
        py::cpp_function changed([this] { Q_EMIT data_changed(); }, python::unlocked());
        mapping_ = reference(py::module_::import("tarvik_editor.variables").attr("VariableDict")(changed));
    });
}

// The callback given to the mapping captures this. An empty function takes its place, or a later
// change would emit a signal of a destroyed object.
VariableDict::~VariableDict()
{
    // A script may keep the mapping.
    in_script([&] { object_of(mapping_).attr("changed") = py::cpp_function([] {}); });
}

std::vector<VariableRow> variable_rows(const PyRef& value, const std::optional<std::string>& path)
{
    return in_script([&] {
        std::vector<VariableRow> rows;
        py::object found =
            py::module_::import("tarvik_editor.variables").attr("rows")(object_of(value), py::cast(path));
        // Each row is a tuple of eight columns in a fixed order: the value, five texts, two flags.
        // A change of the order in Python must be made here too.
        for (py::handle item : found) {
            auto row = py::reinterpret_borrow<py::tuple>(item);
            auto text = [&](int column) { return python::from_python(row[column]).as_text(); };
            rows.push_back({.value = reference(row[0]),
                            .key = text(1),
                            .type = text(2),
                            .text = text(3),
                            .path = text(4),
                            .icon = text(5),
                            .is_iterable = py::cast<bool>(row[6]),
                            .may_have_children = py::cast<bool>(row[7])});
        }
        return rows;
    });
}

PyRef vault_variable(const std::string& key, std::function<Secret()> read)
{
    return in_script([&] {
        // Nothing is read here: the callable owns the reader and runs it when Python calls it.
        py::cpp_function value([read = std::move(read)] { return Value(read()); }, python::unlocked());
        return reference(py::module_::import("tarvik_editor.variables").attr("VaultSecretValue")(key, value));
    });
}

PyRef get_by_path(const PyRef& variables, const std::string& path)
{
    return PyRef::imported("tarvik_editor.variables", "get_by_path").call({variables, Value(path)});
}

void set_by_path(const PyRef& variables, const std::string& path, const PyRef& value)
{
    PyRef::imported("tarvik_editor.variables", "set_by_path").call({variables, Value(path), value});
}

std::string variables_text(const NamedValues& variables)
{
    std::vector<PyRef> lines;
    for (const auto& [name, value] : variables)
        lines.push_back(list_of({Value(name), value}));
    return PyRef::imported("tarvik_editor.variables_text", "write").call({list_of(lines)}).text();
}

ReadVariables read_variables_text(const std::string& text)
{
    const PyRef found = PyRef::imported("tarvik_editor.variables_text", "read").call({Value(text)});
    ReadVariables read;
    PyRef item;
    // The answer has two parts: at 0 the pairs of name and value, at 1 the names that failed.
    for (PyIteration values(found[Value(0)]); values.next(item);)
        read.values.emplace_back(item[Value(0)].text(), item[Value(1)]);
    for (PyIteration failed(found[Value(1)]); failed.next(item);)
        read.failed.push_back(item.text());
    return read;
}

}
