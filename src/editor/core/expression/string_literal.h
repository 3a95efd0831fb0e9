#pragma once

#include <QString>

#include <optional>

namespace tarvik::editor {

// 'It\'s'
QString string_literal(const QString& text);

// The text that a script means by a string literal, by several side by side, also in brackets. Nothing for
// anything else, and for characters given by name.
std::optional<QString> text_of_literal(const QString& script);

}
