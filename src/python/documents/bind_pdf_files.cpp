/*
 * Gives scripts the functions that read, render and change PDF files, with the records they return
 * and the conversions for pictures, bytes and strategies. bind_pdf_files sets up conversions and
 * records first, then constants and functions. A typical reading function receives its arguments
 * as C++ values, fills in what is missing and does the work inside without_lock; pybind11 converts
 * the result after that has returned. def_structured does this for the two functions that share
 * StructuredTextOptions.
 */
#include "bind.h"

#include "tarvik/actions/arguments.h"
#include "tarvik/pdf/components.h"
#include "tarvik/pdf/extract.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/straighten.h"

#include <algorithm>

namespace tarvik::python {

namespace {

using Path = std::filesystem::path;
using Strategy = std::shared_ptr<const CharFallbackStrategy>;
using Texts = std::optional<std::vector<std::string>>;

// Rows come first in the shape: a grey picture 200 wide and 100 high becomes (100, 200), one with
// three channels (100, 200, 3). Samples have to be 8 bits wide, as the array reads them as uint8.
py::object picture_with_its_channels(const cv::Mat& image)
{
    py::module_::import("numpy");
    std::vector<py::ssize_t> shape{image.rows, image.cols};
    if (image.channels() > 1)
        shape.push_back(image.channels());
    // A cut-out of a larger picture can have gaps between its rows, which the array would read as
    // pixels; clone packs the rows. The array is given no owner for the memory, so it copies the
    // samples and `whole` may go afterwards.
    cv::Mat whole = image.isContinuous() ? image : image.clone();
    return py::array_t<std::uint8_t>(shape, whole.data);
}

void register_forms()
{
    // Refuses whatever Python object comes in: with this, pictures and bytes are converted on the
    // way to Python only.
    auto nothing = [](py::handle, Value&) { return false; };
    // The casts in these forms are unchecked, so the type used as key must be exactly the type
    // that the Opaque holds.
    register_object_form(typeid(cv::Mat), {[](const Opaque& image) {
                                               return picture_with_its_channels(
                                                   *static_cast<const cv::Mat*>(image.object.get()));
                                           },
                                           nothing});
    // A string held as an opaque object is raw content and becomes bytes, since str would demand
    // valid UTF-8.
    register_object_form(typeid(std::string),
                         {[](const Opaque& content) -> py::object {
                              return py::bytes(*static_cast<const std::string*>(content.object.get()));
                          },
                          nothing});
    // The key is the shared pointer type, not the strategy class. Scripts see None for a strategy
    // held in a value; the other way, strategy_in finds or wraps the object.
    register_object_form(typeid(Strategy), {[](const Opaque&) -> py::object { return py::none(); },
                                            [](py::handle object, Value& value) {
                                                Strategy strategy = strategy_in(object);
                                                // `value` stays untouched for anything but a
                                                // strategy, None included, and the result is false
                                                // then.
                                                if (strategy)
                                                    value = value_of_object(strategy);
                                                return strategy != nullptr;
                                            }});
}

StructuredTextOptions structured_options(int dpi, Texts skip_chars, Strategy strategy, bool force_ocr,
                                         std::optional<PageSelection> pages)
{
    // The fields are filled by position, so the order here has to follow that of
    // StructuredTextOptions.
    return {dpi, std::move(skip_chars), std::move(strategy), force_ocr, std::move(pages)};
}

template <class Result>
void def_structured(py::module_& module, const char* name,
                    Result (*function)(ServiceFactory&, const Path&, const StructuredTextOptions&),
                    const char* doc)
{
    // The lambda keeps its own copy of the function pointer, as it outlives this call. Scripts
    // give the path first and the services second, while the function wants them the other way
    // round; arguments after these two must be named.
    module.def(
        name,
        [function](const Path& path, ServiceFactory& services, int dpi, Texts skip_chars, Strategy strategy,
                   bool force_ocr, std::optional<PageSelection> pages) {
            auto options =
                structured_options(dpi, skip_chars, std::move(strategy), force_ocr, std::move(pages));
            // A strategy written in Python can still be called from in here, as ScriptsStrategy
            // goes through in_script for that.
            return without_lock([&] { return function(services, path, options); });
        },
        py::arg("pdf_path"), py::arg("service_factory"), py::kw_only(), py::arg("dpi") = MAX_PDF_DPI,
        py::arg("skip_chars") = py::none(), py::arg("strategy") = py::none(), py::arg("force_ocr") = false,
        py::arg("pages") = py::none(), doc);
}

void bind_records_of_files(py::module_& module)
{
    bind_enumerations<PDFTextFonts>(module);
    RecordClass<PageInfo>(module)
        .positional({"width", "height", "rotation"})
        .def_static(
            "from_image",
            [](const Screen& image) {
                // Only width and height come from the picture, as doubles; rotation keeps the
                // default of the record.
                return PageInfo{double(image.width()), double(image.height())};
            },
            py::arg("image"), "The size of a picture.");
    bind_records<PDFComment>(module);
    RecordClass<PDFAttachment>(module)
        .def("__repr__", &PDFAttachment::text_form)
        .def("__str__", &PDFAttachment::text_form);
    RecordClass<PDFComponents>(module).property(
        "texts",
        [](PDFComponents& components) {
            // Built anew on each access, so a change to the returned dictionary does not reach the
            // boxes.
            std::map<int, std::vector<std::string>> texts;
            // Page 0 with the boxes "Total" and "12" and page 1 with none give {0: ["Total",
            // "12"], 1: []}: texts[page] makes the entry even when there is nothing to copy.
            for (const auto& [page, boxes] : components.page_boxes)
                std::ranges::transform(boxes, std::back_inserter(texts[page]), &BoundBox::text);
            return texts;
        },
        "The words of each page.");
    bind_records<MinerExtraction>(module);
}

}

void bind_pdf_files(py::module_& module)
{
    register_forms();
    bind_records_of_files(module);
    // Scripts get copies of the constants. Assigning to these attributes does not change the
    // defaults below, which are taken from the C++ values.
    module.attr("DEFAULT_PDF_DPI") = DEFAULT_PDF_DPI;
    module.attr("MAX_PDF_DPI") = MAX_PDF_DPI;
    module.attr("MAX_PDF_IMAGE_SIZE") = MAX_PDF_IMAGE_SIZE;

    module.def("calculate_dynamic_dpi", &calculate_dynamic_dpi, py::arg("size"),
               py::arg("max_size") = MAX_PDF_IMAGE_SIZE, py::arg("max_dpi") = MAX_PDF_DPI,
               "Pixels an inch for a page of so many square points.");
    module.def("parse_page_ranges", &parse_page_ranges, py::arg("page_ranges"),
               py::arg("max_page") = py::none(), "The indexes of the pages in a text such as \"1-3,5\".");
    module.def("generate_modified_pdf_name", &generate_modified_pdf_name, py::arg("output_path"),
               py::arg("pdf_path"), py::arg("suffix") = "", "Where to write a changed document.");

    module.def(
        "convert_pdf_to_images",
        [](const Path& path, double max_size, int max_dpi) {
            auto pages = without_lock([&] { return convert_pdf_to_images(path, max_size, max_dpi); });
            // The runtime returns a record; scripts get a tuple of two from it, the pictures and
            // then their resolution.
            return std::pair(pages.images, pages.dpi);
        },
        py::arg("pdf_path"), py::arg("max_size") = MAX_PDF_IMAGE_SIZE, py::arg("max_dpi") = MAX_PDF_DPI,
        "The pages as pictures, and their pixels an inch.");
    module.def("extract_ocr_texts", &extract_ocr_texts, py::arg("service_factory"), py::arg("pdf_path"),
               py::arg("max_dpi") = MAX_PDF_DPI, unlocked(),
               "The words of each page as recognition reads them.");
    module.def(
        "extract_digital_texts",
        [](ServiceFactory& services, const Path& path, int dpi, Texts skip_chars, Strategy strategy) {
            return without_lock([&] {
                // None for skip_chars becomes an empty list. The file is opened inside
                // without_lock too, as a temporary that lives as long as the call.
                return extract_digital_texts(services, pdf::File(path), dpi,
                                             {skip_chars.value_or(std::vector<std::string>()), strategy});
            });
        },
        py::arg("service_factory"), py::arg("pdf_path"), py::arg("max_dpi"),
        py::arg("skip_chars") = py::none(), py::arg("strategy") = py::none(),
        "The words of each page as the file has them; nothing where it has none.");
    module.def(
        "extract_pdf_data",
        [](ServiceFactory& services, const Path& path, std::optional<int> dpi, Strategy strategy,
           Texts skip_chars, bool no_ocr_fallback) {
            // A dpi of None stays empty instead of getting a number here, so the choice is left to
            // extract_pdf_data.
            ExtractOptions options{
                {skip_chars.value_or(std::vector<std::string>()), strategy}, dpi, no_ocr_fallback};
            return without_lock([&] { return extract_pdf_data(services, path, options); });
        },
        py::arg("service_factory"), py::arg("pdf_path"), py::arg("dpi") = py::none(),
        py::arg("strategy") = py::none(), py::arg("skip_chars") = py::none(),
        py::arg("no_ocr_fallback") = false, "Words, comments, attachments and pictures of a file.");
    module.def(
        "extract_text_layer",
        [](const Path& path, int dpi, const std::optional<std::string>& password, Strategy strategy,
           Texts skip_chars, bool collect_chars, bool collect_graphics) {
            return without_lock([&] {
                // These options take a bare pointer, null for None; the parameter `strategy` keeps
                // the object alive until the call is over.
                return extract_text(pdf::File(path, password.value_or("")), dpi,
                                    {strategy.get(), skip_chars.value_or(std::vector<std::string>()),
                                     collect_chars, collect_graphics});
            });
        },
        py::arg("pdf_file"), py::arg("dpi"), py::arg("password") = py::none(),
        py::arg("strategy") = py::none(), py::arg("skip_chars") = py::none(),
        py::arg("collect_chars") = false, py::arg("collect_graphics") = false,
        "What the file itself tells of its texts.");
    // The compiler deduces Result from the function pointer, so this function and the next may
    // return different types.
    def_structured(module, "extract_text_per_page", &extract_text_per_page,
                   "The texts of the chosen pages, each word in its column.");
    def_structured(module, "build_pages_from_pdf", &build_pages_from_pdf,
                   "Words and lines of the chosen pages.");

    module.def("merge_files_into_pdf", &merge_files_into_pdf, py::arg("files"), py::arg("output_path"),
               unlocked(), "PDF files and pictures as one document.");
    // pybind11 turns a default into a Python object while def runs, not at the first call, so
    // Color must be convertible by then.
    module.def("rotate_image", &rotate_image, py::arg("image"), py::arg("rotation_angle"),
               py::arg("fill_color") = Color(255, 255, 255), unlocked(),
               "Turns a picture against the clock.");
    module.def("straightened", &straightened, py::arg("page"), unlocked(),
               "A scan, turned when it lies askew.");
}

}
