/*
 * Lets scripts choose or write the strategy that supplies text for characters a PDF font leaves
 * undefined, and offers helpers for font names. An object from Python passes through strategy_in,
 * which hands out the runtime's own strategies as they are and wraps other ones in
 * ScriptsStrategy. The wrapper calls the object's method through Python and turns PDF errors
 * raised there into PDFTextExtractionError.
 */
#include "bind.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/pdf/font/font_names.h"

#include <pybind11/stl.h>

namespace tarvik::python {

namespace {

using Strategy = CharFallbackStrategy;

// Lets scripts derive from the base.
struct OwnStrategy : Strategy
{
    // Finds the method of the Python subclass and calls it; where the subclass defines none,
    // pybind11 raises an error, since the base has no text to give.
    std::string handle_undefined_character(const PDFFont& font, int cid) const override
    {
        PYBIND11_OVERRIDE_PURE(std::string, Strategy, handle_undefined_character, font, cid);
    }
};

// Asks the object of a script, which lives as long as anybody uses it.
class ScriptsStrategy final : public Strategy
{
public:
    explicit ScriptsStrategy(py::object strategy) : strategy_(std::move(strategy)) {}

    std::string handle_undefined_character(const PDFFont& font, int cid) const override
    {
        try {
            return in_script([&] {
                // The method is looked up on the Python object, so an override in a subclass of a
                // built-in strategy is found although those classes have no counterpart of
                // OwnStrategy. The font is lent by reference, not copied.
                return py::cast<std::string>(strategy_.get().attr("handle_undefined_character")(
                    py::cast(font, py::return_value_policy::reference), cid));
            });
        } catch (const ScriptError& error) { // what gives the text layer up does so from a script too
            // The name of the type decides: an error called PDFSyntaxError becomes
            // PDFTextExtractionError with the same message, while a ValueError goes on unchanged.
            if (error.type_name().starts_with("PDF"))
                throw PDFTextExtractionError(error.message());
            throw;
        }
    }

private:
    const Kept strategy_;
};

}

std::shared_ptr<const Strategy> strategy_in(py::handle object)
{
    // None and unrelated objects both end here with null; the type caster in bind.h tells the two
    // apart.
    if (!py::isinstance<Strategy>(object))
        return nullptr;
    // Only these exact types skip the detour through Python. A script's subclass of
    // HaltCharFallbackStrategy is not one of them and gets wrapped, or its override would not be
    // called.
    for (py::type own : {py::type::of<HaltCharFallbackStrategy>(), py::type::of<SinkCharFallbackStrategy>(),
                         py::type::of<CharmapFallbackStrategy>()})
        if (py::type::of(object).is(own))
            return py::cast<std::shared_ptr<Strategy>>(object);
    return std::make_shared<const ScriptsStrategy>(py::reinterpret_borrow<py::object>(object));
}

void bind_fonts(py::module_& module)
{
    py::class_<PDFFont>(module, "PDFFont", "A font of a PDF file.")
        .def_property_readonly("basefont", &PDFFont::name, "The name of the font.")
        .def("__repr__", &PDFFont::text_form);

    // pybind11 needs a base before its subclasses, so this class comes first, and
    // HaltCharFallbackStrategy comes before CharmapFallbackStrategy.
    py::class_<Strategy, OwnStrategy, std::shared_ptr<Strategy>>(
        module, "CharFallbackStrategy",
        "What to take for characters whose meaning a PDF file does not tell. Subclasses define "
        "`handle_undefined_character`.")
        .def(py::init())
        .def("handle_undefined_character", &Strategy::handle_undefined_character, py::arg("font"),
             py::arg("cid"), "The text for the character with this code.");
    py::class_<HaltCharFallbackStrategy, Strategy, std::shared_ptr<HaltCharFallbackStrategy>>(
        module, "HaltCharFallbackStrategy",
        "Gives the texts of the file up, so that recognition reads its pages.")
        .def(py::init());
    py::class_<SinkCharFallbackStrategy, Strategy, std::shared_ptr<SinkCharFallbackStrategy>>(
        module, "SinkCharFallbackStrategy", "Takes one text for all, with the code in place of its braces.")
        .def(py::init<std::string>(), py::arg("char_format") = "(cid=[])");
    py::class_<CharmapFallbackStrategy, HaltCharFallbackStrategy, std::shared_ptr<CharmapFallbackStrategy>>(
        module, "CharmapFallbackStrategy", "Takes the texts that a mapping has for the codes.")
        .def(py::init<std::map<int, std::string>>(), py::arg("charmap") = py::dict());

    module.def("normalize_font_name", &pdf::normalize_font_name, py::arg("name"),
               "Arial,Bold becomes Arial-Bold.");
    module.def("is_serif_font", &pdf::is_serif_font, py::arg("name"),
               "Whether its letters end in small lines.");
    module.def("is_symbolic_font", &pdf::is_symbolic_font, py::arg("name"),
               "Whether it has signs for letters.");
}

}
