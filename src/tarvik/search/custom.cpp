#include "tarvik/search/custom.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/search/forms.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

std::string offsets(std::optional<int> x, std::optional<int> y)
{
    return "[" + printed(x) + ", " + printed(y) + "]";
}

}

CustomBox::CustomBox(SearchTarget element, std::optional<int> x_min_offset, std::optional<int> y_min_offset,
                     std::optional<int> x_max_offset, std::optional<int> y_max_offset)
    : SearchObject(SearchObjectType::CUSTOM_BOX_ELEMENT), element_to_find(std::move(element)),
      x_min_offset(x_min_offset), y_min_offset(y_min_offset), x_max_offset(x_max_offset),
      y_max_offset(y_max_offset)
{
}

std::string CustomBox::text_form() const
{
    return fmt::format("<{} {} {}, {}/>", kind_name(), element_to_find.text_form(),
                       offsets(x_min_offset, y_min_offset), offsets(x_max_offset, y_max_offset));
}

CustomSearchObject::CustomSearchObject(SearchTarget object_to_find, std::string name)
    : SearchObject(SearchObjectType::CUSTOM_OBJECT), object_to_find(std::move(object_to_find)),
      name_(std::move(name))
{
}

std::string CustomSearchObject::text_form() const
{
    return "<" + (name_.empty() ? kind_name() : name_) + " " + object_to_find.text_form() + "/>";
}

BaseLargestSize::BaseLargestSize(SearchTarget object_to_find, std::string comparison_method, int tolerance,
                                 std::optional<int> element_index)
    : SearchObject(SearchObjectType::LARGEST_SIZE_ELEMENT), object_to_find(std::move(object_to_find)),
      comparison_method(std::move(comparison_method)), tolerance(tolerance), element_index(element_index)
{
    const std::string& method = this->comparison_method;
    if (method != "area" && method != "width" && method != "height")
        throw ValueError("Invalid type of comparison_method='" + method + "'");
}

std::string BaseLargestSize::text_form() const
{
    return fmt::format("<{} cmp={} tl={} {}{}/>", kind_name(), comparison_method, tolerance,
                       object_to_find.text_form(), index_form(element_index));
}

}
