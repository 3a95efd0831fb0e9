/*
 * Guesses what a user meant by a typed text and offers an expression for it. Mostly a pattern
 * finds a candidate, and read_code must be able to read it before it is offered. An absent result
 * means that the advice does not apply. For conditions and variables, an empty string means that
 * it applies but that no readable form was found.
 */
#include "editor/core/expression/advice.h"

#include "editor/core/expression/brackets.h"
#include "editor/core/expression/code_reader.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/expression/string_literal.h"

#include <QRegularExpression>

namespace tarvik::editor {

std::optional<QString> with_decimal_points(const QString& text)
{
    // Turns "$price * 1.234,56" into "$price * 1234.56". The conditions at both ends keep it away
    // from lists such as "1,2,3", where a comma separates items.
    static const QRegularExpression number(R"((?<![\d.,\w])(\d{1,3}(?:\.\d{3})+|\d+),(\d+)(?![\d.,\w]))");
    QString changed;
    qsizetype end = 0;
    for (const QRegularExpressionMatch& match : number.globalMatch(text)) {
        changed += text.sliced(end, match.capturedStart() - end) + match.captured(1).remove('.') + "." +
                   match.captured(2);
        end = match.capturedEnd();
    }
    changed += text.sliced(end);
    // Offered only if something was replaced, a variable occurs, and the change is what makes the
    // text readable.
    const bool is_calculation = end > 0 && text.contains('$') && !read_code(text) && read_code(changed);
    return is_calculation ? std::optional(changed) : std::nullopt;
}

std::optional<QString> meant_as_text(const QString& text)
{
    // Whoever calculates puts blanks around a minus.
    static const QRegularExpression pattern(
        R"(^\$[\w.\[\]'$]+(?:(?:[-/&|]| (?:and|or|in|&|\|) )(?:\$[\w.\[\]'$]+|\d+))+$)");
    // "$day/$month" is offered in quotes, while "$a - $b" does not match. The pattern admits
    // neither double quotes nor backslashes, so nothing has to be escaped.
    const QString trimmed = text.trimmed();
    const bool may_be = pattern.match(trimmed).hasMatch() && read_code(trimmed);
    return may_be ? std::optional("\"" + trimmed + "\"") : std::nullopt;
}

// As mathematics, other languages and spreadsheets write it: "=>", "<>", "≥", "> =".
static QString comparison_sign(const QString& typed)
{
    const auto has = [&](QStringView signs) {
        return std::ranges::any_of(signs, [&](QChar sign) { return typed.contains(sign); });
    };
    const bool is_less = has(u"<≤"), is_greater = has(u">≥");
    // Has to be asked first, as "<>" contains both signs. After that the order of the signs does
    // not matter: "=>" and "> =" both give ">=", and a lone "=" gives "==".
    if (has(u"!≠") || (is_less && is_greater))
        return "!=";
    if (!is_less && !is_greater)
        return "==";
    return QString(is_less ? "<" : ">") + (has(u"=≤≥") ? "=" : "");
}

std::optional<QString> meant_as_condition(const QString& text)
{
    if (!is_text(text))
        return {};
    // In "total => 5" the parts are the name, an empty rest such as an index would fill, the sign
    // and the right side, which makes "$total >= 5".
    static const QRegularExpression comparison(
        R"(^\s*\$?([A-Za-z_]\w*)(\S*?)\s*([<>=!] =|[<>=!]{1,3}|[≤≥≠])\s*(\S.*?|)\s*$)");
    const QRegularExpressionMatch match = comparison.match(text);
    if (!match.hasMatch())
        return QString();
    const QString left =
        "$" + match.captured(1) + match.captured(2) + " " + comparison_sign(match.captured(3)) + " ";
    const QString right = match.captured(4);
    if (read_code(left + right))
        return left + right;
    if (const auto number = with_decimal_points(left + right))
        return number;
    static const QRegularExpression other_sign(R"(^[<>=!≤≥≠]+\s*[\d$])");
    // No value would ever be "open und $total > 5", or "> 5".
    const bool is_comparable = !right.contains('$') && !right.contains(other_sign);
    // The last attempt takes the right side as a text, so that a bare word, as in "status = open",
    // becomes a string literal.
    return is_comparable && read_code(left + string_literal(right)) ? left + string_literal(right)
                                                                    : QString();
}

std::optional<QString> meant_as_variable(const QString& text)
{
    const QString trimmed = text.trimmed();
    if (trimmed.isEmpty() || trimmed.contains(QRegularExpression("^['\"]")) || !is_text(text))
        return {};
    // Brackets are offered only with a comma, as "1, 2" may mean the list "[1, 2]". The variable
    // is tried first.
    for (const QString& way : {"$" + trimmed, "[" + trimmed + "]"})
        if (read_code(way) && !(way.startsWith('[') && !trimmed.contains(',')))
            return way;
    return QString();
}

std::optional<QString> mentioned_variable(const QString& text)
{
    // With Unicode properties a name such as "$größe" is found whole. A digit cannot come first,
    // so "$5" is an amount and not a variable.
    static const QRegularExpression variable(R"(\$[^\W\d]\w*)",
                                             QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch match = variable.match(text);
    return match.hasMatch() ? std::optional(match.captured()) : std::nullopt;
}

bool has_open_bracket(const QString& text)
{
    static const QRegularExpression value(R"((?:\$[A-Za-z_][\w.]*|\b([A-Za-z_]\w*))[(\[])");
    if (match_brackets(text).are_closed)
        return false;
    // A bracket counts only behind a variable or a known function, as in "$items[0", and not in
    // plain prose. If end_of_brackets gives back the place where it started, that bracket is never
    // closed.
    for (const QRegularExpressionMatch& match : value.globalMatch(text))
        if ((match.captured(1).isEmpty() || is_known_function(match.captured(1))) &&
            end_of_brackets(text, match.capturedEnd() - 1) == match.capturedEnd() - 1)
            return true;
    return false;
}

}
