/*
 * Finds the maker of a control by the type of a parameter and its "widget" hint. make_control()
 * looks for a row that matches both, then falls back on a choice box for types with members, then
 * on the wait control, and throws when none of them fits. The rows come first, so a type with
 * members that has a row of its own gets that control and not the choice box. The hints are read
 * through hint(), which the makers use as well.
 */
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/tables.h"
#include "editor/ui/fields/control.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/robot/waiting.h"

namespace tarvik::editor {

namespace {

struct Row
{
    // Compared by address, so it has to be the very object that the function in values returns.
    const ValueType* type;
    std::string_view widget; // as the hint "widget" has it
    MakeControl* make;
};

const std::vector<Row>& rows()
{
    static const std::vector<Row> rows{
        {&values::text(), "", text_control},
        {&values::text(), "textarea", text_area_control},
        {&values::text(), "label", label_control},
        {&values::text(), "python-code", code_control},
        {&values::text(), "filepath", path_control},
        {&values::text(), "url", url_control},
        {&values::text(), "enabled", run_state_control},
        {&values::text(), "sql-driver", driver_control},
        {&values::text(), "encoding", encoding_control},
        {&values::text(), "delimiter", delimiter_control},
        {&values::text(), "transfer-type", transfer_type_control},
        {&values::text(), "mail-account", mail_account_control},
        {&values::text(), "variable-select", expression_control},
        {&values::text(), "condition", condition_control},
        {&values::text(), "variable", variable_control},
        {&values::text(), "variable-name", variable_name_control},
        {&values::integer(), "", number_control},
        {&values::real(), "", decimal_control},
        {&values::boolean(), "", switch_control},
        {&values::boolean(), "loop-type", loop_type_control},
        {&values::keys(), "", key_control},
        {&values::keys(), "modifiers", modifiers_control},
        {&values::image(), "", image_control},
        {&values::assignment(), "", assignment_control},
        {&values::ai_prompt(), "", prompt_control},
        {&values::find_method(), "", flags_control},
        {&values::search_table(), "", search_table_control},
        {&values::text_table(), "", text_table_control},
        {&values::text_table(), "process-text", text_table_control},
        {&values::text_table(), "input-form-values", text_table_control},
    };
    return rows;
}

// A parameter without a type of its own takes several kinds of values; those of waits are the only ones.
bool is_wait(const Parameter& parameter)
{
    // The type of the default's member tells a wait from other parameters without a type; without
    // a default it is no wait.
    const auto* usual = parameter.default_value ? parameter.default_value->get_if<AnyMember>() : nullptr;
    return !parameter.type && usual && usual->type == &enum_type(IMPLICIT_WAIT);
}

}

Control make_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    // A hint that is missing or no text counts as the empty name, which the plain rows carry.
    const std::string widget = hint(parameter, "widget").is_text() ? hint(parameter, "widget").as_text() : "";
    // A text that may be none gets the same controls as any text.
    const ValueType* type = parameter.type == &values::text_or_none() ? &values::text() : parameter.type;
    // Both have to match: a text with an unlisted widget finds no row, not even that of the plain
    // line.
    for (const Row& row : rows())
        if (row.type == type && row.widget == widget)
            return row.make(parameter, context);
    // A null type gives null here as well, so parameters without a type go on to the check for
    // waits.
    if (dynamic_cast<const MembersType*>(type))
        return choice_control(parameter, context);
    if (is_wait(parameter))
        return wait_control(parameter, context);
    // Without a type the message names the parameter instead, as in "Unknown type of 'delay'".
    throw RuntimeError("Unknown type " + (type ? type->key().name : "of '" + parameter.name + "'") +
                       (widget.empty() ? "" : " with the widget '" + widget + "'"));
}

const Value& hint(const Parameter& parameter, std::string_view name)
{
    // Lives until the program ends, so the returned reference is valid without a hint too.
    static const Value none;
    const Value* found = parameter.hints.find(name);
    return found ? *found : none;
}

QString placeholder(const Parameter& parameter)
{
    const Value& text = hint(parameter, "placeholder");
    return text.is_text() ? T("field_help", text.as_text().c_str()) : QString();
}

}
