/*
 * Evaluates the text of an expression input and prepares what the status line shows of it. Blank
 * text and open brackets are settled first, without evaluating the script. Otherwise the script is
 * previewed as a whole or, with a wrapper and a script that splits into a sentence, part by part.
 * check_expression() then applies the wrapper for display only and leaves the value in the result
 * as it was found.
 */
#include "editor/ui/expression/expression_check.h"

#include "editor/core/expression/advice.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/run/failure_sentence.h"
#include "editor/core/texts/translation.h"

#include <QRegularExpression>

namespace tarvik::editor {

namespace {

// What is read from a table or a screen is a text, also where it looks like a number. And in a project that
// was just opened no variable has a value.
QString advice_on(const std::string& error)
{
    // Parts of Python's own TypeError messages. "5" + 1 or 1 + "5" names 'str' beside a number
    // type, and "5" * 2.0 complains of a "sequence by non-int of type 'float'".
    static const QRegularExpression TEXT_FOR_NUMBER(
        "'str' and '(int|float|str)'|'(int|float)' and 'str'|sequence by non-int of type '(float|str)'"),
        UNKNOWN("^name ('.*?') is not defined");
    const QString text = QString::fromStdString(error);
    if (text.contains(TEXT_FOR_NUMBER))
        return T("VariableDropDown", "This is a text. Make it a number with int() or float().");
    // The quotes belong to the captured part, so "name 'total' is not defined" gives "'total' has
    // no value yet."
    if (const auto unknown = UNKNOWN.match(text); unknown.hasMatch())
        return fill(T("VariableDropDown",
                      "{} has no value yet. Run the blocks before this one, or correct the name."),
                    {unknown.captured(1)});
    return error_sentence(error);
}

ExpressionResult result_of(const QString& script, const PyRef& variables)
{
    // No error counts as success, even when there is no value; callers have to test both.
    const ExpressionPreview found = preview(script.toStdString(), variables);
    return {.success = found.error.empty(),
            .value = found.value,
            .error = advice_on(found.error),
            .is_secret = found.is_secret};
}

// In a sentence, the wrapper is for each of its values.
ExpressionResult result_of(const std::vector<SentencePart>& parts, const PyRef& variables,
                           const OutputWrapper& wrapper)
{
    ExpressionResult all{.success = true};
    std::vector<PyRef> values;
    for (const SentencePart& part : parts) {
        // Fixed text leaves success at false, which does no harm because the next check looks at
        // value parts only.
        const ExpressionResult result = part.is_value
                                            ? result_of(part.content, variables)
                                            : ExpressionResult{.value = Value(part.content.toStdString())};
        // The first part without a value ends the sentence, and its own result stands for the
        // whole.
        if (part.is_value && !(result.success && result.value))
            return result;
        // One secret part makes the whole sentence secret.
        all.is_secret |= result.is_secret;
        values.push_back(part.is_value ? wrapper(*result.value) : *result.value);
    }
    all.value = PyRef::imported("tarvik_editor.support", "sentence").call(values);
    return all;
}

ExpressionResult result_of(const QString& text, const QString& script, const PyRef& variables,
                           const OutputWrapper& wrapper)
{
    if (text.trimmed().isEmpty())
        return {.success = true, .value = PyRef(Value(""))};
    if (has_open_bracket(text))
        return {.error = "Mismatched or unclosed bracket(s)"};
    // Without a wrapper there is nothing to apply to single values, so the script is evaluated in
    // one piece.
    const auto parts = wrapper ? parts_of_sentence(script) : std::nullopt;
    if (!parts)
        return result_of(script, variables);
    // A wrapper or the joining call may throw; here that becomes the error of the result.
    try {
        return result_of(*parts, variables, wrapper);
    } catch (const std::exception& error) {
        return {.error = error.what()};
    }
}

}

ExpressionCheck check_expression(const QString& text, const QString& script,
                                 const std::optional<PyRef>& variables, const OutputWrapper& wrapper)
{
    ExpressionCheck check{.result = result_of(text, script, variables ? *variables : dict_of({}), wrapper)};
    // Type and text stay empty when there is no value to describe.
    if (!check.result.value)
        return check;
    PyRef shown = *check.result.value;
    try {
        if (wrapper)
            shown = wrapper(shown);
    } catch (const std::exception& error) {
        // The assignment did not take place, so type and text below describe the value without the
        // wrapper, and the result itself still counts as it was.
        check.wrapper_error = error.what();
    }
    check.type = QString::fromStdString(shown.type_name());
    check.text = QString::fromStdString(short_text(shown));
    return check;
}

}
