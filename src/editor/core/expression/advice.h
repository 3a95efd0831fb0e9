#pragma once

#include <QString>

#include <optional>

// What is typed may mean something else than it says. These find out, and tell what was probably meant.
namespace tarvik::editor {

// "$net * 1.19" for "$net * 1,19", which can't be calculated; nothing for all other texts.
std::optional<QString> with_decimal_points(const QString& text);

// The same in quotes, for code that may be meant as a text: "$year-$month" and "$first and $last".
std::optional<QString> meant_as_text(const QString& text);

// A condition that is a text is always true. Nothing for other conditions; else the comparison that was
// probably meant, "$Status == open" for "Status = open", or an empty text.
std::optional<QString> meant_as_condition(const QString& text);

// The same for a text in place of a variable: "$items" for "items", "[a, b]" for "a, b". In quotes it is
// meant.
std::optional<QString> meant_as_variable(const QString& text);

// "$name" for "Dear $name", but nothing for "$50".
std::optional<QString> mentioned_variable(const QString& text);

// "len($rows": a value whose bracket nobody has closed yet.
bool has_open_bracket(const QString& text);

}
