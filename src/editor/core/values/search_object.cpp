/*
 * Builds the value types for things to find on the screen: one object per runtime class, which
 * joins a table of editor fields with the arguments of that class. A table starts from a list
 * written here and may be filled up with the runtime's own options. From the fields of a value,
 * term() makes a call of the class and text() a line to read. Lookups by class name and the
 * choices offered to the user both go through one static list of types.
 */
#include "editor/core/values/search_object.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/wrap_search_object.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/search/options.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

namespace tarvik::editor {

namespace {

std::string class_text(const std::string& runtime_class)
{
    return T("variant_name", runtime_class.c_str()).toStdString();
}

std::string text_of(const ParameterValue& value, std::string_view field)
{
    return value[field].text();
}

// clang-format off

const ParameterTable& text_fields()
{
    // The text has no default, so given_arguments passes it by position; such fields have to stand
    // before those with a default.
    static const ParameterTable table = ParameterTable()
        .add("text", "Label", values::text()).variable()
        .add("find_method", "Find method", values::find_method()).by_default(ValueList{"AUTO"}).advanced()
        .add("element_index", "Element index", values::integer()).by_default(nullptr).optional().advanced();
    return table;
}

const ParameterTable& element_fields()
{
    // Works on a copy, so that strict doesn't get into the shared table of texts.
    static const ParameterTable table = ParameterTable(text_fields())
        .add("strict", "Strict", values::boolean()).by_default(false).advanced();
    return table;
}

const ParameterTable& image_fields()
{
    static const ParameterTable table = ParameterTable()
        .add("image", "Image", values::image())
        .add("matching_threshold", "Threshold", values::real()).by_default(0.85).advanced()
        .add("element_index", "Element index", values::integer()).by_default(nullptr).optional().advanced();
    return table;
}

// No field has a default, so the four numbers go to the runtime by position, in the order of this
// table.
const ParameterTable& area_fields()
{
    static const ParameterTable table = ParameterTable()
        .add("x_min", "X min", values::integer())
        .add("y_min", "Y min", values::integer())
        .add("x_max", "X max", values::integer())
        .add("y_max", "Y max", values::integer());
    return table;
}

// Makes a new table on each call, as columns and rows each add an alignment of their own. Query
// stands before reference because both are passed by position.
ParameterTable beside()
{
    return ParameterTable()
        .add(search_object_parameter("query", "Query"))
        .add(search_object_parameter("reference", "Reference"))
        .add("element_index", "Element index", values::integer()).by_default(nullptr).optional().advanced();
}

const ParameterTable& column_fields()
{
    static const ParameterTable table = beside()
        .add("alignment", "Search Alignment", values::table_anchor()).by_default("LEFT").widget("enum").advanced();
    return table;
}

const ParameterTable& row_fields()
{
    static const ParameterTable table = beside()
        .add("alignment", "Search same row", values::boolean()).by_default(true).advanced();
    return table;
}

const ParameterTable& custom_box_fields()
{
    static const ParameterTable table = ParameterTable()
        .add(search_object_parameter("search_object", "Search object"))
        .add("top_offset", "Top offset", values::integer()).by_default(nullptr).optional()
        .add("bottom_offset", "Bottom offset", values::integer()).by_default(nullptr).optional()
        .add("left_offset", "Left offset", values::integer()).by_default(nullptr).optional()
        .add("right_offset", "Right offset", values::integer()).by_default(nullptr).optional();
    return table;
}

// clang-format on

// The options that only scripts have; files hold no such thing.
bool is_for_scripts(std::string_view option)
{
    return option == "is_checked" || option == "category";
}

// What the table has no field for gets one as the runtime describes it: "Whole word" for whole_word.
template <class Kind>
ParameterTable with_all_options(ParameterTable fields)
{
    for_each_option<Kind>(
        [&]<class Owner, class M, class Given>(const SearchOption<Owner, M, Given>& option) {
            if (is_for_scripts(option.name) || fields.find(field_of(option.name)))
                return;
            // Only an option that is held and given as one type, and can be made empty, is
            // described without help. Another kind needs a field in the table passed in, or the
            // throw below comes when the table is first asked for.
            if constexpr (std::is_same_v<M, Given> && std::is_default_constructible_v<M>) {
                const ParameterValue usual = wrap_option(option.default_value.value_or(M()));
                std::string label = replace_all(option.name, "_", " ");
                // "whole_word" is "whole word" by now and gets its capital here. The name must not
                // be empty, as front() needs a sign to work on.
                label.front() = ascii_upper(label.substr(0, 1)).front();
                fields.add(option.name, label, usual.type()).by_default(usual.value()).advanced();
                if (usual.is_null())
                    fields.optional();
            } else
                throw RuntimeError(fmt::format("The editor has no field for the option '{}'.", option.name));
        });
    return fields;
}

// Pairs each option with its field, since given_arguments has to find the way back from a field to
// the argument's name. Options for scripts are listed too, though with_all_options makes no field
// for them.
template <class Kind>
SearchArguments arguments_of()
{
    SearchArguments arguments;
    for_each_option<Kind>(
        [&](const auto& option) { arguments.emplace_back(option.name, field_of(option.name)); });
    return arguments;
}

// Common to all: a class of the runtime, made from the fields.
class SearchObjectType : public ValueType
{
public:
    SearchObjectType(std::string module, std::string name, std::string runtime_class,
                     SearchArguments arguments = {})
        : ValueType(std::move(module), std::move(name)), runtime_class_(std::move(runtime_class)),
          arguments_(std::move(arguments))
    {
    }

