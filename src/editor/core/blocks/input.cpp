/*
 * Defines the blocks that put a value into a variable: one searches the screen and keeps something
 * of what it found, the other stores a constant. Each builds its assignment as terms from the
 * block's parameters. The search block has its own run function, which carries out the same steps
 * and then looks at the variable they set, to warn when nothing was found.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "input_actions";

// What is kept of a box that was found.
const char* selector(GetCommandResult kept, bool is_secret)
{
    // Each result is the source of a Python lambda that gets the box, or a false value when
    // nothing was found. A missing box becomes None, except for visibility, where it becomes
    // False. The secret flag matters in the default case alone: a regex match or a visibility is
    // not wrapped.
    switch (kept) {
    case GetCommandResult::REGEX:
        return "lambda box: convert_match_to_dict(box.regex_match) if box else None";
    case GetCommandResult::IS_VISIBLE:
        return "lambda box: bool(box)";
    default:
        return is_secret ? "lambda box: tarvik.Secret(box.plain_text) if box else None"
                         : "lambda box: box.plain_text if box else None";
    }
}

Steps get(const Block& block)
{
    const auto kept = chosen<GetCommandResult>(block["result_type"]);
    // A timeout must not raise here, since the selectors turn a missing box into a result of their
    // own.
    Term found = robot("wait_for")
                     .call({block["search_object"].term(),
                            {"timeout", block["timeout"].term()},
                            {"ignore_timeout_exception", true}});
    // A raw result is what wait_for gave, with no selector around it, so the secret flag has no
    // effect on it.
    if (kept != GetCommandResult::RAW)
        found = support("process_get_result")
                    .call({found,
                           source(selector(kept, block["result_is_secret"].value().truth())),
                           {"locale_name", setting("locale_name")}});
    return {assign(text_in(block, "variable_name"), found)};
}

// Scenarios may rely on that None, so it is no failure; but who types or sends it must know.
void run_get(Block& block, ActionContext& context)
{
    // The steps must run first, because the check below reads the variable that they assign. A
    // visibility result of False is not None and brings no warning.
    context.carry_out(get(block), block);
    const std::string name = text_in(block, "variable_name");
    if (context.variables()[Value(name)].is_none())
        context.warn(
            block,
            fill(T("GetAction", "Nothing was found, so the variable '{}' is None."), {name}).toStdString());
}

Steps set_constant(const Block& block)
{
    // Spaces around the name are dropped, so " total " assigns to total, and a name of spaces
    // alone counts as empty.
    std::string name = trim(text_in(block, "variable_name"));
    if (name.empty())
        throw ExportValidationError("Constant action has no variable name set.");
    return {assign(std::move(name), block["value"].term())};
}

}

// clang-format off
std::vector<const BlockType*> input_blocks()
{
    using enum ActionMenuTarget;

    static const BlockType get_action = BlockTypeBuilder(optional_block(), MODULE, "GetAction", "Get")
        .menu(ActionMenuPath::TOOLS, 1).offered_at(ALL).icon(ActionIcons::SCAN).pinned(7)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object"))
            .add("variable_name", "Variable name", values::text()).widget("variable-name")
            .add("timeout", "Timeout", values::integer()).by_default(60).advanced()
            .add("result_type", "Result type", values::choice<GetCommandResult>()).by_default("text").advanced()
            .add("result_is_secret", "Result is secret", values::boolean()).by_default(false).advanced())
        .needs({{"variable_name", "Variable name is empty!"}})
        .info({{"Set", "variable_name"}, {"To", "search_object"}})
        .steps(get)
        .with([](BlockType& type) { type.run = run_get; });

    // The value has four choices of type, and set_constant takes the term of whichever is chosen.
    // The type declares no needs, so the empty name is caught in set_constant.
    static const BlockType constant = BlockTypeBuilder(base_block(), MODULE, "ConstantAction", "Constant")
        .menu(ActionMenuPath::TOOLS, 4).offered_at(SIDEBAR).icon(ActionIcons::TEXT_NUMBER)
        .parameters(ParameterTable()
            .add("variable_name", "Variable name", values::text()).widget("variable-name")
            .add({.name = "value", .label = "Value",
                  .choices = {{.label = "String", .type = &values::text(), .hints = {{"can_be_secret", true}}},
                              {.label = "Integer", .type = &values::integer()},
                              {.label = "Decimal number", .type = &values::real()},
                              {.label = "Boolean", .type = &values::boolean()}}}))
        .info({{"Set", "variable_name"}, {"To", "value"}})
        .steps(set_constant);

    // The types are static, so these pointers stay valid after the call and are the same on each
    // call.
    return {&get_action, &constant};
}
// clang-format on
}
