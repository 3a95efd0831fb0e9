/*
 * Binds the invoice reader and its separate steps. Scripts either let InvoiceReader do the whole
 * work or call a processor with the results of earlier steps, a dict from step names to invoices.
 * Where the work is long, the bindings convert the Python arguments to C++ values while the
 * interpreter lock is held, release the lock for the work and take it again before the result goes
 * back. Inside without_lock nothing may touch a Python object.
 */
#include "bind.h"

#include "tarvik/base/host.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/invoice/invoice_reader.h"
#include "tarvik/invoice/isdoc_processor.h"
#include "tarvik/invoice/item_identifiers.h"
#include "tarvik/invoice/manual/keywords.h"
#include "tarvik/invoice/manual_processor.h"
#include "tarvik/invoice/qr_code_processor.h"
#include "tarvik/pdf/pdf_robot.h"

namespace tarvik::python {

namespace {

ReaderResults results_in(const py::dict& given)
{
    // The invoices are copied out of Python, so a processor can read them without the lock. A
    // value that is not InvoiceData makes the cast throw.
    ReaderResults results;
    for (auto [name, data] : given)
        results[py::cast<std::string>(name)] = py::cast<InvoiceData>(data);
    return results;
}

using Robot = std::shared_ptr<PDFRobot>;
using Identified = std::pair<std::vector<InvoiceItem>, bool>;

Identified identified(const std::vector<InvoiceItem>& items, const Value& identifiers, bool overwrite)
{
    ItemIdentifiers names = item_identifiers_from(identifiers);
    // The flag tells whether there was work, not whether a name was found: three items without
    // identifiers give false, three items and one identifier give true even if nothing matches.
    bool anything_to_do = !items.empty() && !names.empty();
    return {find_items_identifier(items, names, overwrite), anything_to_do};
}

InvoiceData read_with_cloud(CloudProcessor& processor, const py::object& document, const py::dict& data)
{
    ReaderResults results = results_in(data);
    // None passes here too: the cast makes an empty pointer of it, and the processor gets a null
    // robot. For a real robot the local pointer keeps it alive while the lock is released.
    if (document.is_none() || py::isinstance<PDFRobot>(document)) {
        auto robot = py::cast<Robot>(document);
        return without_lock([&] { return processor.process(robot.get(), results); });
    }
    auto file = py::cast<std::filesystem::path>(document.attr("source_file"));
    PageSizes pictures;
    int index = 0;
    for (py::handle page : document.attr("pages")) {
        auto shape = py::cast<std::vector<double>>(page.attr("shape"));
        // The first two numbers of a shape change places, so (1100, 850, 3) is stored as {850,
        // 1100}. Pages count from 0, and a shape with fewer than two numbers throws.
        pictures[index++] = {shape.at(1), shape.at(0)};
    }
    // By now the file, the sizes and the earlier results are C++ values, so the Python document is
    // no longer needed.
    return without_lock([&] { return processor.read(file, pictures, results); });
}

// The holder must be a shared_ptr like that of BaseProcessor, and the base must be bound before a
// class that names it.
template <class Processor>
using ProcessorClass = py::class_<Processor, BaseProcessor, std::shared_ptr<Processor>>;

template <class Processor>
ProcessorClass<Processor> bind_processor(py::module_& module, const char* name, const char* doc)
{
    ProcessorClass<Processor> type(module, name, doc);
    // The default config becomes a Python object right here, so ReaderConfig must be bound
    // already. A processor that cannot be made from a config alone gets no constructor here.
    if constexpr (std::is_constructible_v<Processor, ReaderConfig>)
        type.def(py::init<ReaderConfig>(), py::arg("config") = ReaderConfig());
    return type;
}

void bind_processors(py::module_& module)
{
    py::class_<BaseProcessor, std::shared_ptr<BaseProcessor>>(module, "BaseProcessor",
                                                              "One step of the invoice reader.")
        .def_property_readonly("name", &BaseProcessor::name)
        .def(
            "merge_data",
            [](BaseProcessor&, const py::dict& data) { return BaseProcessor::merge_data(results_in(data)); },
            py::arg("data"), "All of them in one; the first that has a value counts.")
        .def(
            "process",
            [](BaseProcessor& processor, const Robot& robot, const py::dict& data) {
                // results_in makes a new map for each call, so the shared default dict stays
                // empty. Without a robot, get() gives null.
                ReaderResults results = results_in(data);
                return without_lock([&] { return processor.process(robot.get(), results); });
            },
            py::arg("pdf_robot") = py::none(), py::arg("data") = py::dict(),
            "What this step finds; `data` has the invoices of the steps before it, by their names.");

    bind_processor<PostProcessor>(module, "PostProcessor", "Cleans and completes what the other steps found.")
        .def_static(
            "find_items_identifier", &identified, py::arg("items"), py::arg("identifiers"),
            py::arg("overwrite") = false,
            "The items with the names that they are about, and whether there was anything to look for.");
    bind_processor<ManualProcessor>(module, "ManualProcessor",
                                    "Searches the pages for what no earlier step found.");
    bind_processor<QRCodeProcessor>(module, "QRCodeProcessor", "Reads the payment code of a document.");
    bind_processor<ISDOCProcessor>(
        module, "ISDOCProcessor",
        "Reads the electronic invoice that came with a document, or a file of its own.")
        .def_readwrite("isdoc_path", &ISDOCProcessor::isdoc_path);
    // The process bound here hides the one of BaseProcessor, because pybind11 does not join
    // overloads across classes. It takes the document as a plain object, to admit more than
    // robots.
    bind_processor<CloudProcessor>(module, "CloudProcessor", "Lets the cloud read a document.")
        .def(py::init<ReaderConfig, std::shared_ptr<CloudClient>>(), py::arg("config"), py::arg("client"))
        .def_readwrite("offline_cloud_data", &CloudProcessor::offline_cloud_data,
                       "What the cloud answered before; the next run takes it.")
        .def("process", &read_with_cloud, py::arg("pdf_robot"), py::arg("data") = py::dict(),
             "What the cloud reads. In place of a robot anything will do that has a `source_file` and "
             "`pages`.");
}

void bind_qr_data(py::module_& module)
{
    py::class_<QRData>(module, "QRData", "The values of a document's payment code, by their columns.")
        .def(py::init<Robot>(), py::arg("pdf_robot"))
        .def(
            "extract",
            [](py::object self) {
                // self comes as a Python object so that the same object can be returned and calls
                // chained: QRData(robot).extract().get(key).
                auto& data = py::cast<QRData&>(self);
                without_lock([&] { data.extract(); });
                return self;
            },
            "Reads the code.")
        .def(
            "get",
            [](const QRData& data, const std::string& column) {
                // An unknown column gives an empty value, not an error.
                const Value* value = data.data().find(column);
                return value ? *value : Value();
            },
            py::arg("key"))
        .def_property_readonly("data", &QRData::data)
        .def("__repr__", [](const QRData& data) { return "<QRData " + printed(Value(data.data())) + " />"; });
}

void bind_invoice_reader(py::module_& module)
{
    using Document = std::optional<cloud::DocumentInvoiceV2>;
    py::class_<InvoiceReader>(module, "InvoiceReader", R"(Reads the invoice that a PDF robot holds:

    reader = InvoiceReader(create_pdf_robot("invoice.pdf"))
    print(reader.parse().to_dict()))")
        .def(py::init([](const Robot& robot, const std::optional<ReaderConfig>& config) {
                 return std::make_unique<InvoiceReader>(robot, config.value_or(ReaderConfig()));
             }),
             py::arg("pdf_robot"), py::arg("reader_config") = py::none())
        .def(
            "parse",
            [](InvoiceReader& reader, const Document& offline_cloud_data, const py::object& isdoc_file) {
                // The argument brings the warning and is not handed to the reader. A filter that
                // turns the warning into an error ends the call before parsing.
                if (!isdoc_file.is_none())
                    warn("Providing isdoc_file is deprecated. If necessary, please call ISDOCProcessor "
                         "directly.");
                return without_lock([&] { return reader.parse(offline_cloud_data); });
            },
            py::arg("offline_cloud_data") = py::none(), py::arg("isdoc_file") = py::none(),
            "The invoice. What the cloud answered before may be given, so that it is not asked again.")
        .def_property_readonly(
            "invoice_data",
            [](InvoiceReader& reader) { return without_lock([&] { return reader.invoice_data(); }); },
            "Of what was found so far.")
        .def_static(
            "add_items_tag",
            [](const std::vector<InvoiceItem>& items, const Value& identifiers, bool overwrite) {
                return identified(items, identifiers, overwrite).first;
            },
            py::arg("items"), py::arg("identifiers"), py::arg("overwrite") = false,
            "The items with the names that they are about.");
}

}

void bind_reader(py::module_& module)
{
    // ReaderConfig comes first, since constructors bound after it use one as their default.
    bind_records<ReaderConfig>(module);
    bind_processors(module);
    bind_qr_data(module);
    bind_invoice_reader(module);
    module.attr("PRIMARY_REGEX_9SLASH3") = order_number_formats::PRIMARY_REGEX_9SLASH3;
    module.attr("PRIMARY_REGEX_3SLASH9") = order_number_formats::PRIMARY_REGEX_3SLASH9;
    module.attr("PREDEFINED_REGEX") = order_number_formats::PREDEFINED_REGEX;
}

}
