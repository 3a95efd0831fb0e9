#include "editor/core/assistant/operations.h"

#include "editor/core/assistant/conversion.h"
#include "editor/core/assistant/reply_ids.h"
#include "editor/core/assistant/reply_tree.h"
#include "editor/core/assistant/seen.h"
#include "editor/core/assistant/tree_operations.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/primitive.h"

#include <algorithm>
#include <set>

namespace tarvik::editor {

namespace {

using cloud::ActionsOperation;
using References = Mapping<cloud::Argument>;

bool has_arguments(const cloud::Action& action)
{
    return !action.args.empty() || !action.kwargs.empty();
}

// Where new blocks inside this one belong; null when it holds none.
Block* container_in(Block& block, const std::string& branch = {})
{
    if (block.is(condition_block()))
        return (branch == "else" ? block.children().back() : block.children().front()).get();
    return block.type().modify_children ? &block : nullptr;
}

// The outline shows the branches of a condition as blocks, and so does the service at times. Empty for
// others.
std::string branch_meant_by(const cloud::Action& action)
{
    return action.data_type == truthy_block().key.name  ? "if"
           : action.data_type == falsy_block().key.name ? "else"
                                                        : "";
}

// What stands inside a block, without the branches that are part of it.
std::vector<BlockPtr> take_contents(Block& block)
{
    std::vector<BlockPtr> contents;
    for (const BlockPtr& child : std::vector(block.children()))
        if (is_structural(*child))
            std::ranges::move(take_contents(*child), std::back_inserter(contents));
        else {
            block.remove_child(*child);
            contents.push_back(child);
        }
    return contents;
}

// Gives the block what the action says. Of the parameters that it leaves out, those with a default get that.
bool update_values(Block& block, const GivenValues& action)
{
    const BlockPtr defaults = Block::create(block.type());
    bool has_changed = false;
    for (const Parameter& parameter : block.type().parameters) {
        const ParameterValue* given = action.values.find(parameter.name);
        const ParameterValue& old = block[parameter.name];
        if (!given) {
            given = &(*defaults)[parameter.name];
            if (action.refused.contains(parameter.name) || !given->is_set() || &given->type() != &old.type())
                continue;
        }
        if (seen(*given) == seen(old) && given->type().key() == old.type().key())
            continue;
        block.set(parameter.name, ParameterValue(*given));
        has_changed = true;
    }
    return has_changed;
}

// Applies one proposal to one scenario.
class Application
{
public:
    explicit Application(Block& root) : root_(root) {}

    OperationResult run(const ActionOperationsResponse& proposal)
    {
        variables_ = proposal.variables;
        variables_.merge(names_set_by(root_));
        using Step = void (Application::*)(const cloud::ActionOperationItem&);
        const std::pair<ActionsOperation, Step> steps[]{
            {ActionsOperation::CREATE, &Application::create},
            {ActionsOperation::UPDATE, &Application::update},
            {ActionsOperation::DELETE, &Application::remove},
            {ActionsOperation::UNKNOWN, &Application::keep_reason}};
        for (const auto& [operation, step] : steps)
            for (const cloud::ActionOperationItem& item : proposal.operations)
                if (item.operation == operation)
                    (this->*step)(item);
        return std::move(result_);
    }

    void put_back_deleted()
    {
        for (; !gaps_.empty(); gaps_.pop_back())
            gaps_.back().parent->insert_children(gaps_.back().place, {gaps_.back().deleted});
    }

private:
    void create(const cloud::ActionOperationItem& item)
    {
        references_ = &item.references;
        last_behind_.clear();
        for (const ReplyNode& node : build_action_tree(item.actions))
            attempt(*node.action, [&] { place(node, read_parent(node.action->parent_id)); });
    }

    // A block that can't be made, as when its class finds the vault locked, costs only itself.
    template <class Change>
    void attempt(const cloud::Action& action, Change change)
    {
        try {
            change();
        } catch (const Error& error) {
            result_.warnings.push_back(action.data_type + ": " + error.what());
        }
    }

    void place(const ReplyNode& node, const ReplyId& parent)
    {
        const ReplyId id = read_id(node.action->id);
        // "Behind the block X, inside the block X" means inside.
        if (id.is_place() && parent.id != id.id)
            return place_beside(node, id);
        BlockPtr known = id.is_place() ? nullptr : find(id.id);
        if (!known || !stands_in(*known, parent))
            return place_inside(node, parent);

        if (has_arguments(*node.action))
            change(known, *node.action);
        for (const ReplyNode& child : node.children)
            place(child, {.id = id.id, .branch = child.branch});
    }

