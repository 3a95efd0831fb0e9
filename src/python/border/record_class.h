#pragma once

#include "python/border/add_method.h"
#include "python/border/records.h"

#include <string>
#include <utility>

namespace tarvik::python {

// The Python class of a record that does more than hold data:
//
//   RecordClass<Area>(module).positional({"x_min", "y_min", "x_max", "y_max"})
//       .property("width", &Area::width)
//       .def("translate", &Area::translate, py::arg("dx"), py::arg("dy"));
//
// Functions that are no members take the record as a `T&` first, in place, not as a copy.
template <RecordStruct T>
class RecordClass
{
public:
    explicit RecordClass(py::module_& module) : class_(bind_record(module, T::record_type())) {}

    // Fields that a call may give without their names.
    RecordClass& positional(std::vector<std::string> names)
    {
        set_positional(T::record_type(), std::move(names));
        return *this;
    }

    template <class Function, class... Extra>
    RecordClass& def(const char* name, Function function, const Extra&... extra)
    {
        add_method(class_, name, in_place(function), extra...);
        return *this;
    }

    template <class Function>
    RecordClass& property(const char* name, Function function, const char* doc = "")
    {
        py::object builtin = py::module_::import("builtins").attr("property");
        class_.attr(name) =
            builtin(py::cpp_function(in_place(function), py::name(name), py::is_method(class_)), py::none(),
                    py::none(), doc);
        return *this;
    }

    template <class Function, class... Extra>
    RecordClass& def_static(const char* name, Function function, const Extra&... extra)
    {
        py::object builtin = py::module_::import("builtins").attr("staticmethod");
        class_.attr(name) = builtin(py::cpp_function(function, py::name(name), extra...));
        return *this;
    }

    py::object object() const { return class_; }

private:
    static T& self(py::handle object)
    {
        const AnyRecord* record = record_in(object);
        if (!record)
            throw TypeError("This method needs a " + T::record_type().name() + ".");
        if (is_a(*record->type, T::record_type()))
            return *static_cast<T*>(record->object.get());
        throw TypeError("This method needs a " + T::record_type().name() + ", not a " + record->type->name() +
                        ".");
    }

    template <class Owner, class Result, class... Arguments>
    static auto in_place(Result (Owner::*function)(Arguments...) const)
    {
        return [function](py::handle object, Arguments... arguments) -> Result {
            return (self(object).*function)(std::forward<Arguments>(arguments)...);
        };
    }
    template <class Owner, class Result, class... Arguments>
    static auto in_place(Result (Owner::*function)(Arguments...))
    {
        return [function](py::handle object, Arguments... arguments) -> Result {
            T& record = self(object);
            require_original(object);
            return (record.*function)(std::forward<Arguments>(arguments)...);
        };
    }
    template <class Lambda>
    static auto in_place(Lambda lambda)
    {
        return from_call(lambda, &Lambda::operator());
    }
    template <class Lambda, class Result, class First, class... Arguments>
    static auto from_call(Lambda lambda, Result (Lambda::*)(First, Arguments...) const)
    {
        return [lambda](py::handle object, Arguments... arguments) -> Result {
            return lambda(self(object), std::forward<Arguments>(arguments)...);
        };
    }

    py::object class_;
};

}
