#pragma once

#include "tarvik/record/enumeration.h"

#include <QString>
#include <QStringView>

#include <array>
#include <string>
#include <vector>

// The words of the expression language, as the expression input offers and explains them.
namespace tarvik::editor {

#define EDITOR_FUNCTION_CATEGORIES(X)                                                                        \
    X(GENERAL, "General") X(MATH, "Math") X(TEXT, "Text") X(DATE_TIME, "Date & Time")
TARVIK_TEXT_ENUMERATION(FunctionCategory, EDITOR_FUNCTION_CATEGORIES)

struct FunctionArgument
{
    std::string name, type;
    bool optional = false;
};

struct FunctionDoc
{
    std::string name;
    FunctionCategory category;
    std::string sig; // what choosing it inserts, with a place for each argument: "len(<sequence>)"
    std::string doc, example;
    std::vector<FunctionArgument> args;
    std::string format_url = {}; // explains the codes of its format
};
const std::vector<FunctionDoc>& FUNCTION_DOCS();

struct WordDoc
{
    std::string name, doc;
    std::string insert = {}; // in place of the name
};
const std::vector<WordDoc>& OPERATOR_DOCS();
const std::vector<WordDoc>& CONSTANT_DOCS();

inline constexpr std::array ALLOWED_BUILTIN_MODULES = {"re", "math", "random",
                                                       "datetime"}; // as in sandbox.py

// All that an expression may call by its name alone, as in sandbox.py; more than users are told of.
bool is_known_function(QStringView name);

// clang-format off
#define EDITOR_HIGHLIGHT_COLORS(X)                                                                           \
    X(RED, "#e06c75") X(ORANGE, "#d19a66") X(YELLOW, "#e5c07b") X(GREEN, "#98c379") X(CYAN, "#56b6c2")       \
    X(BLUE, "#61afef") X(PURPLE, "#c678dd")
// clang-format on
TARVIK_TEXT_ENUMERATION(HighlightColors, EDITOR_HIGHLIGHT_COLORS)

// "str" in the user's language; types without a translation keep their name.
QString get_python_type_display_name(const std::string& type);

}
