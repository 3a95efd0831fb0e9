#include "tarvik/search/elements.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/utils.h"
#include "tarvik/search/forms.h"

namespace tarvik {

namespace {

ValueMap state_info(std::optional<bool> is_checked)
{
    return is_checked ? ValueMap{{"is_checked", *is_checked}} : ValueMap{};
}

}

InternalElement::InternalElement(std::string text, FindMethod find_method, bool strict,
                                 std::optional<int> element_index, SearchObjectType element_type,
                                 UIElementType ui_element_type, ValueMap extra_info)
    : SearchObject(element_type), text(std::move(text)), find_method(find_method), strict(strict),
      element_index(element_index), ui_element_type(ui_element_type), extra_info(std::move(extra_info))
{
    if (!is_valid(find_method))
        throw ValueError("Invalid combination of find_method=<" + printed(find_method) + ": " +
                         std::to_string(static_cast<int>(find_method)) + "> was specified");
}

std::string InternalElement::text_form() const
{
    return "<" + kind_name() + " '" + text + "' " + printed(find_method) + index_form(element_index) + "/>";
}

std::string InternalElement::debug_form() const
{
    return "<" + kind_name() + " (" + printed(strict) + ") (" + printed(element_index) + ") " +
           printed(element_type) + "-" + printed(ui_element_type) + "-'" + text + "'-" +
           printed(find_method) + "/>";
}

Text::Text(std::string label, FindMethod find_method, std::optional<int> element_index)
    : InternalElement(std::move(label), find_method, false, element_index, SearchObjectType::TEXT_ELEMENT,
                      UIElementType::TEXT_ELEMENT)
{
}

RegexText::RegexText(const std::string& regex, std::optional<int> element_index,
                     std::optional<FindMethod> find_method, bool force_unicode_search)
    : Text((force_unicode_search ? std::string(REGEX_FORCE_UNICODE_FLAG) : "") + regex,
           find_method ? FindMethod::REGEX | *find_method : FindMethod::REGEX, element_index)
{
}

Number::Number(std::optional<int> element_index)
    : InternalElement(R"(^(\d+)$)", FindMethod::REGEX, true, element_index, SearchObjectType::NUMBER_ELEMENT,
                      UIElementType::TEXT_ELEMENT)
{
}

CheckBox::CheckBox(std::string label, FindMethod find_method, bool strict, std::optional<int> element_index,
                   std::optional<bool> is_checked)
    : InternalElement(std::move(label), find_method, strict, element_index,
                      SearchObjectType::CHECK_BOX_ELEMENT, UIElementType::CHECK_BOX_ELEMENT,
                      state_info(is_checked)),
      is_checked(is_checked)
{
}

Icon::Icon(std::string label, FindMethod find_method, bool strict, std::optional<int> element_index,
           std::optional<std::string> category)
    : InternalElement(std::move(label), find_method, strict, element_index, SearchObjectType::ICON_ELEMENT,
                      UIElementType::ICON_ELEMENT, {{"category", category ? Value(*category) : Value()}})
{
    if (category && !category->empty())
        this->category = enum_from<IconCategory>(ascii_upper(*category));
}

std::vector<Text> TextFactory::basic(const std::vector<std::string>& texts, std::optional<int> element_index)
{
    std::vector<Text> objects;
    for (const std::string& text : texts)
        objects.emplace_back(text, FindMethod::AUTO, element_index);
    return objects;
}

std::vector<RegexText> RegexFactory::basic(const std::vector<std::string>& regexes,
                                           std::optional<int> element_index, bool include_global)
{
    std::optional<FindMethod> options;
    if (include_global)
        options = FindMethod::GLOBAL;
    std::vector<RegexText> objects;
    for (const std::string& regex : regexes)
        objects.emplace_back(regex, element_index, options);
    return objects;
}

}