    bool accepts(const Value&) const final { return false; } // all it holds are fields
    Term term(const ParameterValue& value) const final
    {
        return runtime(runtime_class_).call(given_arguments(value));
    }
    const std::string& runtime_class() const { return runtime_class_; }
    const SearchArguments& arguments() const { return arguments_; }

protected:
    // What must be set comes first, the rest by name.
    virtual std::vector<Term::Argument> given_arguments(const ParameterValue& value) const
    {
        // A field without a default goes in by position, the others under the runtime's name for
        // them. An Area thus gets four bare numbers, a Text its text and then the named options
        // that is_worth_saying lets through.
        std::vector<Term::Argument> given;
        for (const Parameter& field : fields())
            if (!field.default_value)
                given.emplace_back(value[field.name].term());
            else if (is_worth_saying(field.name, value[field.name]))
                given.emplace_back(argument_for(field.name), value[field.name].term());
        return given;
    }
    // Says yes to everything here, so images, positions and boxes pass their defaults as well;
    // ElementType leaves them out.
    virtual bool is_worth_saying(const std::string& /*field*/, const ParameterValue&) const { return true; }

private:
    const std::string& argument_for(const std::string& field) const
    {
        // The result is used without a check, so each field with a default must have its pair in
        // arguments_. Area has no pairs and needs none, as its fields have no defaults.
        return std::ranges::find(arguments_, field, &SearchArguments::value_type::second)->first;
    }

    const std::string runtime_class_;
    const SearchArguments arguments_;
};

// An element that carries a text, or has one as its label.
template <class Kind>
class ElementType final : public SearchObjectType
{
public:
    ElementType()
        : SearchObjectType("tarvik_internal", type_name(typeid(Kind)) + "ElementValue",
                           type_name(typeid(Kind)), arguments_of<Kind>())
    {
    }

    const ParameterTable& fields() const override
    {
        static const ParameterTable table =
            with_all_options<Kind>(std::is_base_of_v<Text, Kind> ? text_fields() : element_fields());
        return table;
    }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{}({})", class_text(runtime_class()), text_of(value, "text"));
    }

private:
    bool is_worth_saying(const std::string& field, const ParameterValue& value) const override
    {
        // The class RegexText already implies REGEX as its find method, so the call doesn't repeat
        // it, although it differs from the default AUTO.
        const bool is_always_so = std::is_same_v<Kind, RegexText> &&
                                  value == ParameterValue(values::find_method(), ValueList{"REGEX"});
        // The comparison is with a new value of this type, which holds the defaults: an element
        // index of 2 is passed on, one left unset is not.
        return value != ParameterValue(*this)[field] && !is_always_so;
    }
};

class ImageElementType final : public SearchObjectType
{
public:
    ImageElementType()
        : SearchObjectType("tarvik_common", "ImageElementValue", "Image", arguments_of<Image>())
    {
    }

    const ParameterTable& fields() const override
    {
        static const ParameterTable table = with_all_options<Image>(image_fields());
        return table;
    }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{}({})", class_text("Image"), text_of(value, "image"));
    }
};

class AreaType final : public SearchObjectType
{
public:
    AreaType() : SearchObjectType("tarvik_common", "AreaBox", "Area") {}

    const ParameterTable& fields() const override { return area_fields(); }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{}([{}, {}], [{}, {}])", class_text("Area"), text_of(value, "x_min"),
                           text_of(value, "y_min"), text_of(value, "x_max"), text_of(value, "y_max"));
    }
};

// An element that stands beside another one.
template <class Kind>
class PositionalType final : public SearchObjectType
{
public:
    // The relation is a key of the translations.
    explicit PositionalType(const char* relation)
        : SearchObjectType("tarvik_positional", type_name(typeid(Kind)) + "ElementValue",
                           type_name(typeid(Kind)), arguments_of<Kind>()),
          relation_(relation)
    {
    }

    const ParameterTable& fields() const override
    {
        // Kinds under AboveOrBelowBase get the alignment that starts at LEFT, the others the yes
        // or no of row_fields.
        static const ParameterTable table = with_all_options<Kind>(
            std::is_base_of_v<AboveOrBelowBase, Kind> ? column_fields() : row_fields());
        return table;
    }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{} {} {}", text_of(value, "query"),
                           T("BasePositionalElementValue", relation_).toStdString(),
                           text_of(value, "reference"));
    }

