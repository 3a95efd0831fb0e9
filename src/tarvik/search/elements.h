#pragma once

#include "tarvik/search/search_object.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// One element of a screen, known by its kind and its text.
struct InternalElement : SearchObject
{
    std::string text; // or a pattern; empty = any element of the kind
    FindMethod find_method;
    bool strict;                      // false: the plain text will do where no such element is found
    std::optional<int> element_index; // which one, in reading order; nothing = all
    UIElementType ui_element_type;    // the recognised elements to search among
    ValueMap extra_info;              // further conditions, as the search cache tells them apart

    // Throws ValueError for options of `find_method` that exclude each other.
    InternalElement(std::string text, FindMethod find_method, bool strict, std::optional<int> element_index,
                    SearchObjectType element_type, UIElementType ui_element_type, ValueMap extra_info = {});

    std::string text_form() const override; // <Button 'OK' FindMethod.AUTO [1]/>
    std::string debug_form() const override;

    // Neither the kind of search object nor the further conditions count.
    TARVIK_EQUAL_BY(InternalElement, text, find_method, strict, element_index, ui_element_type)
};

struct Text : InternalElement
{
    explicit Text(std::string label = {}, FindMethod find_method = FindMethod::AUTO,
                  std::optional<int> element_index = {});
};

// A text that a regular expression describes.
struct RegexText : Text
{
    // `find_method` adds options such as GLOBAL. `force_unicode_search` keeps the accents of pattern and
    // texts.
    explicit RegexText(const std::string& regex, std::optional<int> element_index = {},
                       std::optional<FindMethod> find_method = {}, bool force_unicode_search = false);
};

// A text of digits only.
struct Number : InternalElement
{
    explicit Number(std::optional<int> element_index = {});
};

template <SearchObjectType TYPE, UIElementType UI_TYPE>
struct Control : InternalElement
{
    explicit Control(std::string label = {}, FindMethod find_method = FindMethod::AUTO, bool strict = false,
                     std::optional<int> element_index = {})
        : InternalElement(std::move(label), find_method, strict, element_index, TYPE, UI_TYPE)
    {
    }
};

struct Input : Control<SearchObjectType::INPUT_ELEMENT, UIElementType::INPUT_ELEMENT>
{
    using Control::Control;
};

struct Button : Control<SearchObjectType::BUTTON_ELEMENT, UIElementType::BUTTON_ELEMENT>
{
    using Control::Control;
};

struct RadioButton : Control<SearchObjectType::RADIO_BUTTON_ELEMENT, UIElementType::RADIO_BUTTON_ELEMENT>
{
    using Control::Control;
};

struct Toggle : Control<SearchObjectType::TOGGLE_ELEMENT, UIElementType::TOGGLE_ELEMENT>
{
    using Control::Control;
};

struct TextArea : Control<SearchObjectType::TEXT_AREA_ELEMENT, UIElementType::TEXT_AREA_ELEMENT>
{
    using Control::Control;
};

struct CheckBox : InternalElement
{
    std::optional<bool> is_checked; // nothing = in any state

    explicit CheckBox(std::string label = {}, FindMethod find_method = FindMethod::AUTO, bool strict = false,
                      std::optional<int> element_index = {}, std::optional<bool> is_checked = {});
};

struct Icon : InternalElement
{
    std::optional<IconCategory> category; // nothing = any

    // The category by its name, in any letter case; throws ValueError for an unknown one.
    explicit Icon(std::string label = {}, FindMethod find_method = FindMethod::AUTO, bool strict = false,
                  std::optional<int> element_index = {}, std::optional<std::string> category = {});
};

// Any of several texts or patterns; meant for an Or.
struct TextFactory
{
    static std::vector<Text> basic(const std::vector<std::string>& texts,
                                   std::optional<int> element_index = {});
};

struct RegexFactory
{
    static std::vector<RegexText> basic(const std::vector<std::string>& regexes,
                                        std::optional<int> element_index = {}, bool include_global = false);
};

}
