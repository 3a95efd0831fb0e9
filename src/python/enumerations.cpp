/*
 * Builds Python enumerations from the runtime's EnumType descriptions and translates members both
 * ways. bind_enumeration fills the two tables behind bound(); member_object goes from type and
 * position to the Python object, and member_value from the object back to type and position.
 */
#include "enumerations.h"

#include "tarvik/base/errors.h"
#include "values.h"

#include <unordered_map>
#include <vector>

namespace tarvik::python {

namespace {

struct Bound
{
    // In order of position. These references also keep the objects alive whose bare addresses are
    // the keys of `known`.
    std::unordered_map<const EnumType*, std::vector<py::object>> members;
    std::unordered_map<PyObject*, AnyMember> known;
};

Bound& bound()
{
    static auto* bound = new Bound; // the interpreter ends before static destruction
    return *bound;
}

}

void bind_enumeration(py::module_& module, const EnumType& type)
{
    // The first member decides for the whole type, so there must be at least one: front() of an
    // empty list is undefined.
    bool numbers = type.members.front().value.is(Value::Kind::integer);
    py::module_ standard = py::module_::import("enum");
    py::list entries;
    for (const auto& member : type.members)
        entries.append(py::make_tuple(member.name, to_python(member.value)));
    py::dict options;
    options["module"] = "tarvik";
    if (type.is_text())
        options["type"] = py::type::of(py::str(""));
    py::object created = standard.attr(numbers ? "IntEnum" : "Enum")(type.name, entries, **options);

    auto& members = bound().members[&type];
    for (const auto& member : type.members) {
        // With A = 1 and B = 1, positions 0 and 1 both hold the object A, and `known` leads from
        // it to position 0.
        members.push_back(created.attr(member.name.c_str()));
        // Two names of one value are one member in Python; the first name counts.
        bound().known.try_emplace(members.back().ptr(), AnyMember{&type, static_cast<int>(members.size() - 1)});
    }
    module.attr(type.name.c_str()) = created;
}

py::object member_object(const AnyMember& member)
{
    auto found = bound().members.find(member.type);
    // A type that was not bound gives the plain value instead of a member.
    if (found == bound().members.end())
        return to_python(member.value());
    return found->second.at(static_cast<std::size_t>(member.position));
}

std::optional<Value> member_value(py::handle object)
{
    // Looks for the same object, not an equal one: a plain 1 is not taken for an IntEnum member
    // that equals 1.
    auto found = bound().known.find(object.ptr());
    return found == bound().known.end() ? std::nullopt : std::optional(Value(found->second));
}

}
