/*
 * Defines the two AI blocks: "Prompt Actions", which holds a prompt together with the blocks made
 * for it, and "AI Read", which turns a document into structured data. The value of a prompt
 * carries a hash of its children in "actions_hash"; remember_actions writes it, and
 * are_as_generated compares it with the children as they stand. Snapshots wrap copies of blocks in
 * a block of their own, which kept and snapshot_in convert to a plain value and back.
 * take_new_actions reads blocks that arrive in the prompt's value in that same form and hands them
 * to the caller.
 */
#include "editor/core/blocks/ai.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/block/content_hash.h"
#include "editor/core/blocks/families.h"
#include "editor/core/python/reference.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/data.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/tables.h"

namespace tarvik::editor {

namespace {

void remember_actions(Block& prompt)
{
    // Works on a copy and sets it as a whole, so the other entries of the prompt's value survive.
    Value data = prompt["prompt"].value();
    data.as_map()["actions_hash"] = calculate_actions_hash(prompt.children());
    prompt.set("prompt", {values::ai_prompt(), std::move(data)});
}

BlockInfo prompt_info(const Block& block)
{
    constexpr const char* context = "GenerateEditorAction";
    BlockInfo info;
    if (std::string title = text_in(block, "title"); !title.empty())
        info.emplace_back(T(context, "Title").toStdString(), std::move(title));
    // Long prompts are cut with a limit of 100; the title's row above is left out when there is
    // none.
    info.emplace_back(T(context, "Prompt").toStdString(), shortened(block["prompt"].text(), 100));
    info.emplace_back(T(context, "Actions").toStdString(), std::to_string(block.children().size()));
    return info;
}

// The names of the fields to fill, with their types as Python has them.
Value fields(const Block& block)
{
    ValueMap fields;
    // The first column is the name and the last one the type: a row with "age" and "int" becomes
    // the entry "age" with the result of check_allowed_types("int", False). Without content the
    // map stays empty.
    if (const auto& rows = block["values"].content())
        for (const Value& row : rows->as_list())
            fields.set(row.as_list().at(0), PyRef::imported("tarvik_editor.sandbox", "check_allowed_types")
                                                .call({row.as_list().back(), Value(false)})
                                                .value());
    return fields;
}

Steps read(const Block& block)
{
    // Empty instructions are passed as an empty text, so the call has its fourth positional
    // argument either way.
    const ParameterValue& instructions = block["instructions"];
    return {assign(text_in(block, "source_to_save"),
                   support("process_document_to_structured_data")
                       .call({the_robot(),
                              block["source"].term(),
                              fields(block),
                              instructions.content() ? instructions.term() : "",
                              {"method", text_source_method(block["source"])},
                              {"image_context_enabled", block["image_context_enabled"].term()},
                              {"json_schema", text_in(block, "json_schema")}}))};
}

}

bool are_as_generated(const Block& prompt)
{
    return prompt["prompt"].value()["actions_hash"] == Value(calculate_actions_hash(prompt.children()));
}

BlockPtr snapshot(const std::vector<BlockPtr>& blocks)
{
    std::vector<BlockPtr> copies;
    // Types that are not meant for files are left out here as well, so a snapshot can have fewer
    // blocks than the list it was made from.
    for (const BlockPtr& block : blocks)
        if (block->type().include_in_serialization)
            copies.push_back(block->copy(true));
    return Block::create(action_block(), {}, std::move(copies));
}

Value kept(const BlockPtr& snapshot)
{
    if (!snapshot)
        return {};
    StoredWriter writer;
    Value stored = snapshot->write(writer);
    // The writer's document is read back at once, because the prompt's value needs plain data
    // rather than the stored form.
    const StoredReader reader(writer.document_value(std::move(stored)));
    return reader.plain(reader.root());
}

BlockPtr snapshot_in(const Value& kept)
{
    const StoredReader reader;
    if (!kept.truth())
        return nullptr;
    // A single block is the wrapper that snapshot made. A list has no wrapper, so one is built
    // around it below, and callers find the blocks among the children in both cases.
    if (!kept.is_list())
        return Block::read(kept, reader, true);
    std::vector<BlockPtr> blocks; // as older files have them
    for (const Value& block : kept.as_list())
        blocks.push_back(Block::read(block, reader, true));
    return Block::create(action_block(), {}, std::move(blocks));
}

// An empty vector is not the same as nothing: it means that new actions came and that there are
// none inside.
std::optional<std::vector<BlockPtr>> take_new_actions(Block& block)
{
    if (!block.is(prompt_block()))
        return {};
    Value data = block["prompt"].value();
    const BlockPtr made = snapshot_in(data["actions"]);
    if (!made)
        return {};
    // Removed from the value so that a second call does not deliver the same blocks again.
    data.as_map().erase("actions");
    block.set("prompt", {values::ai_prompt(), std::move(data)});
    // A copy of the list, because remove_child changes the children of `made` during the loop.
    // Afterwards the blocks have left the wrapper and can be put elsewhere.
    std::vector<BlockPtr> actions = made->children();
    for (const BlockPtr& action : actions)
        made->remove_child(*action);
    return actions;
}

// clang-format off
const BlockType& prompt_block()
{
    static const BlockType type = BlockTypeBuilder(action_block(), "ai", "GenerateEditorAction", "Prompt Actions")
        .menu(ActionMenuPath::AI, 1).offered_at(ActionMenuTarget::ALL).icon(ActionIcons::AI_PROMPT)
        .parameters(ParameterTable()
            .add("title", "Title", values::text()).by_default("")
            .add("prompt", "Prompt", values::ai_prompt()).by_default(values::new_ai_prompt()))
        .info(prompt_info)
        .completed_by([](Block& block) {
            // Only a missing hash is filled in, with the present children as the reference.
            // Renewing an existing one would hide the user's changes from are_as_generated.
            if (!block.children().empty() && block["prompt"].value()["actions_hash"].is_null())
                remember_actions(block);
        });
    return type;
}

std::vector<const BlockType*> ai_blocks()
{
    static const BlockType ai_read = BlockTypeBuilder(base_block(), "ai", "ProcessTextAction", "AI Read")
        .menu(ActionMenuPath::AI).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::SCAN)
        .parameters(ParameterTable()
            .add(text_source_parameter("source", "Source Type"))
            .add("instructions", "Instructions", values::text()).widget("textarea")
                .placeholder("Extract person's age, name and address from the document.")
            .add("image_context_enabled", "Send image context", values::boolean()).by_default(false)
                .tooltip("Sends image's context to the AI model for better results.")
            .add("source_to_save", "Save to variable", values::text()).by_default("processed_text")
            .add("values", "Extract template", values::text_table()).widget("process-text")
            .add("json_schema", "Custom JSON schema", values::text()).by_default("").optional().advanced().widget("textarea"))
        .steps(read);
    return {&prompt_block(), &ai_read};
}
// clang-format on

}
