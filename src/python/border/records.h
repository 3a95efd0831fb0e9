#pragma once

#include "python/border/type_label.h"
#include "python/border/values.h"
#include "tarvik/record/record.h"

#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

// Makes the Python class of a record from its table: construction from keywords, attributes,
// model_validate, model_validate_json, model_dump, model_dump_json, model_copy, ==, hash and repr.
py::object bind_record(py::module_& module, const RecordType& type);

// Fields that a constructor call may give without their names, in this order.
void set_positional(const RecordType& type, std::vector<std::string> names);

template <RecordStruct... T>
void bind_records(py::module_& module)
{
    (bind_record(module, T::record_type()), ...);
}

py::object record_object(const AnyRecord& record); // shares the record
const AnyRecord* record_in(py::handle object);     // null for what is no record
void require_original(py::handle record);          // throws for a copy, on which a change would be lost

// A record stands for its bases too; they are its first part.
inline bool is_a(const RecordType& type, const RecordType& wanted)
{
    return &type == &wanted || (type.base() && is_a(*type.base(), wanted));
}

}

namespace pybind11::detail {

template <tarvik::RecordStruct T>
struct type_caster<T>
{
    PYBIND11_TYPE_CASTER(T, tarvik::python::type_label<T>());

    bool load(handle source, bool)
    {
        const tarvik::AnyRecord* record = tarvik::python::record_in(source);
        if (!record || !tarvik::python::is_a(*record->type, T::record_type()))
            return false;
        value = *static_cast<const T*>(record->object.get());
        return true;
    }
    static handle cast(T source, return_value_policy, handle)
    {
        return tarvik::python::record_object(tarvik::any_record(std::make_shared<T>(std::move(source))))
            .release();
    }
};

// Shares the record, so that both sides see its changes.
template <tarvik::RecordStruct T>
struct type_caster<std::shared_ptr<T>>
{
    PYBIND11_TYPE_CASTER(std::shared_ptr<T>, tarvik::python::type_label<T>());

    bool load(handle source, bool)
    {
        value.reset();
        if (source.is_none())
            return true;
        const tarvik::AnyRecord* record = tarvik::python::record_in(source);
        if (!record || record->type != &std::remove_const_t<T>::record_type())
            return false;
        value = std::static_pointer_cast<T>(record->object);
        return true;
    }
    static handle cast(const std::shared_ptr<T>& source, return_value_policy, handle)
    {
        if (!source)
            return none().release();
        return tarvik::python::record_object({&T::record_type(), source}).release();
    }
};

}
