/*
 * Builds the Python module _documents: the five bind functions fill it, then document() receives
 * the filled module.
 */
#include "bind.h"

PYBIND11_MODULE(_documents, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of documents. Scripts import its names from tarvik.modules.pdf and "
                   "tarvik.actions.documents.pdf.";
    // Has to come first: classes below derive from StaticRobot and BaseContextSetter, which these
    // functions do not bind themselves, and pybind11 refuses an unknown base.
    py::module_::import("tarvik._core");
    bind_fonts(module);
    bind_structured_text(module);
    bind_pdf_files(module);
    bind_pdf_actions(module);
    bind_pdf_robot(module);
    document(module);
}
