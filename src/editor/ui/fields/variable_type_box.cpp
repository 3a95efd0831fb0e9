/*
 * Offers the types of a variable as a choice box filled from one table. The key of an entry is
 * what gets stored, while its text, description and example are what the user sees in translation.
 * The constructor's flags leave out groups of entries, and type_text turns a key into its readable
 * name without a widget.
 */
#include "editor/ui/fields/variable_type_box.h"

#include "editor/core/texts/translation.h"

namespace tarvik::editor {

namespace {

struct VarType
{
    const char *key, *text, *description, *example;
    bool is_list = false, is_path = false;
};

// The order here is the order in the box. Both dict types count as lists, so they come and go with
// the list flag.
constexpr VarType TYPES[]{
    {"string", "text", "Text value.", "Hello World"},
    {"integer", "whole number", "Whole number.", "42, -10, 0"},
    {"float", "decimal number", "Decimal number.", "3.14, -2.5"},
    {"bool", "boolean", "True or False value.", "True, False"},
    {"list[string]", "list[text]", "List of text values.", R"(["apple", "pear"])", true},
    {"list[integer]", "list[whole number]", "List of whole numbers.", "[1, 2, 3]", true},
    {"list[float]", "list[decimal number]", "List of decimal numbers.", "[1.1, 2.2, 3.3]", true},
    {"list[bool]", "list[boolean]", "List of True/False values.", "[True, False]", true},
    {"list[dict]", "list[key-value]", "List of key-value pairs.", R"([{"a": 1}, {"b": 2}])", true},
    {"dict", "key-value", "Key-value pairs.", R"({"name": "John", "age": 30})", true},
    {"dict[string, any]", "key-value[text, any]", "Dictionary with text keys and any values.",
     R"({"key": "value"})", true},
    {"pathlib", "path", "File or folder path.", R"(C:\Users\name\file.txt)", false, true},
};

}

VarTypeWidget::VarTypeWidget(bool include_lists, bool include_path, QWidget* parent) : ChoiceBox(parent)
{
    // Without flags 4 of the 12 entries remain, with lists 11, with paths 5 and with both all 12.
    for (const VarType& type : TYPES)
        if ((include_lists || !type.is_list) && (include_path || !type.is_path))
            add(T("VarTypeWidget", type.text), type.key,
                T("VarTypeWidget", type.description) + "\n" +
                    fill(T("VarTypeWidget", "Example: {}"), {QString(type.example)}));
}

QString VarTypeWidget::type_text(const std::string& type)
{
    // The key is compared with a std::string, so by its characters and not by its address.
    // "list[dict]" gives the translation of "list[key-value]".
    const auto found = std::ranges::find(TYPES, type, &VarType::key);
    return found == std::end(TYPES) ? QString::fromStdString(type) : T("VarTypeWidget", found->text);
}

}
