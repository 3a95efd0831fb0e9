/*
 * Turns lists of characters into words, lines and text for Python, and picks characters by area or
 * row. The three extracting functions share their tolerances and switches: def_with_rules declares
 * these arguments once, and each lambda packs them with rules() into the WordRules that the C++
 * function takes.
 */
#include "bind.h"

#include "tarvik/geometry/bound_box.h"
#include "tarvik/geometry/structured_text.h"

namespace tarvik::python {

namespace {

using namespace structured;
using Chars = std::vector<Char>;

// The arguments that all functions for words have.
WordRules rules(std::optional<double> x_tolerance, double y_tolerance, std::vector<std::string> extra_attrs,
                std::variant<bool, std::string> split_at_punctuation, bool keep_blank_chars)
{
    // x_tolerance may stay empty, for None, while y_tolerance needs a number. The fields are
    // filled by position, so the order counts.
    return {x_tolerance, y_tolerance, std::move(extra_attrs), std::move(split_at_punctuation),
            keep_blank_chars};
}

// `first` takes arguments that only one function has. They come right after `chars`, so the lambda
// must have them second, as the one for extract_text has layout.
template <class Function, class... First>
void def_with_rules(py::module_& module, const char* name, Function function, const char* doc,
                    const First&... first)
{
    // Arguments after kw_only must be named by the caller. pybind11 still matches names to the
    // lambda's parameters by position, so a new rule has to go into the same place here and in all
    // three lambdas.
    module.def(name, function, py::arg("chars"), py::kw_only(), first..., py::arg("x_tolerance") = py::none(),
               py::arg("y_tolerance") = 3.0, py::arg("extra_attrs") = py::tuple(),
               py::arg("split_at_punctuation") = false, py::arg("keep_blank_chars") = false, doc);
}

}

void bind_structured_text(py::module_& module)
{
    bind_records<FontInfo, Char, Word, Line, PageText>(module);
    // Bound apart from the records above because it gets a property that a method computes.
    RecordClass<DocumentText>(module).property("text", &DocumentText::text, "Of all pages.");

    module.def("ocr_boxes_to_chars", &ocr_boxes_to_chars, py::arg("boxes"), "Takes recognised words apart.");
    module.def("crop", &structured::crop, py::arg("chars"), py::arg("area"), py::kw_only(),
               py::arg("relative") = false,
               "What lies in the area, cut off at its edges; `relative` counts from its corner.");
    module.def("within_bbox", &within_bbox, py::arg("chars"), py::arg("area"),
               "Characters with their centre in it.");
    module.def("outside_bbox", &outside_bbox, py::arg("chars"), py::arg("area"), "All others.");
    module.def("group_chars_by_row", &group_chars_by_row, py::arg("chars"), py::arg("y_tolerance") = 3.0,
               "The characters of each row, by the upper edge of its first one.");

    using Split = std::variant<bool, std::string>;
    using Names = std::vector<std::string>;
    def_with_rules(
        module, "extract_words",
        [](const Chars& chars, std::optional<double> x, double y, Names names, Split split, bool blanks) {
            // x and y are the two tolerances, and blanks is keep_blank_chars. names and split are
            // moved on, as the lambda owns its copies.
            return extract_words(chars, rules(x, y, std::move(names), std::move(split), blanks));
        },
        "The words that characters make.");
    def_with_rules(
        module, "extract_lines",
        [](const Chars& chars, std::optional<double> x, double y, Names names, Split split, bool blanks) {
            return extract_lines(chars, rules(x, y, std::move(names), std::move(split), blanks));
        },
        "The lines that characters make.");
    def_with_rules(
        module, "extract_text",
        [](const Chars& chars, bool layout, std::optional<double> x, double y, Names names, Split split,
           bool blanks) {
            // layout goes to the function beside the rules and is not one of them.
            return extract_text(chars, layout, rules(x, y, std::move(names), std::move(split), blanks));
        },
        "The text that characters make, with `layout` each word in its column.", py::arg("layout") = false);
}

}
