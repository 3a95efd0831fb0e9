#include "python/border/errors.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/record/problems.h"

#include <filesystem>
#include <vector>

namespace tarvik::python {

namespace {

constexpr const char* ORIGIN = "_origin";

struct Origin
{
    std::exception_ptr error;
};

using FieldSetter = std::function<void(const Error&, py::object)>;

std::vector<FieldSetter>& field_setters()
{
    static auto* setters = new std::vector<FieldSetter>;
    return *setters;
}

// Of an error whose own type Python does not know.
py::object standard_exception(const Error& error, const py::module_& own)
{
    std::string category = error_type_of(error).category;
    if (category == "Exception" && dynamic_cast<const TarvikException*>(&error))
        return own.attr("TarvikException");
    return py::module_::import("builtins").attr(category.c_str());
}

void raise(const Error& error, std::exception_ptr origin)
{
    py::module_ own = py::module_::import("tarvik.core.utils.exceptions");
    py::object type = py::getattr(own, error_name(error).c_str(), py::none());
    const bool is_known = !type.is_none();
    if (!is_known)
        type = standard_exception(error, own);
    // The message is ready: the constructor, which builds one from its arguments, stays out of it.
    py::object exception = is_known ? type.attr("__new__")(type, error.message()) : type(error.what());
    if (is_known)
        for (const FieldSetter& set : field_setters())
            set(error, exception);
    exception.attr(ORIGIN) = Origin{std::move(origin)};
    PyErr_SetObject(type.ptr(), exception.ptr());
}

}

void translate_errors(py::module_& module)
{
    py::class_<Origin>(module, "_Origin").def("__reduce__", [](const Origin&) { // stays in its process
        return py::make_tuple(py::type::of(py::none()), py::tuple());
    });
    py::register_exception_translator([](std::exception_ptr thrown) {
        try {
            std::rethrow_exception(thrown);
        } catch (const Error& error) {
            raise(error, thrown);
        } catch (const std::filesystem::filesystem_error& error) {
            errno =
                error.code().value(); // FileNotFoundError, PermissionError... as from Python's own functions
            PyErr_SetFromErrnoWithFilename(PyExc_OSError, error.path1().c_str());
        } catch (const py::cast_error&) {
            PyErr_SetString(PyExc_TypeError, "A value of this type or size cannot be used here.");
        }
    });
    add_error_fields([](const Error& error, py::object exception) {
        auto* invalid = dynamic_cast<const ValidationError*>(&error);
        if (!invalid)
            return;
        py::list problems;
        for (const Problem& problem : invalid->problems())
            problems.append(py::make_tuple(problem.path, problem.message));
        exception.attr("subject") = invalid->subject();
        exception.attr("problems") = problems;
    });
}

std::exception_ptr origin_of(py::handle exception)
{
    const py::object origin = py::getattr(exception, ORIGIN, py::none());
    return py::isinstance<Origin>(origin) ? py::cast<const Origin&>(origin).error : nullptr;
}

void add_error_fields(FieldSetter set)
{
    field_setters().push_back(std::move(set));
}

}
