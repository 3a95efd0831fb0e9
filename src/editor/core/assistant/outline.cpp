#include "editor/core/assistant/outline.h"

#include "editor/core/assistant/seen.h"
#include "editor/core/log/editor_log.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

#include <set>

namespace tarvik::editor {

namespace {

// "ClickAction (id=3, parent_id=2, enable_execution='Enabled')"
std::string line_of(const Block& block, std::vector<std::string> details = {})
{
    std::map<std::string, Value> parameters; // in the order of their names
    for (const auto& [name, value] : block.values())
        parameters.emplace(name, seen(value));
    for (const auto& [name, value] : parameters)
        if (!value.is_null())
            details.push_back(name + "=" + printed(value));
    const std::string& type = block.type().key.name;
    return details.empty() ? type : fmt::format("{} ({})", type, join(details, ", "));
}

class OutlineWriter
{
public:
    explicit OutlineWriter(bool includes_ids) : includes_ids_(includes_ids) {}

    void write(const std::vector<BlockPtr>& blocks, const std::string& position = {}, std::size_t depth = 0,
               int parent = 0)
    {
        int place = 0;
        for (const BlockPtr& block : blocks) {
            if (!block->type().include_in_serialization)
                continue;
            const int number = ++count_;
            const std::string here = fmt::format("{}{}", position, ++place);
            lines_.push_back(std::string(2 * depth, ' ') + here + ". " +
                             line_of(*block, ids(*block, number, parent)));
            if (block->type().stores_children)
                write(block->children(), here + ".", depth + 1, number);
        }
    }

    Outline outline()
    {
        return {lines_.empty() ? "No actions defined." : join(lines_, "\n"), std::move(blocks_)};
    }

private:
    std::vector<std::string> ids(const Block& block, int number, int parent)
    {
        if (!includes_ids_)
            return {};
        if (known_.insert(block.unique_id()).second)
            blocks_.emplace(std::to_string(number), block.unique_id());
        else
            get_editor_logger("llm.actions").error("Two blocks have the id " + block.unique_id() + ".");
        std::vector<std::string> ids{fmt::format("id={}", number)};
        if (parent > 0)
            ids.push_back(fmt::format("parent_id={}", parent));
        return ids;
    }

    const bool includes_ids_;
    int count_ = 0;
    std::vector<std::string> lines_;
    PositionalIds blocks_;
    std::set<std::string> known_;
};

Outline outline_of(const std::vector<BlockPtr>& blocks, bool includes_ids)
{
    OutlineWriter writer(includes_ids);
    writer.write(blocks);
    return writer.outline();
}

}

Outline get_action_list_text_with_id_map(const std::vector<BlockPtr>& blocks)
{
    return outline_of(blocks, true);
}

std::string get_action_list_text(const std::vector<BlockPtr>& blocks)
{
    return outline_of(blocks, false).text;
}

std::vector<std::string> serialize_actions_for_descriptions(const std::vector<BlockPtr>& blocks)
{
    std::vector<std::string> lines;
    for (const BlockPtr& block : blocks)
        lines.push_back(line_of(*block));
    return lines;
}

}
