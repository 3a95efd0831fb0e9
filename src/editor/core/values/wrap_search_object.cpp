/*
 * Turns search objects of the runtime into values with fields that the editor can show.
 * wrap_search_object chooses the value by the object's class and walks through its options: the
 * C++ type of an option selects the wrap_option overload, and field_of gives the field's name. An
 * option that is itself a search target leads back to wrap_search_object, so nested objects become
 * nested values.
 */
#include "editor/core/values/wrap_search_object.h"

#include "editor/core/values/choices.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/search/options.h"

#include <map>

namespace tarvik::editor {

namespace {

template <CumulativeFlag F>
std::vector<std::string> names(F flags)
{
    std::vector<std::string> names;
    for (F flag : single_flags(flags))
        names.push_back(flag_type(flag).with_value(static_cast<int>(flag))->name);
    return names;
}

// An option that was not given becomes a null value, so its field keeps its type and merely holds
// nothing.
template <class T>
Value content(const std::optional<T>& given)
{
    return given ? Value(*given) : Value();
}

ParameterValue wrap_area(const Area& area)
{
    ParameterValue value(values::search_object("Area"));
    for (const auto& [field, number] : {std::pair("x_min", area.x_min),
                                        {"y_min", area.y_min},
                                        {"x_max", area.x_max},
                                        {"y_max", area.y_max}})
        value.fields().set(field, wrap_option(number));
    return value;
}

}

ParameterValue wrap_search_object(const SearchTarget& target)
{
    if (const Area* area = target.area())
        return wrap_area(*area);
    const SearchObjectPtr object = target.object();
    // typeid looks at the object behind the pointer, so a derived class gets the value of its own
    // name and not that of its base.
    ParameterValue value(values::search_object(type_name(typeid(*object))));
    // Options drop out in two ways: at compile time when no overload takes their type, and at run
    // time when this value has no such field.
    for_each_option(*object, [&](const auto& option, const auto& given) {
        if constexpr (requires { wrap_option(given); })
            if (const std::string field = field_of(option.name); value.fields().find(field))
                value.fields().set(field, wrap_option(given));
    });
    // The picture is set after the loop, so it replaces whatever the loop may have put in this
    // field.
    if (auto* image = dynamic_cast<const Image*>(object.get()))
        value.fields().set("image", {values::image(), picture_value(image->image)});
    return value;
}

ParameterValue wrap_option(const std::string& text)
{
    return {values::text(), text};
}

ParameterValue wrap_option(int number)
{
    return {values::integer(), number};
}

ParameterValue wrap_option(double number)
{
    return {values::real(), number};
}

ParameterValue wrap_option(bool is_on)
{
    return {values::boolean(), is_on};
}

ParameterValue wrap_option(std::optional<int> number)
{
    return {values::integer(), content(number)};
}

ParameterValue wrap_option(std::optional<bool> is_on)
{
    return {values::boolean(), content(is_on)};
}

// Each flag that is set becomes an item of a list, whereas the anchor below becomes one text, such
// as "A|B" for two flags A and B.
ParameterValue wrap_option(FindMethod methods)
{
    const std::vector<std::string> all = names(methods);
    return {values::find_method(), ValueList(all.begin(), all.end())};
}

ParameterValue wrap_option(TableAnchor anchor)
{
    return {values::table_anchor(), join(names(anchor), "|")};
}

ParameterValue wrap_option(const SearchTarget& object)
{
    return wrap_search_object(object);
}

// Names that differ between runtime and editor are translated, the rest pass unchanged:
// "x_min_offset" gives "left_offset", but "x_min" stays "x_min". Two options may share a field, as
// "label" and "regex" do with "text".
std::string field_of(std::string_view option)
{
    static const std::map<std::string_view, const char*> OTHER_NAMES{
        {"label", "text"},
        {"regex", "text"},
        {"object_to_find", "query"},
        {"column_alignment", "alignment"},
        {"same_row", "alignment"},
        {"element", "search_object"},
        {"x_min_offset", "left_offset"},
        {"y_min_offset", "top_offset"},
        {"x_max_offset", "right_offset"},
        {"y_max_offset", "bottom_offset"},
    };
    auto found = OTHER_NAMES.find(option);
    return found == OTHER_NAMES.end() ? std::string(option) : found->second;
}

}
