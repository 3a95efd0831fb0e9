#include "editor/ui/expression/expression_check.h"

#include "editor/core/expression/brackets.h"
#include "editor/core/python/evaluator.h"

#include <QRegularExpression>

namespace tarvik::editor {

namespace {

// What is read from a table or a screen is a text, also where it looks like a number.
QString advice_on(const QString& error)
{
    static const QRegularExpression TEXT_FOR_NUMBER(
        "'str' and '(int|float)'|'(int|float)' and 'str'|sequence by non-int of type 'float'");
    return error.contains(TEXT_FOR_NUMBER) ? "This is a text. Make it a number with int() or float()."
                                           : error;
}

ExpressionResult result_of(const QString& text, const QString& script, const std::optional<PyRef>& variables)
{
    if (text.trimmed().isEmpty())
        return {.success = true, .value = PyRef(Value(""))};
    if (!match_brackets(text).are_closed)
        return {.error = "Mismatched or unclosed bracket(s)"};
    const ExpressionPreview found = preview(script.toStdString(), variables ? *variables : dict_of({}));
    return {.success = found.error.empty(),
            .value = found.value,
            .error = advice_on(QString::fromStdString(found.error)),
            .is_secret = found.is_secret};
}

}

ExpressionCheck check_expression(const QString& text, const QString& script,
                                 const std::optional<PyRef>& variables, const OutputWrapper& wrapper)
{
    ExpressionCheck check{.result = result_of(text, script, variables)};
    if (!check.result.value)
        return check;
    PyRef shown = *check.result.value;
    try {
        if (wrapper)
            shown = wrapper(shown);
    } catch (const std::exception& error) {
        check.wrapper_error = error.what();
    }
    check.type = QString::fromStdString(shown.type_name());
    check.text = QString::fromStdString(short_text(shown));
    return check;
}

}
