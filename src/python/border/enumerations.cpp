/*
 * Makes Python classes out of the C++ descriptions of enumerations and translates members between
 * the two sides. Each bind function builds its class from the same list of names and values and
 * records it in one shared table, which the translating functions then search. There are three
 * kinds: plain enumerations, whose member objects are kept one by one, and flags and chains, whose
 * objects are made when needed. A type has to be bound before its flags or chains can be made.
 */
#include "python/border/enumerations.h"

#include "python/border/values.h"
#include "tarvik/base/errors.h"

#include <pybind11/stl.h>
#include <unordered_map>

namespace tarvik::python {

namespace {

// `known` is keyed by bare addresses and owns nothing. The references in `members` keep those
// objects alive, so no address can pass to another object.
struct Bound
{
    std::unordered_map<const EnumType*, py::object> classes;
    std::unordered_map<const EnumType*, std::vector<py::object>> members;
    std::unordered_map<PyObject*, AnyMember> known;
};

Bound& bound()
{
    static auto* bound = new Bound; // the interpreter ends before static destruction
    return *bound;
}

// Second names come behind all members: the first name of a value is the member's own.
py::object entries_of(const EnumType& type)
{
    py::list entries;
    for (const auto& member : type.members)
        entries.append(py::make_tuple(member.name, to_python(member.value)));
    for (const auto& [alias, name] : type.aliases)
        entries.append(py::make_tuple(alias, to_python(type.with_name(name)->value)));
    return entries;
}

// Shared end of all three bind functions: writes the help text, such as "One of A, B.", and
// records the class in the table and on the module.
void add(py::module_& module, const EnumType& type, py::object created)
{
    std::string names;
    for (const auto& member : type.members)
        names += (names.empty() ? "" : ", ") + member.name;
    created.attr("__doc__") = "One of " + names + ".";
    bound().classes[&type] = created;
    module.attr(type.name.c_str()) = created;
}

py::object class_of(const EnumType& type)
{
    auto found = bound().classes.find(&type);
    if (found == bound().classes.end())
        throw TypeError(type.name + " has no class in Python.");
    return found->second;
}

}

void bind_enumeration(py::module_& module, const EnumType& type, bool equals_number)
{
    // The first member speaks for the whole type, so the type must have at least one.
    bool numbers = equals_number && type.members.front().value.is(Value::Kind::integer);
    py::dict options;
    options["module"] = module.attr("__name__"); // where pickle looks for it
    // With str mixed in, a member equals its text.
    if (type.is_text)
        options["type"] = py::type::of(py::str(""));
    py::object created = py::module_::import("enum").attr(numbers ? "IntEnum" : "Enum")(
        type.name, entries_of(type), **options);
    auto& members = bound().members[&type];
    for (const auto& member : type.members) {
        members.push_back(created.attr(member.name.c_str()));
        // Python makes two names with equal values one object. try_emplace then keeps the position
        // of the first.
        bound().known.try_emplace(members.back().ptr(),
                                  AnyMember{&type, static_cast<int>(members.size() - 1)});
    }
    add(module, type, created);
}

void bind_flags(py::module_& module, const EnumType& type)
{
    py::object base = py::module_::import("tarvik.core.utils.cumulative_enum").attr("CumulativeFlag");
    add(module, type, base(type.name, entries_of(type), py::arg("module") = module.attr("__name__")));
}

void bind_chain(py::module_& module, const EnumType& type)
{
    py::object base = py::module_::import("tarvik.core.utils.cumulative_enum").attr("CumulativeEnum");
    py::dict body(entries_of(type));
    body["__module__"] = module.attr("__name__");
    body["__slots__"] = py::tuple();
    // Calls the metaclass directly, as a class statement would, with name, bases and body.
    add(module, type, py::type::of(base)(type.name, py::make_tuple(base), body));
}

// Tries the stored member first, then a chain of that single name. A type without a class falls
// back to its bare value.
py::object member_object(const AnyMember& member)
{
    if (auto found = bound().members.find(member.type); found != bound().members.end())
        return found->second.at(static_cast<std::size_t>(member.position));
    if (bound().classes.contains(member.type))
        return chain_object(*member.type, {member_at(*member.type, member.position).name});
    return to_python(member.value());
}

// Looks the object up by identity, so a number or text that merely equals a member gives nothing.
std::optional<Value> member_value(py::handle object)
{
    auto found = bound().known.find(object.ptr());
    return found == bound().known.end() ? std::nullopt : std::optional(Value(found->second));
}

py::object flags_object(const EnumType& type, int flags)
{
    return class_of(type)(flags);
}

// An object of another class gives nothing, but a type that was never bound raises a TypeError in
// class_of.
std::optional<int> flags_in(const EnumType& type, py::handle object)
{
    if (!py::isinstance(object, class_of(type)))
        return {};
    return py::cast<int>(object.attr("value"));
}

py::object chain_object(const EnumType& type, const std::vector<std::string>& names)
{
    py::list values;
    for (const std::string& name : names)
        values.append(to_python(type.with_name(name)->value));
    return class_of(type)(values);
}

std::optional<std::vector<std::string>> chain_in(const EnumType& type, py::handle object)
{
    auto found = bound().classes.find(&type);
    // Plain enumerations are turned away here, since only they have entries in `members`. Unlike
    // flags_in, an unbound type gives nothing and raises no error.
    if (found == bound().classes.end() || bound().members.contains(&type) ||
        !py::isinstance(object, found->second))
        return {};
    return py::cast<std::vector<std::string>>(object.attr("name"));
}

}
