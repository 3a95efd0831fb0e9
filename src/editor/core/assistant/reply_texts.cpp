/*
 * Turns what the service wrote into a field into a Python expression or a quoted text.
 * `names_set_by` gathers the variables that blocks set, and callers pass such names to
 * `mend_texts`, which lets `expression_meant_by` decide for each text. The known names matter
 * because plain words can also be read as code.
 */
#include "editor/core/assistant/reply_texts.h"

#include "editor/core/expression/code_reader.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/values/data.h"

namespace tarvik::editor {

namespace {

bool has_hint(const Parameter& parameter, const char* name, const Value& value)
{
    const Value* hint = parameter.hints.find(name);
    return hint && *hint == value;
}

// Users' own code gives variables by their keys.
void add_quoted_words(const std::string& code, VariableNames& names)
{
    static const QRegularExpression word("['\"]([A-Za-z_]\\w*)['\"]");
    for (const QRegularExpressionMatch& match : word.globalMatch(QString::fromStdString(code)))
        names.insert(match.captured(1).toStdString());
}

// Where a name stands depends on the kind of value: in the "name" of an assignment, in the whole
// text of a variable-name field, in quotes within Python code, or in the first cell of each row of
// a form.
void add_names(const Parameter& parameter, const ParameterValue& value, VariableNames& names)
{
    if (!value.content())
        return;
    const Value& content = value.value();
    if (&value.type() == &values::assignment())
        names.insert(content["name"].as_text());
    else if (content.is_text() && has_hint(parameter, "widget", "variable-name"))
        names.insert(content.as_text());
    else if (content.is_text() && has_hint(parameter, "widget", "python-code"))
        add_quoted_words(content.as_text(), names);
    else if (content.is_list() && has_hint(parameter, "widget", "input-form-values"))
        for (const Value& row : content.as_list())
            names.insert(row.as_list().front().as_text());
}

// "paid" and "paid in full" could be read as variables, but nobody has set them.
bool are_unknown_words(const QString& shown, const VariableNames& known)
{
    // "$paid in $full" has just words, blanks and dollar signs, so it is text unless `paid` or
    // `full` is known; one known name is enough. "$a + $b" fails the first pattern and "42" has no
    // variable, so neither is taken for mere words.
    static const QRegularExpression words(R"(^[$\w\s]+$)"), variable(R"(\$(\w+))");
    if (!words.match(shown).hasMatch() || !shown.contains('$'))
        return false;
    for (const QRegularExpressionMatch& match : variable.globalMatch(shown))
        if (known.contains(match.captured(1).toStdString()))
            return false;
    return true;
}

}

VariableNames names_set_by(Block& block)
{
    VariableNames names;
    block.visit([&](Block& inside) {
        for (const Parameter& parameter : inside.type().parameters)
            if (const ParameterValue* value = inside.values().find(parameter.name))
                add_names(parameter, *value, names);
    });
    return names;
}

// The order of the checks counts: what is already a literal or a sentence must be returned as it
// stands, or it would be quoted a second time.
std::string expression_meant_by(const std::string& written, const VariableNames& known)
{
    const QString text = QString::fromStdString(written), trimmed = text.trimmed();
    if (trimmed.isEmpty() || text_of_literal(trimmed) || parts_of_sentence(trimmed))
        return written;
    if (trimmed.contains('$')) // as users write it
        return to_python(text).toStdString();
    const QString shown = to_display(trimmed);
    // A bracket that appears only in the shown form means that commas alone made the text a tuple.
    // It is then taken as prose, although it can be read as code.
    const bool is_list = shown.startsWith('(') && !trimmed.startsWith('('); // "Hello, Ann"
    const bool is_code = !is_list && read_code(shown) && !are_unknown_words(shown, known);
    // The literal is made from the untrimmed text, so blanks around it survive.
    return is_code ? written : string_literal(text).toStdString();
}

// `written` decides for fields with the `is_text` hint, and only if it is a text itself. An
// assignment is mended from the expression that `value` already holds.
void mend_texts(const Parameter& parameter, const Value& written, ParameterValue& value,
                const VariableNames& known)
{
    if (written.is_text() && has_hint(parameter, "is_text", true))
        value.set_content(Value(expression_meant_by(written.as_text(), known)));
    if (&value.type() != &values::assignment() || !value.content())
        return;
    // This is a copy, so the mended map has to be set again to take effect.
    ValueMap assignment = value.value().as_map();
    assignment["expression"] = expression_meant_by(assignment["expression"].as_text(), known);
    value.set_content(std::move(assignment));
}

}
