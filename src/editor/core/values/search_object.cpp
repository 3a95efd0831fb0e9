#include "editor/core/values/search_object.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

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
    static const ParameterTable table = ParameterTable()
        .add("text", "Label", values::text()).variable()
        .add("find_method", "Find method", values::find_method()).by_default(ValueList{"AUTO"}).advanced()
        .add("element_index", "Element index", values::integer()).by_default(nullptr).optional().advanced();
    return table;
}

const ParameterTable& element_fields()
{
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

const ParameterTable& area_fields()
{
    static const ParameterTable table = ParameterTable()
        .add("x_min", "X min", values::integer())
        .add("y_min", "Y min", values::integer())
        .add("x_max", "X max", values::integer())
        .add("y_max", "Y max", values::integer());
    return table;
}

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

// Common to all: a class of the runtime, made from the fields.
class SearchObjectType : public ValueType
{
public:
    SearchObjectType(std::string module, std::string name, std::string runtime_class)
        : ValueType(std::move(module), std::move(name)), runtime_class_(std::move(runtime_class))
    {
    }

    bool accepts(const Value&) const final { return false; } // all it holds are fields
    const std::string& runtime_class() const { return runtime_class_; }

protected:
    Term made_with(std::vector<Term::Argument> arguments) const
    {
        return runtime(runtime_class_).call(std::move(arguments));
    }

private:
    const std::string runtime_class_;
};

// An element that carries a text, or has one as its label.
class ElementType final : public SearchObjectType
{
public:
    ElementType(std::string runtime_class, bool is_text)
        : SearchObjectType("tarvik_internal", runtime_class + "ElementValue", runtime_class),
          is_text_(is_text)
    {
    }

    const ParameterTable& fields() const override { return is_text_ ? text_fields() : element_fields(); }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{}({})", class_text(runtime_class()), text_of(value, "text"));
    }
    Term term(const ParameterValue& value) const override
    {
        std::vector<Term::Argument> arguments{value["text"].term()};
        const ParameterValue usual(*this), pattern(values::find_method(), ValueList{"REGEX"});
        const bool is_pattern = runtime_class() == "RegexText"; // which is always found as one
        for (const char* name : {"find_method", "element_index", "strict"})
            if (const ParameterValue* field = value.fields().find(name);
                field && *field != usual[name] && !(is_pattern && *field == pattern))
                arguments.emplace_back(name, field->term());
        return made_with(std::move(arguments));
    }

private:
    const bool is_text_;
};

class ImageElementType final : public SearchObjectType
{
public:
    ImageElementType() : SearchObjectType("tarvik_common", "ImageElementValue", "Image") {}

    const ParameterTable& fields() const override { return image_fields(); }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{}({})", class_text("Image"), text_of(value, "image"));
    }
    Term term(const ParameterValue& value) const override
    {
        return made_with({value["image"].term(),
                          {"matching_threshold", value["matching_threshold"].term()},
                          {"element_index", value["element_index"].term()}});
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
    Term term(const ParameterValue& value) const override
    {
        return made_with(
            {value["x_min"].term(), value["y_min"].term(), value["x_max"].term(), value["y_max"].term()});
    }
};

// An element that stands beside another one.
class PositionalType final : public SearchObjectType
{
public:
    // The relation is a key of the translations.
    PositionalType(std::string runtime_class, const char* relation, bool in_column)
        : SearchObjectType("tarvik_positional", runtime_class + "ElementValue", runtime_class),
          relation_(relation), in_column_(in_column)
    {
    }

    const ParameterTable& fields() const override { return in_column_ ? column_fields() : row_fields(); }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{} {} {}", text_of(value, "query"),
                           T("BasePositionalElementValue", relation_).toStdString(),
                           text_of(value, "reference"));
    }
    Term term(const ParameterValue& value) const override
    {
        return made_with({value["query"].term(),
                          value["reference"].term(),
                          {"element_index", value["element_index"].term()},
                          {in_column_ ? "column_alignment" : "same_row", value["alignment"].term()}});
    }

private:
    const char* const relation_;
    const bool in_column_;
};

// A box at offsets around an element.
class CustomBoxType final : public SearchObjectType
{
public:
    CustomBoxType() : SearchObjectType("tarvik_common", "CustomBoxValue", "CustomBox") {}

    const ParameterTable& fields() const override { return custom_box_fields(); }
    std::string text(const ParameterValue& value) const override
    {
        return fmt::format("{{{} + [{}, {}, {}, {}]}}", text_of(value, "search_object"),
                           text_of(value, "top_offset"), text_of(value, "right_offset"),
                           text_of(value, "bottom_offset"), text_of(value, "left_offset"));
    }
    Term term(const ParameterValue& value) const override
    {
        return made_with({value["search_object"].term(),
                          {"x_min_offset", value["left_offset"].term()},
                          {"x_max_offset", value["right_offset"].term()},
                          {"y_min_offset", value["top_offset"].term()},
                          {"y_max_offset", value["bottom_offset"].term()}});
    }
};

// In the order in which they are offered; the last one is not.
const std::vector<const SearchObjectType*>& search_object_types()
{
    static const ElementType text("Text", true), pattern("RegexText", true), radio("RadioButton", false),
        check("CheckBox", false), icon("Icon", false), button("Button", false), input("Input", false),
        text_area("TextArea", false), toggle("Toggle", false);
    static const PositionalType above("Above", "above", true), below("Below", "below", true),
        left("OnTheLeft", "on the left of", false), right("OnTheRight", "on the right of", false);
    static const AreaType area;
    static const CustomBoxType custom_box;
    static const ImageElementType image;
    static const std::vector<const SearchObjectType*> types{
        &text,  &pattern, &above, &below, &left,   &right, &area,      &custom_box,
        &image, &radio,   &check, &icon,  &button, &input, &text_area, &toggle};
    return types;
}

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

bool is_search_object(const Parameter& parameter)
{
    return !parameter.choices.empty() && parameter.choices.front().type == &values::search_object("Text");
}

const ValueType& values::search_object(std::string_view runtime_class)
{
    auto found = std::ranges::find(search_object_types(), runtime_class, &SearchObjectType::runtime_class);
    if (found == search_object_types().end())
        throw KeyError("Unknown value type: " + std::string(runtime_class));
    return **found;
}

}
