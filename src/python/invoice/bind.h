/*
 * Declares the three binding steps that fill the invoice module.
 */
#pragma once

#include "python/border/bind.h"
#include "python/border/scripts.h"

namespace tarvik::python {

void bind_invoice_data(py::module_& module);
void bind_invoice_utils(py::module_& module);
void bind_reader(py::module_& module);

}
