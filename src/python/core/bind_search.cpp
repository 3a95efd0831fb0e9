/*
 * Exposes the objects that describe what to look for on a screen, and adds details to the
 * exceptions of a failed search. For many kinds the constructor and the attributes are generated
 * from the tuple that options_of returns, so C++ and Python share one list of names and defaults;
 * kinds that treat their arguments specially are written out. SearchObject is bound first, then
 * the classes that derive from it, each base ahead of its kinds. Combinations with | and & end up
 * as Or and And objects.
 */
#include "bind.h"
#include "python/border/errors.h"

#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/options.h"
#include "tarvik/text/normalize_regex.h"

#include <fmt/format.h>

namespace tarvik::python {

namespace {

// All search objects are held by shared pointers, because a script and the C++ objects that
// contain them may both keep them.
template <class T, class... Base>
using Object = py::class_<T, Base..., std::shared_ptr<T>>;

// What a script gave as one of any types.
template <class T>
T taken_as(py::handle object, const std::string& refusal)
{
    // Uses pybind11's converter directly so that a failure can carry a message of our own. The
    // `true` allows implicit conversions. An int where a target is expected gives "Expected a
    // search object, an area or a box, got int".
    py::detail::make_caster<T> caster;
    if (!caster.load(object, true))
        throw TypeError(refusal + Py_TYPE(object.ptr())->tp_name);
    // Returned by value and moved out of the converter, which ends with this function.
    return py::detail::cast_op<T>(std::move(caster));
}

// Converts one by one and in the given order, so an error names the type of the object that did
// not fit. No arguments give an empty list.
std::vector<SearchTarget> targets(const py::args& objects)
{
    std::vector<SearchTarget> targets;
    for (py::handle object : objects)
        targets.push_back(taken_as<SearchTarget>(object, "Expected a search object, an area or a box, got "));
    return targets;
}

// Those that no base class has.
template <class T, class Base>
void bind_attributes(Object<T, Base>& kind)
{
    // hasattr also finds what the Python class inherits. An attribute that the base class already
    // offers is thus not defined again, provided that the base got its attributes before this
    // runs.
    for_each_option<T>([&](const auto& option) {
        if (!py::hasattr(kind, option.attribute))
            kind.def_readonly(option.attribute, option.member);
    });
}

// Makes the Python argument for an option. If the type has a default constructor, the argument may
// be left out: it takes the default of the table or else an empty value, which is False for a bool
// and None for a std::optional. An option of any other type must be given, even if the table were
// to hold a default.
template <class Owner, class M, class Given>
auto argument(const SearchOption<Owner, M, Given>& option)
{
    if constexpr (std::is_default_constructible_v<Given>)
        return py::arg(option.name) = option.default_value.value_or(Given());
    else
        return py::arg(option.name);
}

// The class of a kind: its constructor takes the options of the kind, and its attributes tell them.
template <class T, class Base>
void bind_kind(py::handle scope, const char* name, const char* doc)
{
    Object<T, Base> kind(scope, name, doc);
    // Unpacks the options into the types of the constructor's parameters. Their order in
    // options_of is the order of the arguments in C++ and in Python, so it has to match the
    // constructor of T.
    auto bind =
        [&]<class... Owner, class... M, class... Given>(const SearchOption<Owner, M, Given>&... option) {
            // Tries the constructor with one argument more than the table has. If that compiles, T
            // has a parameter that the table lacks and scripts could never set, so the build
            // stops.
            static_assert(
                !requires { T(std::declval<Given>()..., {}); },
                "The constructor takes an option that search/options.h does not know.");
            kind.def(py::init<Given...>(), argument(option)...);
        };
    // The null pointer is never followed; its type alone selects the overload of options_of.
    std::apply(bind, options_of(static_cast<const T*>(nullptr)));
    bind_attributes(kind);
}

void bind_elements(py::module_& module)
{
    Object<InternalElement, SearchObject>(module, "InternalElement",
                                          "One element of a screen, known by its kind and text.")
        .def(py::init([](std::string text, FindMethod find_method, bool strict,
                         std::optional<int> element_index, SearchObjectType element_type,
                         UIElementType ui_element_type, std::optional<ValueMap> extra_info) {
                 // Scripts may pass None for extra_info; the element itself always gets a map,
                 // empty in that case.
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
    bind_kind<Text, InternalElement>(module, "Text",
                                     "A text, read from the screen. Without a label: every text.");
    // Written out and not made by bind_kind, because its constructor looks at the pattern first.
    // Text must be bound already, as it is the base.
    Object<RegexText, Text>(module, "RegexText",
                            "A text that a regular expression describes, capitals included. Write no blank "
                            "beside a sign: 'Total:\\d+' finds 'Total: 15'.")
        .def(py::init([](const std::string& regex, std::optional<int> element_index,
                         std::optional<FindMethod> find_method, bool force_unicode_search) {
                 // An empty piece means that there is nothing to warn of. A pattern such as
                 // 'Total: \d+' has a blank beside its colon and brings the warning, but it is
                 // used as the script wrote it.
                 if (std::string piece = blank_beside_sign(regex); !piece.empty())
                     warn(fmt::format("The blank in {} of RegexText({}) matches nothing, because a pattern "
                                      "takes the blanks around signs by itself. Leave it out.",
                                      printed(piece), printed(regex)));
                 return std::make_shared<RegexText>(regex, element_index, find_method, force_unicode_search);
             }),
             py::arg("regex"), py::arg("element_index") = py::none(), py::arg("find_method") = py::none(),
             py::arg("force_unicode_search") = false);
    bind_kind<Number, InternalElement>(
        module, "Number",
        "A text of digits only. An amount such as 12.50 has a sign in it; find it with RegexText.");
    bind_kind<Input, InternalElement>(module, "Input", "A field to type into, with its label.");
    bind_kind<Button, InternalElement>(module, "Button", "A button, with the text on it.");
    bind_kind<RadioButton, InternalElement>(module, "RadioButton", "A radio button, with its label.");
    bind_kind<Toggle, InternalElement>(module, "Toggle", "A switch, with its label.");
    bind_kind<TextArea, InternalElement>(
        module, "TextArea", "A field to type several lines into, with its label or a text in it.");
    bind_kind<CheckBox, InternalElement>(module, "CheckBox",
                                         "A check box, with its label; checked, unchecked, or either.");
    bind_kind<Icon, InternalElement>(
        module, "Icon",
        "An icon, by its label or, as in Icon(category=icon_category.CALENDAR), by what it shows.");

    // Both factories have static functions and no constructor, so in Python they serve as mere
    // namespaces.
    py::class_<TextFactory>(module, "TextFactory")
        .def_static("basic", &TextFactory::basic, py::arg("texts"), py::arg("element_index") = py::none());
    py::class_<RegexFactory>(module, "RegexFactory")
        .def_static("basic", &RegexFactory::basic, py::arg("regexes"), py::arg("element_index") = py::none(),
                    py::arg("include_global") = false);
}

void bind_positions(py::module_& module)
{
    // The common base of the kinds below. It has no constructor for scripts, and since it offers
    // these four attributes itself, bind_attributes passes over them in the kinds.
    Object<PositionalSearchObject, SearchObject>(module, "PositionalSearchObject",
                                                 "An element by its place relative to another one.")
        .def_readonly("object_to_find", &PositionalSearchObject::object_to_find)
        .def_readonly("reference", &PositionalSearchObject::reference)
        .def_readonly("same_alignment", &PositionalSearchObject::same_alignment)
        .def_readonly("element_index", &PositionalSearchObject::element_index);
    bind_kind<OnTheLeft, PositionalSearchObject>(module, "OnTheLeft",
                                                 "The element left of the reference, the nearest first.");
    bind_kind<OnTheRight, PositionalSearchObject>(module, "OnTheRight",
                                                  "The element right of the reference, the nearest first.");
    bind_kind<ClosestElement, PositionalSearchObject>(module, "ClosestElement",
                                                      "The element nearest to the reference.");
    // Bound between PositionalSearchObject and the kinds Above and Below, which inherit `copy` and
    // column_alignment from here.
    Object<AboveOrBelowBase, PositionalSearchObject>(module, "AboveOrBelowBase")
        .def_readonly("column_alignment", &AboveOrBelowBase::column_alignment)
        .def(
            "copy",
            [](const AboveOrBelowBase& self, std::optional<SearchTarget> object_to_find,
               std::optional<SearchTarget> reference, std::optional<TableAnchor> column_alignment,
               std::optional<int> element_index) {
                // The cast is needed because copy gives a pointer to const, while the class is
                // held by pointers to non-const objects. An argument that is left out and an
                // explicit None both arrive as an empty optional, so a script cannot tell copy to
                // set a value to None.
                return std::const_pointer_cast<AboveOrBelowBase>(
                    self.copy(object_to_find, reference, column_alignment, element_index));
            },
            py::arg("object_to_find") = py::none(), py::arg("reference") = py::none(),
            py::arg("column_alignment") = py::none(), py::arg("element_index") = py::none());
    bind_kind<Above, AboveOrBelowBase>(module, "Above",
                                       "The element above the reference, in its column, the nearest first.");
    bind_kind<Below, AboveOrBelowBase>(module, "Below",
                                       "The element below the reference, in its column, the nearest first.");
    // pybind11 turns the default BoundaryType::DEFAULT into a Python object while this line runs,
    // so that type must be known to Python before bind_search is called.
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
    Object<Image, SearchObject> image(
        module, "Image",
        "A picture to find on the screen: the path of a file, or an array in blue-green-red order.");
    // Does for Image what bind_kind does for the other kinds, with one argument in front that is
    // not in the table. It is taken as a plain Python object, because only its value tells whether
    // it is a picture or a path; the options follow in the order of the table.
    auto bind_image = [&]<class... M>(const SearchOption<Image, M>&... option) {
        image.def(py::init([](py::object path_to_image, M... given) {
                      if (is_picture(path_to_image))
                          return std::make_shared<Image>(screen_from(path_to_image), given...);
                      // Whatever is not a picture has to be a path, as a str or a pathlib object.
                      // Anything else ends in a TypeError that names its type, for example
                      // "Invalid type of image_data=int".
                      return std::make_shared<Image>(
                          taken_as<std::filesystem::path>(path_to_image, "Invalid type of image_data="),
                          given...);
                  }),
                  py::arg("path_to_image"), argument(option)...);
    };
    std::apply(bind_image, options_of(static_cast<const Image*>(nullptr)));
    // Set by hand, as they hold the two forms of the first argument. bind_attributes afterwards
    // adds those options whose names are still free.
    image.def_readonly("image", &Image::image).def_readonly("image_path", &Image::image_path);
    bind_attributes(image);
    bind_kind<CustomBox, SearchObject>(
        module, "CustomBox",
        "The box of an element with its sides moved by so many pixels, to the right and down.");
    Object<CustomSearchObject, SearchObject>(module, "CustomSearchObject")
        .def(py::init<SearchTarget, std::string>(), py::arg("object_to_find"), py::arg("name") = "")
        .def_readonly("object_to_find", &CustomSearchObject::object_to_find);

    // Holds the attributes that Area, Width and Height share; scripts cannot construct it.
    Object<BaseLargestSize, SearchObject>(module, "BaseLargestSize")
        .def_readonly("object_to_find", &BaseLargestSize::object_to_find)
        .def_readonly("comparison_method", &BaseLargestSize::comparison_method)
        .def_readonly("tolerance", &BaseLargestSize::tolerance)
        .def_readonly("element_index", &BaseLargestSize::element_index);
    // Not a base class but the scope of the three kinds below, which is how they get names such as
    // LargestSize.Area in Python.
    py::class_<LargestSize> largest(
        module, "LargestSize",
        "Of several boxes the largest, by what a script names: LargestSize.Area, Width or Height.");
    bind_kind<LargestSize::Area, BaseLargestSize>(largest, "Area", "Of several boxes the largest.");
    bind_kind<LargestSize::Width, BaseLargestSize>(largest, "Width", "Of several boxes the widest.");
    bind_kind<LargestSize::Height, BaseLargestSize>(largest, "Height", "Of several boxes the highest.");
    // Accepts any arguments, so that LargestSize(Text('OK')) brings this hint and not pybind11's
    // list of signatures. The return type has to be written out, because a body that only throws
    // would give void and py::init needs a value.
    largest.def(py::init([](const py::args&, const py::kwargs&) -> LargestSize {
        throw TypeError("Say which size counts: LargestSize.Area, LargestSize.Width or LargestSize.Height");
    }));
}

// Copies the details of a C++ error to attributes of its Python exception. Each cast gives null if
// the error is of another kind. The tests are independent, so an error that fits several kinds
// gets the attributes of each, and one that fits none is left unchanged.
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
    // Comes first because signatures further down, such as that of AboveOrBelowBase.copy, name
    // TableAnchor.
    bind_flags(module, flag_type(TableAnchor{}));
    // The anchor itself is the only parameter, so scripts call this as a method without arguments.
    add_method(
        module.attr("TableAnchor"), "is_valid", [](TableAnchor anchor) { return is_valid(anchor); },
        "Whether the options go together.");
    // With is_operator a foreign operand yields NotImplemented, so comparing a Text with 3 gives
    // False, and Text('Yes') | 3 raises Python's usual TypeError. Halving an unsigned 64-bit hash
    // makes it fit the signed number that Python works with: 2^64 - 1 becomes 2^63 - 1. Equal
    // objects keep equal hashes, as sets and dictionaries need.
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
                // The operator works on SearchObjectPtr, and its result moves into a shared
                // pointer, which is how all these classes are held. Or is bound further down,
                // which suffices because the result is converted only when a script uses the
                // operator.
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
    // Takes any number of objects. A single one that is neither a search object nor an area or a
    // box makes the constructor fail.
    Object<Or, SearchObject>(module, "Or", "The first of its objects that is there.")
        .def(py::init([](py::args objects) { return std::make_shared<Or>(targets(objects)); }))
        .def_readonly("objects", &Or::objects);
    Object<And, SearchObject>(module, "And", "All of its objects; fails when one is missing.")
        .def(py::init([](py::args objects) { return std::make_shared<And>(targets(objects)); }))
        .def_readonly("objects", &And::objects);
    // These three need SearchObject as a base class and therefore follow it.
    bind_elements(module);
    bind_positions(module);
    bind_others(module);
    add_error_fields(add_fields);
    module.def("save_failed_screen", [](const Screen& screen, const std::filesystem::path& output_dir,
                                        const std::optional<std::string>& prefix) {
        // Wraps the screen in an error without a message or elements, so that a script can save a
        // picture through the same function that serves real search errors. A prefix of None
        // counts as an empty one.
        return save_exception_debug_images(SearchObjectError("", std::nullopt, screen), output_dir,
                                           prefix.value_or(""));
    });
}

}
