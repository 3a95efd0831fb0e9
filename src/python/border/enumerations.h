#pragma once

#include "python/border/type_label.h"
#include "tarvik/record/cumulative.h"
#include "tarvik/record/enumeration.h"

#include <optional>
#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// Makes a real Python enumeration from the table; text members equal their text, integer members their
// number unless that means nothing.
void bind_enumeration(py::module_& module, const EnumType& type, bool equals_number = true);
// The same for members that scripts chain: `FindMethod.EQUAL.EXCLUSIVE`, `BaseKey.LEFT_CONTROL.KEY_C`.
void bind_flags(py::module_& module, const EnumType& type);
void bind_chain(py::module_& module, const EnumType& type);

template <Enumeration... E>
void bind_enumerations(py::module_& module)
{
    (bind_enumeration(module, enum_type(E{})), ...);
}

py::object member_object(const AnyMember& member);
std::optional<Value> member_value(py::handle object); // nothing for what is no member of a bound enumeration

py::object flags_object(const EnumType& type, int flags);
std::optional<int> flags_in(const EnumType& type, py::handle object);
py::object chain_object(const EnumType& type, const std::vector<std::string>& names);
std::optional<std::vector<std::string>> chain_in(const EnumType& type, py::handle object);

}

namespace pybind11::detail {

template <tarvik::Enumeration E>
struct type_caster<E>
{
    PYBIND11_TYPE_CASTER(E, tarvik::python::type_label<E>());

    bool load(handle source, bool)
    {
        const tarvik::EnumType& type = enum_type(E{});
        tarvik::Value given = tarvik::python::member_value(source).value_or(tarvik::Value());
        if (auto* member = given.get_if<tarvik::AnyMember>()) {
            value = static_cast<E>(member->position);
            return member->type == &type;
        }
        if (auto names = tarvik::python::chain_in(type, source)) {
            if (names->size() == 1)
                value = *tarvik::CumulativeEnum<E>::from_names(*names).begin();
            return names->size() == 1;
        }
        if (!isinstance<str>(source) && !isinstance<int_>(source))
            return false;
        const auto* found =
            type.with_value(isinstance<str>(source) ? tarvik::Value(source.cast<std::string>())
                                                    : tarvik::Value(source.cast<std::int64_t>()));
        if (found)
            value = static_cast<E>(found - type.members.data());
        return found != nullptr;
    }
    static handle cast(E member, return_value_policy, handle)
    {
        return tarvik::python::member_object({&enum_type(member), static_cast<int>(member)}).release();
    }
};

template <tarvik::CumulativeFlag F>
struct type_caster<F>
{
    PYBIND11_TYPE_CASTER(F, tarvik::python::type_label<F>());

    bool load(handle source, bool)
    {
        auto flags = tarvik::python::flags_in(flag_type(F{}), source);
        value = static_cast<F>(flags.value_or(0));
        return flags.has_value();
    }
    static handle cast(F flags, return_value_policy, handle)
    {
        return tarvik::python::flags_object(flag_type(flags), static_cast<int>(flags)).release();
    }
};

template <tarvik::Enumeration E>
struct type_caster<tarvik::CumulativeEnum<E>>
{
    PYBIND11_TYPE_CASTER(tarvik::CumulativeEnum<E>, tarvik::python::type_label<E>());

    bool load(handle source, bool)
    {
        auto names = tarvik::python::chain_in(enum_type(E{}), source);
        if (names)
            value = tarvik::CumulativeEnum<E>::from_names(*names);
        return names.has_value();
    }
    static handle cast(const tarvik::CumulativeEnum<E>& chain, return_value_policy, handle)
    {
        return tarvik::python::chain_object(enum_type(E{}), chain.names()).release();
    }
};

}
