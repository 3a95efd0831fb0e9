#include "bind.h"
#include "python/border/errors.h"

#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/normalize_regex.h"

#include <fmt/format.h>

namespace tarvik::python {

namespace {

template <class T, class... Base>
using Object = py::class_<T, Base..., std::shared_ptr<T>>;

// What a script gave as one of any types.
template <class T>
T taken_as(py::handle object, const std::string& refusal)
{
    py::detail::make_caster<T> caster;
    if (!caster.load(object, true))
        throw TypeError(refusal + Py_TYPE(object.ptr())->tp_name);
    return py::detail::cast_op<T>(std::move(caster));
}

std::vector<SearchTarget> targets(const py::args& objects)
{
    std::vector<SearchTarget> targets;
    for (py::handle object : objects)
        targets.push_back(taken_as<SearchTarget>(object, "Expected a search object, an area or a box, got "));
    return targets;
}

template <class T>
void bind_control(py::module_& module, const char* name, const char* doc)
{
    Object<T, InternalElement>(module, name, doc)
        .def(py::init<std::string, FindMethod, bool, std::optional<int>>(), py::arg("label") = "",
             py::arg("find_method") = FindMethod::AUTO, py::arg("strict") = false,
             py::arg("element_index") = py::none());
}

void bind_elements(py::module_& module)
{
    Object<InternalElement, SearchObject>(module, "InternalElement",
                                          "One element of a screen, known by its kind and text.")
        .def(py::init([](std::string text, FindMethod find_method, bool strict,
                         std::optional<int> element_index, SearchObjectType element_type,
                         UIElementType ui_element_type, std::optional<ValueMap> extra_info) {
                 return std::make_shared<InternalElement>(std::move(text), find_method, strict, element_index,
                                                          element_type, ui_element_type,
                                                          std::move(extra_info).value_or(ValueMap()));
             }),
             py::arg("text"), py::arg("find_method"), py::arg("strict"), py::arg("element_index"),
             py::arg("element_type"), py::arg("ui_element_type"), py::arg("extra_info") = py::none())
        .def_readonly("text", &InternalElement::text)
        .def_readonly("find_method", &InternalElement::find_method)
        .def_readonly("strict", &InternalElement::strict)
        .def_readonly("element_index", &InternalElement::element_index)
        .def_readonly("ui_element_type", &InternalElement::ui_element_type)
        .def_readonly("extra_info", &InternalElement::extra_info);
    Object<Text, InternalElement>(module, "Text",
                                  "A text, read from the screen. Without a label: every text.")
        .def(py::init<std::string, FindMethod, std::optional<int>>(), py::arg("label") = "",
             py::arg("find_method") = FindMethod::AUTO, py::arg("element_index") = py::none());
    Object<RegexText, Text>(module, "RegexText",
                            "A text that a regular expression describes, capitals included. Write no blank "
                            "beside a sign: 'Total:\\d+' finds 'Total: 15'.")
        .def(py::init([](const std::string& regex, std::optional<int> element_index,
                         std::optional<FindMethod> find_method, bool force_unicode_search) {
                 if (std::string piece = blank_beside_sign(regex); !piece.empty())
                     warn(fmt::format("The blank in {} of RegexText({}) matches nothing, because a pattern "
                                      "takes the blanks around signs by itself. Leave it out.",
                                      printed(piece), printed(regex)));
                 return std::make_shared<RegexText>(regex, element_index, find_method, force_unicode_search);
             }),
             py::arg("regex"), py::arg("element_index") = py::none(), py::arg("find_method") = py::none(),
             py::arg("force_unicode_search") = false);
    Object<Number, InternalElement>(
        module, "Number",
        "A text of digits only. An amount such as 12.50 has a sign in it; find it with RegexText.")
        .def(py::init<std::optional<int>>(), py::arg("element_index") = py::none());
    bind_control<Input>(module, "Input", "A field to type one line into, with its label.");
    bind_control<Button>(module, "Button", "A button, with the text on it.");
    bind_control<RadioButton>(module, "RadioButton", "A radio button, with its label.");
    bind_control<Toggle>(module, "Toggle", "A switch, with its label.");
    bind_control<TextArea>(module, "TextArea",
                           "A field to type several lines into, by a text in it. By its label: "
                           "Below(TextArea(), Text('Notes')).");
    Object<CheckBox, InternalElement>(module, "CheckBox",
                                      "A check box, with its label; checked, unchecked, or either.")
        .def(py::init<std::string, FindMethod, bool, std::optional<int>, std::optional<bool>>(),
             py::arg("label") = "", py::arg("find_method") = FindMethod::AUTO, py::arg("strict") = false,
             py::arg("element_index") = py::none(), py::arg("is_checked") = py::none())
        .def_readonly("is_checked", &CheckBox::is_checked);
    Object<Icon, InternalElement>(
        module, "Icon",
        "An icon, by its label or, as in Icon(category=icon_category.CALENDAR), by what it shows.")
        .def(py::init<std::string, FindMethod, bool, std::optional<int>, std::optional<std::string>>(),
             py::arg("label") = "", py::arg("find_method") = FindMethod::AUTO, py::arg("strict") = false,
             py::arg("element_index") = py::none(), py::arg("category") = py::none())
        .def_readonly("category", &Icon::category);

    py::class_<TextFactory>(module, "TextFactory")
        .def_static("basic", &TextFactory::basic, py::arg("texts"), py::arg("element_index") = py::none());
    py::class_<RegexFactory>(module, "RegexFactory")
        .def_static("basic", &RegexFactory::basic, py::arg("regexes"), py::arg("element_index") = py::none(),
                    py::arg("include_global") = false);
}

template <class T>
void bind_side(py::module_& module, const char* name, const char* doc)
{
    Object<T, PositionalSearchObject>(module, name, doc)
        .def(py::init<SearchTarget, SearchTarget, bool, std::optional<int>>(), py::arg("object_to_find"),
             py::arg("reference"), py::arg("same_row") = true, py::arg("element_index") = py::none());
}

template <class T>
void bind_column(py::module_& module, const char* name, const char* doc)
{
    Object<T, AboveOrBelowBase>(module, name, doc)
        .def(py::init<SearchTarget, SearchTarget, TableAnchor, std::optional<int>>(),
             py::arg("object_to_find"), py::arg("reference"), py::arg("column_alignment") = TableAnchor::LEFT,
             py::arg("element_index") = py::none());
}

void bind_positions(py::module_& module)
{
    Object<PositionalSearchObject, SearchObject>(module, "PositionalSearchObject",
                                                 "An element by its place relative to another one.")
        .def_readonly("object_to_find", &PositionalSearchObject::object_to_find)
        .def_readonly("reference", &PositionalSearchObject::reference)
        .def_readonly("same_alignment", &PositionalSearchObject::same_alignment)
        .def_readonly("element_index", &PositionalSearchObject::element_index);
    bind_side<OnTheLeft>(module, "OnTheLeft", "The element left of the reference, the nearest first.");
    bind_side<OnTheRight>(module, "OnTheRight", "The element right of the reference, the nearest first.");
    Object<ClosestElement, PositionalSearchObject>(module, "ClosestElement",
                                                   "The element nearest to the reference.")
        .def(py::init<SearchTarget, SearchTarget>(), py::arg("object_to_find"), py::arg("reference"));
    Object<AboveOrBelowBase, PositionalSearchObject>(module, "AboveOrBelowBase")
        .def_readonly("column_alignment", &AboveOrBelowBase::column_alignment)
        .def(
            "copy",
            [](const AboveOrBelowBase& self, std::optional<SearchTarget> object_to_find,
               std::optional<SearchTarget> reference, std::optional<TableAnchor> column_alignment,
               std::optional<int> element_index) {
                return std::const_pointer_cast<AboveOrBelowBase>(
                    self.copy(object_to_find, reference, column_alignment, element_index));
            },
            py::arg("object_to_find") = py::none(), py::arg("reference") = py::none(),
            py::arg("column_alignment") = py::none(), py::arg("element_index") = py::none());
    bind_column<Above>(module, "Above", "The element above the reference, in its column, the nearest first.");
    bind_column<Below>(module, "Below", "The element below the reference, in its column, the nearest first.");
    Object<BoundaryArea, SearchObject>(
        module, "BoundaryArea",
        "The rectangle that two elements span, or one element and the far corner of the screen.")
        .def(py::init<std::optional<SearchTarget>, std::optional<SearchTarget>, BoundaryType>(),
             py::arg("first_boundary") = py::none(), py::arg("second_boundary") = py::none(),
             py::arg("boundary_type") = BoundaryType::DEFAULT)
        .def_readonly("f_boundary", &BoundaryArea::f_boundary)
        .def_readonly("s_boundary", &BoundaryArea::s_boundary)
        .def_readonly("b_type", &BoundaryArea::b_type)
        .def("calc_working_area", &BoundaryArea::calc_working_area, py::arg("first"), py::arg("second"),
             py::arg("display_size"),
             "The rectangle for boundaries that were found there; None = no boundary.");
}

void bind_others(py::module_& module)
{
    Object<Image, SearchObject>(
        module, "Image",
        "A picture to find on the screen: the path of a file, or an array in blue-green-red order.")
        .def(py::init(
                 [](py::object path_to_image, double matching_threshold, std::optional<int> element_index) {
                     if (is_picture(path_to_image))
                         return std::make_shared<Image>(screen_from(path_to_image), matching_threshold,
                                                        element_index);
                     return std::make_shared<Image>(
                         taken_as<std::filesystem::path>(path_to_image, "Invalid type of image_data="),
                         matching_threshold, element_index);
                 }),
             py::arg("path_to_image"), py::arg("matching_threshold") = 0.85,
             py::arg("element_index") = py::none())
        .def_readonly("image", &Image::image)
        .def_readonly("image_path", &Image::image_path)
        .def_readonly("matching_threshold", &Image::matching_threshold)
        .def_readonly("element_index", &Image::element_index);
    Object<CustomBox, SearchObject>(
        module, "CustomBox",
        "The box of an element with its sides moved by so many pixels, to the right and down.")
        .def(py::init<SearchTarget, std::optional<int>, std::optional<int>, std::optional<int>,
                      std::optional<int>>(),
             py::arg("element"), py::arg("x_min_offset") = py::none(), py::arg("y_min_offset") = py::none(),
             py::arg("x_max_offset") = py::none(), py::arg("y_max_offset") = py::none())
        .def_readonly("element_to_find", &CustomBox::element_to_find)
        .def_readonly("x_min_offset", &CustomBox::x_min_offset)
        .def_readonly("y_min_offset", &CustomBox::y_min_offset)
        .def_readonly("x_max_offset", &CustomBox::x_max_offset)
        .def_readonly("y_max_offset", &CustomBox::y_max_offset);
    Object<CustomSearchObject, SearchObject>(module, "CustomSearchObject")
        .def(py::init<SearchTarget, std::string>(), py::arg("object_to_find"), py::arg("name") = "")
        .def_readonly("object_to_find", &CustomSearchObject::object_to_find);

    Object<BaseLargestSize, SearchObject>(module, "BaseLargestSize")
        .def_readonly("object_to_find", &BaseLargestSize::object_to_find)
        .def_readonly("comparison_method", &BaseLargestSize::comparison_method)
        .def_readonly("tolerance", &BaseLargestSize::tolerance)
        .def_readonly("element_index", &BaseLargestSize::element_index);
    py::class_<LargestSize> largest(
        module, "LargestSize",
        "Of several boxes the largest, by what a script names: LargestSize.Area, Width or Height.");
    auto bind_largest = [&]<class T>(std::type_identity<T>, const char* name, const char* doc) {
        Object<T, BaseLargestSize>(largest, name, doc)
            .def(py::init<SearchTarget, int, std::optional<int>>(), py::arg("object_to_find"),
                 py::arg("tolerance") = 0, py::arg("element_index") = py::none());
    };
    bind_largest(std::type_identity<LargestSize::Area>(), "Area", "Of several boxes the largest.");
    bind_largest(std::type_identity<LargestSize::Width>(), "Width", "Of several boxes the widest.");
    bind_largest(std::type_identity<LargestSize::Height>(), "Height", "Of several boxes the highest.");
    largest.def(py::init([](const py::args&, const py::kwargs&) -> LargestSize {
        throw TypeError("Say which size counts: LargestSize.Area, LargestSize.Width or LargestSize.Height");
    }));
}

void add_fields(const Error& error, py::object exception)
{
    if (auto* search = dynamic_cast<const SearchObjectError*>(&error)) {
        exception.attr("elements") = search->elements();
        exception.attr("screen") = search->screen();
    }
    if (auto* many = dynamic_cast<const TooManyElementsError*>(&error))
        exception.attr("number_of_elements") = many->number_of_elements();
    if (auto* index = dynamic_cast<const ElementIndexError*>(&error)) {
        exception.attr("element_index") = index->element_index();
        exception.attr("number_of_results") = index->number_of_results();
    }
    if (auto* area = dynamic_cast<const WorkingAreaError*>(&error))
        exception.attr("areas") = area->areas();
}

}

void bind_search(py::module_& module)
{
    bind_flags(module, flag_type(TableAnchor{}));
    add_method(
        module.attr("TableAnchor"), "is_valid", [](TableAnchor anchor) { return is_valid(anchor); },
        "Whether the options go together.");
    Object<SearchObject>(module, "SearchObject",
                         "What to find on a screen. Combine them: Text('Yes') | Text('OK').")
        .def_readonly("element_type", &SearchObject::element_type)
        .def("__str__", &SearchObject::text_form)
        .def("__repr__", &SearchObject::debug_form)
        .def(
            "__eq__", [](const SearchObject& a, const SearchObject& b) { return a == b; }, py::is_operator())
        .def("__hash__", [](const SearchObject& object) { return object.hash() >> 1; })
        .def(
            "__or__",
            [](std::shared_ptr<SearchObject> a, std::shared_ptr<SearchObject> b) {
                return std::make_shared<Or>(SearchObjectPtr(a) | SearchObjectPtr(b));
            },
            py::is_operator())
        .def(
            "__and__",
            [](std::shared_ptr<SearchObject> a, std::shared_ptr<SearchObject> b) {
                return std::make_shared<And>(SearchObjectPtr(a) & SearchObjectPtr(b));
            },
            py::is_operator());
    copy_as_itself(module.attr("SearchObject"));
    Object<Or, SearchObject>(module, "Or", "The first of its objects that is there.")
        .def(py::init([](py::args objects) { return std::make_shared<Or>(targets(objects)); }))
        .def_readonly("objects", &Or::objects);
    Object<And, SearchObject>(module, "And", "All of its objects; fails when one is missing.")
        .def(py::init([](py::args objects) { return std::make_shared<And>(targets(objects)); }))
        .def_readonly("objects", &And::objects);
    bind_elements(module);
    bind_positions(module);
    bind_others(module);
    add_error_fields(add_fields);
    module.def("save_failed_screen", [](const Screen& screen, const std::filesystem::path& output_dir,
                                        const std::optional<std::string>& prefix) {
        return save_exception_debug_images(SearchObjectError("", std::nullopt, screen), output_dir,
                                           prefix.value_or(""));
    });
}

}
