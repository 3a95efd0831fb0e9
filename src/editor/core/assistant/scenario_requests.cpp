/*
 * Builds the two requests that come from words: one for new blocks at a chosen place, one for
 * blocks whose descriptions were edited. Both start from the described children of the root and
 * leave the outline to `operations_request`. They differ in order: an insertion needs the finished
 * outline before its prompt can be written, whereas an edit first compares two views to find the
 * prompt and the blocks to send.
 */
#include "editor/core/assistant/scenario_requests.h"

#include "editor/core/assistant/change_hints.h"
#include "editor/core/assistant/context_window.h"
#include "editor/core/assistant/described_blocks.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

// Lines that say the same would else be taken for each other. The marks are none of what the service reads.
ViewText marked_text(const std::vector<BlockPtr>& blocks, const Descriptions& descriptions)
{
    ViewText text = build_view_text(blocks, descriptions, {}, {}, false);
    // Ids and lines run in parallel. A line without an id belongs to no block and gets no mark.
    for (std::size_t i = 0; i < text.ids.size(); ++i)
        if (!text.ids[i].empty())
            text.lines[static_cast<qsizetype>(i)] += " [ID=" + QString::fromStdString(text.ids[i]) + "]";
    return text;
}

}

OperationsRequest insertion_request(const Block& root, const InsertionPlace& place,
                                    const std::string& instruction, Surroundings surroundings)
{
    const std::vector<BlockPtr> blocks = described(root.children());
    // The prompt stays empty at first, since the numbers it mentions exist only once the outline
    // does.
    OperationsRequest request = operations_request({}, std::move(surroundings), blocks);
    const auto number = [&](const std::string& id, const char* otherwise) {
        // Looks up the outline backwards, from a block's id to its number. With {"7", "k3J"},
        // inserting after "k3J" gives "after_id=7".
        const auto found = std::ranges::find(request.outline.ids, id, &PositionalIds::value_type::second);
        return found == request.outline.ids.end() ? otherwise : found->first;
    };
    // A parent takes precedence over a neighbour. The top of a scenario is expressed as "before"
    // its first block; with no blocks there is none to name, and the last case applies.
    const std::string anchor = !place.parent.empty() ? "with parent_id=" + number(place.parent, "end")
                               : place.after == TOP_ANCHOR_UID && !blocks.empty()
                                   ? "before_id=" + number(blocks.front()->unique_id(), "1")
                                   : "after_id=" + number(place.after, "end");
    request.prompt = "INSERT new action " + anchor + ": \"" + instruction + "\"";
    return request;
}

OperationsRequest edits_request(const Block& root, const Descriptions& descriptions,
                                const Descriptions& before_edits, std::size_t limit,
                                Surroundings surroundings)
{
    // The former texts are laid over the present ones, so both views show the same blocks and
    // differ just where the user has edited.
    Descriptions old = descriptions;
    for (const auto& [id, description] : before_edits)
        old[id] = description;
    const std::vector<BlockPtr> blocks = described(root.children());
    const ViewText before = marked_text(blocks, old);
    const QStringList after = marked_text(blocks, descriptions).lines;
    // The outline is made from this selection too, so the prompt and the outline speak of the same
    // blocks.
    const std::vector<BlockPtr> context = resolve_context_scope(blocks, limit, before, after);
    return operations_request(build_llm_prompt(context, before, after), std::move(surroundings), context);
}

}