    void place_beside(const ReplyNode& node, const ReplyId& anchor)
    {
        std::vector<BlockPtr> blocks =
            branch_meant_by(*node.action).empty() ? make(node) : make_all(node.children);
        if (blocks.empty())
            return;
        // Several behind the same block keep their order.
        const std::string behind =
            anchor.is_after && last_behind_.contains(anchor.id) ? last_behind_[anchor.id] : anchor.id;
        BlockPtr neighbour = find_or_made(behind);
        if (!neighbour || is_structural(*neighbour)) {
            result_.warnings.push_back("CREATE: target id=" + anchor.id + " not found in tree; appending.");
            return add(root_, root_.children().size(), std::move(blocks));
        }
        if (anchor.is_after)
            last_behind_[anchor.id] = blocks.back()->unique_id();
        add(*neighbour->parent(), neighbour->place() + (anchor.is_after ? 1 : 0), std::move(blocks));
    }

    void place_inside(const ReplyNode& node, const ReplyId& parent)
    {
        if (const std::string branch = branch_meant_by(*node.action); !branch.empty()) {
            for (const ReplyNode& child : node.children)
                place(child, {.id = parent.id, .branch = branch});
            return;
        }
        Block* container = resolve_parent(parent);
        if (!container || !container->type().modify_children)
            container = &root_;
        add(*container, container->children().size(), make(node));
    }

    void add(Block& parent, std::size_t place, std::vector<BlockPtr> blocks)
    {
        std::ranges::copy(blocks, std::back_inserter(result_.created));
        if (level_of(parent) < MOST_LEVELS)
            return parent.insert_children(place, std::move(blocks));
        result_.warnings.push_back("CREATE: too many blocks inside each other; appending.");
        root_.insert_children(root_.children().size(), std::move(blocks));
    }

    static int level_of(const Block& block)
    {
        int level = 0;
        for (const Block* around = block.parent(); around; around = around->parent())
            ++level;
        return level;
    }

    // The new block with those inside it; behind it those that it can't hold.
    std::vector<BlockPtr> make(const ReplyNode& node)
    {
        const cloud::Action& action = *node.action;
        const ReplyId id = read_id(action.id);
        // A block that the service puts elsewhere keeps what the service never saw of it.
        BlockPtr known = id.is_place() ? nullptr : find(id.id);
        const BlockType* type = type_meant_by(action);
        BlockPtr block = type ? Block::create(*type, given_values(action, *references_, *type, known.get(),
                                                                  variables_, result_.warnings)
                                                         .values)
                              : unknown_action_comment(action, *references_);
        variables_.merge(names_set_by(*block)); // those that come next may use them
        describe(*block, action);
        if (!id.is_place() && !known)
            made_.try_emplace(id.id, block->unique_id());

        std::vector<BlockPtr> blocks{block};
        for (const ReplyNode& child : node.children) {
            const std::string branch = branch_meant_by(*child.action);
            Block* container = container_in(*block, branch.empty() ? child.branch : branch);
            for (BlockPtr& inner : branch.empty() ? make(child) : make_all(child.children))
                if (container)
                    container->add_child(std::move(inner));
                else
                    blocks.push_back(std::move(inner));
        }
        return blocks;
    }

    std::vector<BlockPtr> make_all(const std::vector<ReplyNode>& nodes)
    {
        std::vector<BlockPtr> blocks;
        for (const ReplyNode& node : nodes)
            std::ranges::move(make(node), std::back_inserter(blocks));
        return blocks;
    }

    void update(const cloud::ActionOperationItem& item)
    {
        references_ = &item.references;
        for (const cloud::Action& action : item.actions)
            if (!action.id || action.id->empty())
                result_.warnings.push_back("UPDATE operation contains an action without an id; skipping.");
            else if (BlockPtr block = find(*action.id))
                attempt(action, [&] { change(block, action); });
            else
                result_.warnings.push_back("UPDATE: target id=" + *action.id +
                                           " not found in tree; skipping.");
    }

    void change(const BlockPtr& block, const cloud::Action& action)
    {
        const BlockType* type = type_meant_by(action, block.get());
        if (!type || (type != &block->type() && is_structural(*block))) {
            result_.warnings.push_back("UPDATE: could not convert replacement for id=" + *action.id +
                                       "; skipping.");
            return;
        }
        GivenValues given =
            given_values(action, *references_, *type, block.get(), variables_, result_.warnings);
        if (type != &block->type())
            replace(*block, Block::create(*type, std::move(given.values), {}, block->unique_id()));
        else if (has_arguments(action) && update_values(*block, given) &&
                 std::ranges::find(result_.updated, block) == result_.updated.end())
            result_.updated.push_back(block);
        describe(*block, action);
    }

    void replace(Block& block, const BlockPtr& replacement)
    {
        std::vector<BlockPtr> contents = take_contents(block);
        replace_in_tree(root_, block.unique_id(), replacement);
        if (Block* container = container_in(*replacement))
            container->insert_children(0, std::move(contents));
        else
            replacement->parent()->insert_children(replacement->place() + 1, std::move(contents));
        result_.updated.push_back(replacement);
    }

    void remove(const cloud::ActionOperationItem& item)
    {
        for (const cloud::Action& action : item.actions) {
            if (!action.id || action.id->empty()) {
                result_.warnings.push_back("DELETE operation contains an action without an id; skipping.");
                continue;
            }
            BlockPtr block = find(*action.id);
            const Gap gap = block ? Gap{block->parent()->shared_from_this(), block->place(), block} : Gap();
            if (block && remove_from_tree(root_, *action.id)) {
                result_.deleted.push_back(block);
                gaps_.push_back(gap);
            } else if (!was_deleted(*action.id))
                result_.warnings.push_back("DELETE: target id=" + *action.id +
                                           " not found in tree; skipping.");
        }
    }

