/*
 * Keeps stored blocks that cannot be built as placeholders, and turns them back once their class
 * is known. keep_lost_block packs the original class and parameters into a block of the type
 * lost_block; before_it_was_lost unpacks them, and rebuild_lost_block uses that form to create the
 * real block. Enable mode and required success take a path of their own, because users may change
 * them on the placeholder, so packing and unpacking must treat the names in STATE alike. Running a
 * placeholder or exporting it to Python throws.
 */
#include "editor/core/block/lost_block.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/lost_parameters.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

constexpr std::string_view STATE[]{"enable_execution", "required_success"}; // which users may still change

// Falls back to `otherwise` when the value is missing, has no content or is not text, so a damaged
// file still yields a usable name.
std::string text_in(const ParameterValues& values, std::string_view name, const char* otherwise)
{
    auto* value = values.find(name);
    return value && value->content() && value->value().is_text() ? value->value().as_text() : otherwise;
}

ClassKey lost_class(const ParameterValues& values)
{
    return {text_in(values, "class_path", "unknown"), text_in(values, "class_name", "Unknown")};
}

BlockInfo why_lost(const Block&)
{
    return {{"", T("InvalidAction",
                   "Action not compatible with new version or an import error occured. Please remove "
                   "this action and make a new one.")
                     .toStdString()}};
}

// A lost block of class RightClick reads "Invalid - RightClick", so users can tell what stood
// there.
QString lost_caption(const Block& block)
{
    return fill(T("InvalidAction", "Invalid - {}"), {block["class_name"].text()});
}

}

const BlockType& lost_block()
{
    static const BlockType type =
        BlockTypeBuilder(base_block(), "recovery", "InvalidAction", "Invalid Action")
            .icon(ActionIcons::WARNING)
            .parameters(ParameterTable()
                            .add("class_path", "Class path", values::text())
                            .add("class_name", "Class name", values::text())
                            .add("action_parameters", "Parameters", values::lost_parameters())
                            .add("required_success", "Required success", values::boolean())
                            .by_default(true)
                            .group(ACTION_STATE))
            .with([](BlockType& type) {
                type.caption = lost_caption;
                type.info = why_lost;
                // Throws instead of doing nothing, so that a step which could not be read is not
                // passed over silently.
                type.run = [](Block&, ActionContext&) {
                    throw RuntimeError(
                        "Invalid action cannot be executed. Please remove this action and create a new one.");
                };
                type.script = [](const Block&, PythonGenerationContext&) {
                    throw RuntimeError("Invalid action cannot be converted to Python. Please remove this "
                                       "action and create a new one.");
                };
            });
    return type;
}

BlockPtr keep_lost_block(const ClassKey& key, ParameterValues values, std::vector<BlockPtr> children,
                         std::string unique_id)
{
    // A placeholder read from a file has the placeholder's own key. Its real class then comes from
    // its values; taking `key` would wrap one placeholder in another and bury the real class.
    const bool is_lost_again = key == lost_block().key;
    const ClassKey lost = is_lost_again ? lost_class(values) : key;
    get_editor_logger("invalid_action")
        .warning(fmt::format("Invalid action kept during deserialization - class: `('{}', '{}')`",
                             lost.module, lost.name));
    // A copy, since `values` is still searched below while entries are erased from `parameters`.
    ParameterValues own, parameters = values;
    if (is_lost_again) {
        auto* kept = values.find("action_parameters");
        parameters = kept ? kept->fields() : ParameterValues();
    }
    // A readable state moves to the placeholder and leaves the kept parameters, so it is held
    // once. One with lost content stays among the parameters as it came.
    for (std::string_view name : STATE)
        if (auto* value = values.find(name); value && !has_lost(*value)) {
            own.set(name, *value);
            parameters.erase(name);
        }
    own.set("class_path", ParameterValue(values::text(), lost.module));
    own.set("class_name", ParameterValue(values::text(), lost.name));
    own.set("action_parameters", values::lost_parameters(std::move(parameters)));
    return Block::create(lost_block(), std::move(own), std::move(children), std::move(unique_id));
}

BlockPtr rebuild_lost_block(Block& lost)
{
    ClassKey key = lost_class(lost.values());
    const BlockType* type = find_block_type(key);
    // A class that resolves to the placeholder itself counts as unknown, too. The comparison of
    // addresses works because lost_block returns the same static object on each call.
    if (!type || type == &lost_block())
        return nullptr;
    try {
        ParameterValues values = before_it_was_lost(lost).values;
        // Completed before the check, which then covers the parameters of the type as it is now.
        // If something is still lost, the placeholder stays.
        values.complete(type->parameters);
        if (values.has_lost(type->parameters))
            return nullptr;
        return Block::create(*type, std::move(values), lost.children(), lost.unique_id());
    } catch (const std::exception& error) {
        get_editor_logger("invalid_action")
            .exception(fmt::format("Failed to reconstruct `('{}', '{}')`; keeping InvalidAction", key.module,
                                   key.name),
                       error);
        return nullptr;
    }
}

StoredForm before_it_was_lost(const Block& lost)
{
    StoredForm form{lost_class(lost.values()), {}};
    const ParameterValues& parameters = lost["action_parameters"].fields();
    // Takes a state from the placeholder only if the kept parameters lack it. If enable_execution
    // was unreadable and stayed among them, that original value goes into the form, not the one
    // the placeholder shows.
    for (std::string_view name : STATE)
        if (!parameters.find(name))
            form.values.set(name, lost[name]);
    for (const auto& [name, value] : parameters)
        form.values.set(name, value);
    return form;
}

}
