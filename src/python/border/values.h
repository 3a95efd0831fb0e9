#pragma once

#include "tarvik/record/value.h"

#include <pybind11/pybind11.h>
#include <pybind11/stl.h>
#include <typeindex>

namespace py = pybind11;

namespace tarvik::python {

// The one road between Python objects and the runtime's values. Everything that is bound uses it.
py::object to_python(const Value& value);
Value from_python(py::handle object);   // throws TypeError for what no value can hold
std::string text_of(py::handle object); // as str() gives it, with "?" for what UTF-8 can't hold

// What a Python module holds, looked up once. A static variable would not do: whoever waits for it keeps the
// interpreter's lock, which the import needs.
const py::object& imported(const char* module, const char* name);

// How an opaque object (a picture...) looks in Python. `from` gives false where the object is none of its
// kind.
struct ObjectForm
{
    std::function<py::object(const Opaque&)> to;
    std::function<bool(py::handle, Value&)> from;
};
void register_object_form(std::type_index type, ObjectForm form);

}

namespace pybind11::detail {

template <>
struct type_caster<tarvik::Value>
{
    PYBIND11_TYPE_CASTER(tarvik::Value, const_name("object"));

    bool load(handle source, bool)
    {
        value = tarvik::python::from_python(source);
        return true;
    }
    static handle cast(const tarvik::Value& source, return_value_policy, handle)
    {
        return tarvik::python::to_python(source).release();
    }
};

// Types that a Value holds cross through it.
template <class T>
struct held_by_value_caster
{
    PYBIND11_TYPE_CASTER(T, const_name("object"));

    bool load(handle source, bool)
    {
        tarvik::Value held = tarvik::python::from_python(source);
        if (auto* found = held.get_if<T>())
            value = *found;
        return held.get_if<T>() != nullptr;
    }
    static handle cast(const T& source, return_value_policy, handle)
    {
        return tarvik::python::to_python(tarvik::Value(source)).release();
    }
};

template <>
struct type_caster<tarvik::Date> : held_by_value_caster<tarvik::Date>
{
};
template <>
struct type_caster<tarvik::DateTime> : held_by_value_caster<tarvik::DateTime>
{
};
template <>
struct type_caster<tarvik::Duration> : held_by_value_caster<tarvik::Duration>
{
};
template <>
struct type_caster<tarvik::Decimal> : held_by_value_caster<tarvik::Decimal>
{
};
template <>
struct type_caster<tarvik::TimeZone> : held_by_value_caster<tarvik::TimeZone>
{
};
template <>
struct type_caster<tarvik::ValueMap> : held_by_value_caster<tarvik::ValueMap>
{
};

}
