#include "bind.h"

#include "tarvik/invoice/item_identifiers.h"
#include "tarvik/invoice/post_processor.h"

namespace tarvik::python {

namespace {

ReaderResults results_in(const py::dict& given)
{
    ReaderResults results;
    for (auto [name, data] : given)
        results[py::cast<std::string>(py::str(name))] = py::cast<InvoiceData>(data);
    return results;
}

void bind_processors(py::module_& module)
{
    py::class_<BaseProcessor, std::shared_ptr<BaseProcessor>>(module, "BaseProcessor",
                                                              "One step of the invoice reader.")
        .def_property_readonly("name", &BaseProcessor::name)
        .def(
            "merge_data",
            [](BaseProcessor&, const py::dict& data) { return BaseProcessor::merge_data(results_in(data)); },
            py::arg("data"), "All of them in one; the first that has a value counts.");

    py::class_<PostProcessor, BaseProcessor, std::shared_ptr<PostProcessor>>(
        module, "PostProcessor", "Cleans and completes what the other steps found.")
        .def(py::init<ReaderConfig>(), py::arg("config") = ReaderConfig())
        .def(
            "process",
            [](PostProcessor& processor, py::object, const py::dict& data) {
                ReaderResults results = results_in(data);
                return without_lock([&] { return processor.process(nullptr, results); });
            },
            py::arg("pdf_robot"), py::arg("data"), "The finished invoice, from {\"merged\": invoice}.")
        .def_static(
            "find_items_identifier",
            [](const std::vector<InvoiceItem>& items, const Value& identifiers, bool overwrite) {
                ItemIdentifiers names = item_identifiers_from(identifiers);
                bool changed = !items.empty() && !names.empty();
                return std::pair(find_items_identifier(items, names, overwrite), changed);
            },
            py::arg("items"), py::arg("identifiers"), py::arg("overwrite") = false,
            "The items with the names that they are about, and whether there was anything to look for.");
}

}

void bind_reader(py::module_& module)
{
    bind_records<ReaderConfig>(module);
    bind_processors(module);
}

}
