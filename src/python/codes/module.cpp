#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/codes/czech_qr_invoice.h"
#include "tarvik/codes/read_codes.h"

PYBIND11_MODULE(_codes, module)
{
    using namespace tarvik;
    using namespace tarvik::python;

    module.doc() = "The compiled half of codes. Scripts import its names from tarvik.modules.codes.";
    py::module_::import("tarvik._core");
    bind_enumerations<ZBarSymbol>(module);
    bind_records<CodeData>(module);
    module.def("read_codes", &read_codes, py::arg("image"), py::arg("code_types"), unlocked(),
               "The codes on a picture, of these types only.");
    RecordClass<CzechQRInvoiceData>(module)
        .positional({"data"})
        .def_static("parse", &CzechQRInvoiceData::parse, py::arg("text"))
        .def("get", &CzechQRInvoiceData::get, py::arg("key"), "The value, or None.")
        .def("get_value", &CzechQRInvoiceData::get_value, py::arg("key"), "The value; KeyError without one.")
        .def("get_decimal", &CzechQRInvoiceData::get_decimal, py::arg("key") = "AM")
        .def("get_date", &CzechQRInvoiceData::get_date, py::arg("key") = "DD")
        .property("currency", &CzechQRInvoiceData::currency)
        .property("total_amount", &CzechQRInvoiceData::total_amount);
    document(module);
}
