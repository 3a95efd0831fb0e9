#pragma once

#include <QString>

#include <optional>

// What users type is code if all of it can be read as such: values with operators between them. Everything
// else is a text. So words win: they are values only right behind a plus or a comparison, and inside the
// brackets of lists, keys and calls.
namespace tarvik::editor {

// The script for a text that is code; nothing for any other. The level counts the brackets around it.
std::optional<QString> read_code(QStringView text, int level = 0);

// A value inside a text: a variable with what hangs on it, or a call of a known function.
struct ValueInText
{
    QString script;
    qsizetype end; // the place behind it
};
std::optional<ValueInText> read_value(QStringView text, qsizetype place, int level = 0);

// The place behind the quotes or the brackets that begin there; the same place if nothing closes them.
qsizetype end_of_quotes(QStringView text, qsizetype place);
qsizetype end_of_brackets(QStringView text, qsizetype place);

// Whether a quote there begins a string: the one in "it's" does not, that in b'x' does.
bool begins_quotes(QStringView text, qsizetype place);

// In double quotes the values of variables count, "$name"; in single ones nothing but Python's escapes does.
bool holds_variable(const QString& string);

qsizetype end_of_name(QStringView text, qsizetype place);   // ASCII letters, digits and underscores
qsizetype end_of_number(QStringView text, qsizetype place); // as scripts write it, so 007 is none

}
