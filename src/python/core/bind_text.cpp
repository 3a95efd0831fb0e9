/*
 * Binds the text tools: normalising, amounts and dates, text from HTML, and similarity. Most are
 * passed straight through; small lambdas stand where None has to be turned into something the C++
 * function accepts. It also registers how a RegexMatch travels: match_object builds a Python Match
 * from it, with spans counted in characters, and match_value turns a Python match into a plain
 * map.
 */
#include "bind.h"

#include "tarvik/text/amount.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/html_text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/normalize_regex.h"
#include "tarvik/text/regex.h"
#include "tarvik/text/similarity.h"

#include <algorithm>

namespace tarvik::python {

namespace {

// The engine counts bytes, Python counts characters.
py::tuple characters(const std::string& text, std::optional<Regex::Span> span)
{
    // A group that took no part in the match has no span; (-1, -1) is what Python's own re gives
    // for it.
    if (!span)
        return py::make_tuple(-1, -1);
    // Counts the bytes that begin a character, skipping UTF-8 continuation bytes, whose top two
    // bits are 10. In "Kč 5" the digit stands at byte 4, because č takes two bytes; K, the first
    // byte of č and the space are counted, so the result is 3. Each call counts from the start of
    // the text.
    auto before = [&](std::size_t bytes) {
        return std::count_if(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(bytes),
                             [](char c) { return (c & 0xC0) != 0x80; });
    };
    return py::make_tuple(before(span->start), before(span->end));
}

// Group 0, the whole match, is included, hence the <= in the loop: a pattern with two groups
// yields three spans. A span's place in the list is its group number, which is also what the names
// map to.
py::object match_object(const RegexMatch& match)
{
    py::list spans;
    for (std::size_t group = 0; group <= match.group_count(); ++group)
        spans.append(characters(match.text(), match.span(group)));
    py::dict names;
    for (const auto& [name, number] : match.group_names())
        names[py::str(name)] = number;
    return imported("tarvik._match", "Match")(match.text(), match.pattern(), names, spans);
}

// Takes the package's own Match as well as that of re. For other objects it returns false and
// leaves value alone.
bool match_value(py::handle object, Value& value)
{
    if (!py::isinstance(object, imported("tarvik._match", "Match")) &&
        !py::isinstance(object, imported("re", "Match")))
        return false;
    // Only the searched text and the pattern are kept; spans and groups are dropped. A match that
    // goes to Python and back is therefore a map, no longer a RegexMatch.
    value = ValueMap{{"string", from_python(object.attr("string"))},
                     {"pattern", from_python(object.attr("re").attr("pattern"))}};
    return true;
}

}

void bind_text(py::module_& module)
{
    // The cast relies on the key: this entry is stored under typeid(RegexMatch), so the opaque
    // pointer must point to one. The first function leads to Python, the second back.
    register_object_form(typeid(RegexMatch),
                         {[](const Opaque& opaque) {
                              return match_object(*static_cast<const RegexMatch*>(opaque.object.get()));
                          },
                          match_value});

    module.def("normalize_string", &normalize_string, py::arg("text"), "The text as searches compare it.");
    module.def("normalize_string_for_regex", &normalize_string_for_regex, py::arg("text"));
    module.def("normalize_regex", &normalize_regex, py::arg("regex"), py::arg("ignore_unicode") = true,
               "The pattern rewritten to fit normalised texts.");
    module.def("add_whitelist_unidecode_symbol", &add_whitelist_unidecode_symbol, py::arg("symbol"),
               "Keeps a wide sign that stands alone, given by its ASCII form.");
    module.def("convert_to_decimal", &convert_to_decimal, py::arg("amount"),
               "The exact number in a text such as \"1 234,50 Kč\", or None.");
    module.def(
        "convert_to_datetime",
        [](const std::optional<std::string>& text, const std::vector<std::string>& language_hint) {
            // None is read as an empty text, so a script may pass on a missing value unchecked.
            // extract_text_from_html does the same.
            return convert_to_datetime(text.value_or(""), language_hint);
        },
        py::arg("text"), py::arg("language_hint") = std::vector<std::string>{"cs"},
        "The time that a text such as \"12. března 2024\" names, or None.");
    module.def(
        "extract_text_from_html",
        [](const std::optional<std::string>& html_text) {
            return extract_text_from_html(html_text.value_or(""));
        },
        py::arg("html_text"), "The text of a page without its markup.");
    module.def("unidecoded_chars", &unidecoded_chars);
    module.def(
        "get_jaro_sim",
        [](const std::string& searched, const std::optional<std::string>& text, double scaling_factor) {
            // Here None stays apart from an empty text and reaches get_jaro_sim as nullopt. The
            // view points into text, which lives until the call returns.
            return get_jaro_sim(searched, text ? std::optional<std::string_view>(*text) : std::nullopt,
                                scaling_factor);
        },
        py::arg("searched"), py::arg("text"), py::arg("scaling_factor") = 0.1,
        "How alike two texts are, 0 to 1.");
    // No constructor is bound, so scripts can call the static method but cannot create an
    // instance.
    py::class_<JaroDistance>(module, "JaroDistance")
        .def_static("get_jaro_distance", &JaroDistance::get_jaro_distance, py::arg("first"),
                    py::arg("second"), py::arg("winkler") = true, py::arg("winkler_adjustment") = true,
                    py::arg("scaling") = 0.1);
}

}
