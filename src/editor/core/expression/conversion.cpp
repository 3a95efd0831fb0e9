#include "editor/core/expression/conversion.h"

#include "editor/core/expression/advice.h"
#include "editor/core/expression/code_reader.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

namespace tarvik::editor {

namespace {

// Behind a script that alone can't tell again what was typed, that stands as a comment.
constexpr QStringView TYPED = u"  # ";

// Without a value that only scripts have, numbers must look like a calculation: "42 - 42" and "(1+1)" do,
// "20240201-001" and "-5" don't.
bool looks_like_code(const QString& text)
{
    static const QRegularExpression value(R"re([$'"]|^\[|\b(?:True|False|None)\b|[A-Za-z_]\w*[.(])re");
    static const QRegularExpression lone_number(R"(^\s*\d*\.?\d+\s*$)");
    static const QRegularExpression spaced(R"(\d\)?(?:\s+[-+*/%<>=!&|^]+\s*|[-+*/%<>=!&|^]+\s+)\(?[\d.])");
    static const QRegularExpression in_brackets(R"(\(.*\d\s*[-+*/%<>=!&|^]+\s*[\d.].*\))");
    for (const QRegularExpression* sign : {&value, &lone_number, &spaced, &in_brackets})
        if (sign->match(text).hasMatch())
            return true;
    return false;
}

// "$first and $last" with its quotes: a text in any case.
bool is_in_quotes(QStringView text)
{
    return text.size() > 1 && text.startsWith('"') && text.endsWith('"') && text.count(u'"') == 2;
}

QString script_for(const QString& text)
{
    const QString trimmed = text.trimmed();
    if (trimmed.isEmpty())
        return text;
    if (is_in_quotes(trimmed))
        return sentence_script(QStringView(trimmed).sliced(1).chopped(1));
    if (looks_like_code(text))
        if (const auto code = read_code(trimmed))
            return *code;
    return with_decimal_points(trimmed) ? trimmed : sentence_script(text);
}

// Of a name in a script. Not said of a function, a module or an attribute, nor of the name of an argument.
bool is_variable_of_script(const QString& script, qsizetype start, qsizetype end)
{
    static const QRegularExpression no_variable(
        R"re((?:if|in|is|or|and|for|not|None|True|False|else|lambda)\b|math\.|(?:re|random|datetime)(?:\.\w+)+\()re"),
        named_argument(R"re([(,]\s*\w+=(?!=))re");
    const auto is_at = [&](const QRegularExpression& pattern, qsizetype place) {
        return pattern
            .match(script, place, QRegularExpression::NormalMatch,
                   QRegularExpression::AnchorAtOffsetMatchOption)
            .hasMatch();
    };
    const bool is_called = end < script.size() && script[end] == '(';
    if (is_at(no_variable, start) || begins_quotes(script, end) ||
        (is_called && is_known_function(QStringView(script).sliced(start, end - start))))
        return false;
    qsizetype before = start - 1;
    while (before > 0 && script[before].isSpace())
        --before;
    return before < 0 || !(QStringView(u".$").contains(script[start - 1]) || is_at(named_argument, before));
}

// In single quotes, where nothing but Python's escapes has a meaning.
QString quoted(const QString& words)
{
    const QString literal = string_literal(words);
    return literal.startsWith('\'') ? literal : "'" + literal.sliced(1).chopped(1).replace("'", "\\'") + "'";
}

// Behind a string, a number, a name or any other letter. A string that has no end goes on to that of the
// script.
qsizetype end_of_part(const QString& script, qsizetype place)
{
    if (!begins_quotes(script, place))
        return std::max({end_of_number(script, place), end_of_name(script, place), place + 1});
    const qsizetype end = end_of_quotes(script, place);
    return end == place ? script.size() : end;
}

// Code as users see it, with a dollar sign before each variable.
QString with_dollar_signs(const QString& script)
{
    QString text;
    for (qsizetype place = 0, end; place < script.size(); place = end) {
        end = end_of_part(script, place);
        const QString part = script.sliced(place, end - place);
        if (end_of_name(script, place) == end && is_variable_of_script(script, place, end))
            text += VARIABLE_PREFIX;
        text += holds_variable(part) ? quoted(text_of_literal(part).value_or(part)) : part;
    }
    return text;
}

QString shown(const QString& script)
{
    if (const auto words = text_of_literal(script))
        return script_for(*words) == string_literal(*words) ? *words : quoted(*words);
    if (const auto parts = parts_of_sentence(script)) {
        QString text;
        for (const SentencePart& part : *parts)
            text += part.is_value ? with_dollar_signs(part.content) : part.content;
        for (const QString& way : {text, "\"" + text + "\""})
            if (script_for(way) == script)
                return way;
    }
    const QString text = with_dollar_signs(script), in_brackets = "(" + text + ")";
    const bool needs_brackets =
        script_for(text) != script.trimmed() && script_for(in_brackets) == "(" + script + ")";
    return needs_brackets ? in_brackets : text;
}

std::optional<QString> typed_text_of(const QString& script)
{
    const qsizetype mark = script.lastIndexOf(TYPED);
    const auto text = mark < 0 ? std::nullopt : text_of_literal(script.sliced(mark + TYPED.size()));
    return text && script_for(*text) == script.first(mark) ? text : std::nullopt;
}

}

QString to_python(const QString& text)
{
    const QString script = script_for(text), again = shown(script);
    if (again == text || again == text.trimmed() || text.trimmed().isEmpty())
        return script;
    return script + TYPED.toString() + string_literal(text).replace('#', "\\x23");
}

QString to_display(const QString& script)
{
    const auto typed = typed_text_of(script);
    return typed ? *typed : shown(script);
}

bool is_text(const QString& text)
{
    const QString script = script_for(text);
    return text_of_literal(script) || parts_of_sentence(script);
}

}
