/*
 * Defines the two abstract block types that others can build on, and helpers that read a block's
 * parameters as text or as terms for generated code. optional_block extends base_block by one
 * parameter, and each of the two is built once, at its first use. Among the term helpers,
 * text_for_readers and localised share in_formats, which applies a support function to a lone
 * value or to each value within a sentence.
 */
#include "editor/core/block/base_blocks.h"

#include "editor/core/block/block.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/values/mail_account.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/text.h"
#include "tarvik/robot/waiting.h"

namespace tarvik::editor {

namespace {

// Older files hold a flag.
void mend_enable_mode(Block& block)
{
    // Only a boolean is rewritten, so a mode that is already text stays, and mending twice changes
    // nothing.
    if (const Value& mode = block["enable_execution"].value(); mode.is(Value::Kind::boolean))
        block.set("enable_execution", wrap_value(mode.truth() ? "Enabled" : "Disabled"));
}

}

const BlockType& base_block()
{
    static const BlockType type = [] {
        BlockType type{.key = {"tarvik_editor.actions.base", "BaseActionRoot"}, .is_abstract = true};
        type.parameters.add("enable_execution", "Run Action", values::text())
            .by_default("Enabled")
            .group(ACTION_STATE)
            .widget("enabled");
        // Ties the mending of the old flag to the type, so it sits with the parameter it concerns.
        type.complete = mend_enable_mode;
        return type;
    }();
    return type;
}

const BlockType& optional_block()
{
    static const BlockType type =
        BlockTypeBuilder(base_block(), "base", "BaseActionRootOptional", "Action")
            .parameters(ParameterTable()
                            .add("required_success", "Required success", values::boolean())
                            .by_default(true)
                            .group(ACTION_STATE))
            .with([](BlockType& type) { type.is_abstract = true; });
    return type;
}

Parameter wait_parameter(std::string label)
{
    return {
        .name = "wait", .label = std::move(label), .default_value = AnyMember{&enum_type(IMPLICIT_WAIT), 0}};
}

namespace {

// What the support function makes of the value, or of each one in a sentence.
Term in_formats(Term value, const char* function)
{
    const auto* typed = std::get_if<terms::Expression>(&value.kind());
    // Only an expression can be a sentence; other terms go straight to the support function.
    if (const auto parts = typed ? parts_of_sentence(QString::fromStdString(typed->code)) : std::nullopt) {
        std::vector<Term::Argument> arguments;
        for (const SentencePart& part : *parts) {
            std::string content = part.content.toStdString();
            // Plain parts pass unchanged, while values go through this function again, so a
            // sentence inside a value is taken apart as well.
            arguments.push_back(part.is_value ? in_formats(expression(std::move(content)), function)
                                              : Term(std::move(content)));
        }
        return support("sentence").call(std::move(arguments));
    }
    return support(function).call({std::move(value),
                                   {"locale_name", setting("locale_name")},
                                   {"locale_formats", setting("locale_formats")}});
}

}

std::string text_in(const Block& block, const char* parameter)
{
    // Null reads as an empty text, so callers need not tell an unset parameter from an empty one.
    return block[parameter].value().is_null() ? std::string() : block[parameter].value().as_text();
}

std::string text_shown(const Block& block, const std::string& parameter)
{
    const std::string text = block[parameter].text();
    const Parameter* field = block.type().parameters.find(parameter);
    // Comes before the look at the widget: an account's key is shown in its normalized form
    // whatever its widget is.
    if (field && field->hints.contains(MAIL_ACCOUNT_HINT))
        return normalize_vault_key(text);
    const Value* widget = field ? field->hints.find("widget") : nullptr;
    // These widgets hold code, which to_display turns into what users read. A value that is itself
    // a variable is left as its text.
    const bool is_code = widget && !values::is_variable(block[parameter]) &&
                         (*widget == Value("variable-select") || *widget == Value("condition") ||
                          *widget == Value("variable"));
    return is_code ? to_display(QString::fromStdString(text)).toStdString() : text;
}

std::string shortened(const std::string& text, std::size_t limit)
{
    std::u32string letters = to_code_points(text);
    // Counts code points, not bytes, so no letter is cut apart. With a limit of 10, a text of 12
    // letters keeps 7 and gains three dots. The limit has to be at least 3, since the subtraction
    // is unsigned.
    return letters.size() <= limit ? text : to_utf8(letters.substr(0, limit - 3)) + "...";
}

Term expression_in(const Block& block, const char* parameter)
{
    const std::string& code = block[parameter].value().as_text();
    // Blank code counts as not set and raises the block's own error, which names the parameter.
    // Otherwise the code is passed on untrimmed.
    if (trim(code).empty())
        throw block.not_set_error(parameter);
    return expression(code);
}

Term text_for_readers(const std::string& code)
{
    return in_formats(expression(code), "as_text");
}

Term localised(Term value)
{
    return in_formats(std::move(value), "format_to_locale");
}

std::vector<Term::Argument> named(const Block& block, std::initializer_list<const char*> parameters)
{
    std::vector<Term::Argument> arguments;
    for (const char* parameter : parameters)
        arguments.emplace_back(parameter, block[parameter].term());
    return arguments;
}

}