    bool was_deleted(const std::string& id) const // with a block around it, perhaps
    {
        return std::ranges::any_of(result_.deleted,
                                   [&](const BlockPtr& top) { return top->find_unique_id(id) != nullptr; });
    }

    void keep_reason(const cloud::ActionOperationItem& item)
    {
        result_.unknown_reasoning.push_back(item.reasoning.value_or("(no reasoning provided)"));
    }

    void describe(const Block& block, const cloud::Action& action)
    {
        ActionDescription description{action.high_level_description.value_or(""),
                                      action.low_level_description.value_or("")};
        if (description != ActionDescription())
            result_.descriptions[block.unique_id()] = std::move(description);
    }

    BlockPtr find(const std::string& id) const
    {
        BlockPtr found = id.empty() ? nullptr : root_.find_unique_id(id);
        return found.get() == &root_ ? nullptr : found;
    }

    BlockPtr find_or_made(const std::string& id) const
    {
        auto made = made_.find(id);
        return find(made == made_.end() ? id : made->second);
    }

    Block* resolve_parent(const ReplyId& parent) const
    {
        BlockPtr found = find_or_made(parent.id);
        if (!found || parent.branch.empty() || !found->is(condition_block()))
            return found.get();
        return (parent.branch == "if" ? found->children().front() : found->children().back()).get();
    }

    // Whether an action with the id of this block means it, and not a new one in another place.
    bool stands_in(const Block& block, const ReplyId& parent) const
    {
        const Block* container = resolve_parent(parent);
        return !container || container == block.parent();
    }

    Block& root_;
    const References* references_ = nullptr;
    std::map<std::string, std::string> last_behind_; // what was put behind which block
    std::map<std::string, std::string> made_;        // new blocks by the ids that the service gave them
    VariableNames variables_;                        // that expressions may name
    OperationResult result_;

    struct Gap
    {
        BlockPtr parent;
        std::size_t place;
        BlockPtr deleted;
    };
    std::vector<Gap> gaps_; // in the order in which they came about
};

// With those inside them, but without the branches of conditions.
int count_all(const std::vector<BlockPtr>& blocks)
{
    std::set<const Block*> all; // in a preview, one may stand inside another
    for (const BlockPtr& top : blocks)
        top->visit([&](Block& block) {
            if (!is_structural(block))
                all.insert(&block);
        });
    return static_cast<int>(all.size());
}

}

OperationResult apply_operations(const ActionOperationsResponse& proposal, Block& root)
{
    return Application(root).run(proposal);
}

OperationsPreview preview_operations(const ActionOperationsResponse& proposal, const Block& root)
{
    BlockPtr copy = root.copy(true);
    Application application(*copy);
    OperationResult result = application.run(proposal);
    application.put_back_deleted();
    return {std::move(copy), std::move(result)};
}

std::map<ActionsOperation, int> count_operations(const OperationResult& result)
{
    std::map<ActionsOperation, int> counts{
        {ActionsOperation::CREATE, count_all(result.created)},
        {ActionsOperation::UPDATE, static_cast<int>(result.updated.size())},
        {ActionsOperation::DELETE, count_all(result.deleted)}};
    std::erase_if(counts, [](const auto& entry) { return entry.second == 0; });
    return counts;
}

bool reposition_new_actions_before(ActionOperationsResponse& proposal, const std::string& anchor,
                                   const std::vector<std::string>& tree_ids)
{
    for (cloud::ActionOperationItem& item : proposal.operations)
        for (cloud::Action& action : item.actions) {
            const ReplyId id = read_id(action.id);
            if (item.operation != ActionsOperation::CREATE ||
                (!id.is_place() && std::ranges::find(tree_ids, id.id) != tree_ids.end()))
                continue;
            // Those inside it go with it.
            for (cloud::Action& other : item.actions)
                if (ReplyId parent = read_parent(other.parent_id); !id.id.empty() && parent.id == id.id)
                    other.parent_id = parent_text(":" + anchor, parent);
            action.id = ":" + anchor;
            action.parent_id.reset();
            return true;
        }
    return false;
}

std::vector<BlockPtr> new_blocks(const ActionOperationsResponse& proposal)
{
    // Whatever it calls them, without a scenario all of them are new.
    cloud::ActionOperationItem all{.operation = ActionsOperation::CREATE};
    for (const cloud::ActionOperationItem& item : proposal.operations) {
        std::ranges::copy(item.actions, std::back_inserter(all.actions));
        for (const auto& [name, argument] : item.references)
            all.references[name] = argument;
    }
    BlockPtr root = Block::create(action_block());
    apply_operations({{.operations = {std::move(all)}}, proposal.variables}, *root);
    return take_contents(*root);
}

}