private:
    // Only the pointer is kept, so the text must live as long as the type; the literals in
    // search_object_types do.
    const char* const relation_;
};

// A box at offsets around an element.
class CustomBoxType final : public SearchObjectType
{
public:
    CustomBoxType()
        : SearchObjectType("tarvik_common", "CustomBoxValue", "CustomBox", arguments_of<CustomBox>())
    {
    }

    const ParameterTable& fields() const override
    {
        static const ParameterTable table = with_all_options<CustomBox>(custom_box_fields());
        return table;
    }
    std::string text(const ParameterValue& value) const override
    {
        // Doubled braces print one brace each. The offsets go clockwise from the top: top 1,
        // bottom 2, left 3 and right 4 read as [1, 4, 2, 3].
        return fmt::format("{{{} + [{}, {}, {}, {}]}}", text_of(value, "search_object"),
                           text_of(value, "top_offset"), text_of(value, "right_offset"),
                           text_of(value, "bottom_offset"), text_of(value, "left_offset"));
    }

private:
    std::vector<Term::Argument> given_arguments(const ParameterValue& value) const override
    {
        // The positions below count on the order of custom_box_fields and on all four offsets
        // being there. They are, because this type keeps the is_worth_saying that passes unset
        // ones too.
        auto given = SearchObjectType::given_arguments(value);
        // Turns object, top, bottom, left, right into object, left, right, top, bottom; what
        // follows the fifth stays in place.
        std::rotate(given.begin() + 1, given.begin() + 3,
                    given.begin() + 5); // scripts begin with left and right
        return given;
    }
};

// In the order in which they are offered; the last one is not.
const std::vector<const SearchObjectType*>& search_object_types()
{
    // A type must not build its field table in its constructor: tables that hold search objects
    // call this function again, and entering it before its statics are ready is undefined. The
    // objects never move, so their addresses can be kept and compared.
    static const ElementType<Text> text;
    static const ElementType<RegexText> pattern;
    static const ElementType<RadioButton> radio;
    static const ElementType<CheckBox> check;
    static const ElementType<Icon> icon;
    static const ElementType<Button> button;
    static const ElementType<Input> input;
    static const ElementType<TextArea> text_area;
    static const ElementType<Toggle> toggle;
    static const PositionalType<Above> above("above");
    static const PositionalType<Below> below("below");
    static const PositionalType<OnTheLeft> left("on the left of");
    static const PositionalType<OnTheRight> right("on the right of");
    static const AreaType area;
    static const CustomBoxType custom_box;
    static const ImageElementType image;
    // Text has to stay first, as is_search_object knows its parameters by that.
    static const std::vector<const SearchObjectType*> types{
        &text,  &pattern, &above, &below, &left,   &right, &area,      &custom_box,
        &image, &radio,   &check, &icon,  &button, &input, &text_area, &toggle};
    return types;
}

const SearchObjectType& search_object_type(std::string_view runtime_class)
{
    // Toggle is found here as well, so a value of that type still works although it isn't offered.
    auto found = std::ranges::find(search_object_types(), runtime_class, &SearchObjectType::runtime_class);
    if (found == search_object_types().end())
        throw KeyError("Unknown value type: " + std::string(runtime_class));
    return **found;
}

// Area follows its own switch alone, so a limited choice still has it unless area is false. That
// makes seven types when limited, six without Area, and fifteen with the default choices.
bool is_offered(const std::string& runtime_class, const SearchObjectChoices& choices)
{
    static constexpr std::array LIMITED{"Text", "RegexText", "Above", "Below", "OnTheLeft", "OnTheRight"};
    if (runtime_class == "Area")
        return choices.area;
    return runtime_class != "Toggle" &&
           (!choices.limited || std::ranges::find(LIMITED, runtime_class) != LIMITED.end());
}

}

Parameter search_object_parameter(std::string name, std::string label, SearchObjectChoices choices)
{
    Parameter parameter{.name = std::move(name), .label = std::move(label)};
    for (const SearchObjectType* type : search_object_types())
        if (is_offered(type->runtime_class(), choices))
            parameter.choices.push_back({.label = type->runtime_class(), .type = type});
    return parameter;
}

// Looks at the first choice only. Text is part of the limited and the full offer and leads both,
// so what search_object_parameter makes passes this test.
bool is_search_object(const Parameter& parameter)
{
    return !parameter.choices.empty() && parameter.choices.front().type == &values::search_object("Text");
}

// Throws KeyError for a name that no type has, as search_arguments does.
const ValueType& values::search_object(std::string_view runtime_class)
{
    return search_object_type(runtime_class);
}

const SearchArguments& search_arguments(std::string_view runtime_class)
{
    return search_object_type(runtime_class).arguments();
}

}
