/*
 * Declares the binding steps that module.cpp runs in turn, and teaches pybind11 to pass fallback
 * strategies as shared pointers to const, by way of strategy_in.
 */
#pragma once

#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/pdf/common.h"
#include "tarvik/pdf/font/fallback.h"

namespace tarvik::python {

// One of the runtime's own strategies, or one that a script derives from them; null for None.
std::shared_ptr<const CharFallbackStrategy> strategy_in(py::handle object);

void bind_fonts(py::module_& module);
void bind_structured_text(py::module_& module);
void bind_pdf_files(py::module_& module);
void bind_pdf_actions(py::module_& module);
void bind_pdf_robot(py::module_& module);

}

namespace pybind11::detail {

template <>
struct type_caster<std::shared_ptr<const tarvik::CharFallbackStrategy>>
{
    PYBIND11_TYPE_CASTER(std::shared_ptr<const tarvik::CharFallbackStrategy>,
                         const_name("Optional[CharFallbackStrategy]"));

    bool load(handle source, bool)
    {
        value = tarvik::python::strategy_in(source);
        // None gives null and succeeds; an object that is no strategy gives null too but fails, so
        // pybind11 rejects the argument.
        return value || source.is_none();
    }
};

}
