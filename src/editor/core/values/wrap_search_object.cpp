#include "editor/core/values/wrap_search_object.h"

#include "editor/core/values/image.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/search/objects.h"

namespace tarvik::editor {

namespace {

Value number(std::optional<int> number)
{
    return number ? Value(*number) : Value();
}

template <CumulativeFlag F>
std::vector<std::string> names(F flags)
{
    std::vector<std::string> names;
    for (F flag : single_flags(flags))
        names.push_back(flag_type(flag).with_value(static_cast<int>(flag))->name);
    return names;
}

// Contents by the names of the fields; those without a field are left out.
void fill(ParameterValue& value, std::initializer_list<std::pair<const char*, Value>> contents)
{
    for (const auto& [name, content] : contents)
        if (ParameterValue* field = value.fields().find(name))
            field->set_content(content);
}

void fill_from(ParameterValue& value, const SearchObject& object)
{
    if (auto* element = dynamic_cast<const InternalElement*>(&object)) {
        std::vector<std::string> methods = names(element->find_method);
        fill(value, {{"text", element->text},
                     {"find_method", ValueList(methods.begin(), methods.end())},
                     {"element_index", number(element->element_index)},
                     {"strict", element->strict}});
    } else if (auto* image = dynamic_cast<const Image*>(&object)) {
        fill(value, {{"image", picture_value(image->image)},
                     {"matching_threshold", image->matching_threshold},
                     {"element_index", number(image->element_index)}});
    } else if (auto* beside = dynamic_cast<const PositionalSearchObject*>(&object)) {
        auto* column = dynamic_cast<const AboveOrBelowBase*>(beside);
        value.fields().set("query", wrap_search_object(beside->object_to_find));
        value.fields().set("reference", wrap_search_object(beside->reference));
        fill(value, {{"element_index", number(beside->element_index)},
                     {"alignment", column ? Value(join(names(column->column_alignment), "|"))
                                          : Value(beside->same_alignment)}});
    } else if (auto* box = dynamic_cast<const CustomBox*>(&object)) {
        value.fields().set("search_object", wrap_search_object(box->element_to_find));
        fill(value, {{"top_offset", number(box->y_min_offset)},
                     {"bottom_offset", number(box->y_max_offset)},
                     {"left_offset", number(box->x_min_offset)},
                     {"right_offset", number(box->x_max_offset)}});
    }
}

}

ParameterValue wrap_search_object(const SearchTarget& target)
{
    if (const Area* area = target.area()) {
        ParameterValue value(values::search_object("Area"));
        fill(
            value,
            {{"x_min", area->x_min}, {"y_min", area->y_min}, {"x_max", area->x_max}, {"y_max", area->y_max}});
        return value;
    }
    const SearchObjectPtr object = target.object();
    ParameterValue value(values::search_object(type_name(typeid(*object))));
    fill_from(value, *object);
    return value;
}

}
