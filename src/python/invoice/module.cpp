/*
 * Builds the _invoice module from the three binding steps, after loading the modules whose types
 * they use.
 */
#include "bind.h"

PYBIND11_MODULE(_invoice, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of the invoice reader. Scripts import its names from "
                   "tarvik.modules.reader and tarvik.modules.reader.processor.";
    py::module_::import("tarvik._core");
    py::module_::import("tarvik._documents"); // knows the PDF robot
    // The data classes come first, because the helpers and the reader return them.
    bind_invoice_data(module);
    bind_invoice_utils(module);
    bind_reader(module);
    document(module);
}
