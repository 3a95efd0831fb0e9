/*
 * Carries enumerations across the Python border by their place in a table. The binder makes the
 * Python side from an EnumType, and the caster turns arguments and results of bound functions into
 * members and back, so an enumerator's number must equal its member's index in the table.
 */
#pragma once

#include "tarvik/record/enumeration.h"

#include <optional>
#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// Makes a real Python enumeration from the table: text members equal their text, integer members their number.
void bind_enumeration(py::module_& module, const EnumType& type);

template <Enumeration... E>
void bind_enumerations(py::module_& module)
{
    (bind_enumeration(module, enum_type(E{})), ...);
}

py::object member_object(const AnyMember& member);
std::optional<Value> member_value(py::handle object); // nothing for what is no member of a bound enumeration

}

namespace pybind11::detail {

template <tarvik::Enumeration E>
struct type_caster<E>
{
    PYBIND11_TYPE_CASTER(E, const_name("enum"));

    bool load(handle source, bool)
    {
        const tarvik::EnumType& type = enum_type(E{});
        // A member is looked up before plain text and numbers, so one of another enumeration is
        // refused even when its text would fit.
        tarvik::Value given = tarvik::python::member_value(source).value_or(tarvik::Value());
        if (auto* member = given.get_if<tarvik::AnyMember>()) {
            value = static_cast<E>(member->position);
            return member->type == &type;
        }
        if (!isinstance<str>(source) && !isinstance<int_>(source))
            return false;
        const auto* found = type.with_value(isinstance<str>(source) ? tarvik::Value(source.cast<std::string>())
                                                                    : tarvik::Value(source.cast<std::int64_t>()));
        // The distance from the table's start is the position: the third member gives 2.
        if (found)
            value = static_cast<E>(found - type.members.data());
        return found != nullptr;
    }
    static handle cast(E member, return_value_policy, handle)
    {
        return tarvik::python::member_object({&enum_type(member), static_cast<int>(member)}).release();
    }
};

}
