/*
 * Arranges the flat list of actions in an answer as a tree. `places_by_id` maps names to indexes
 * in that list, `parents_of` resolves each action's parent without letting circles arise, and
 * `TreeBuilder` groups the actions by parent and builds the nodes from the top down. Nodes point
 * into the given list, which therefore has to outlive them.
 */
#include "editor/core/assistant/reply_tree.h"

#include "editor/core/assistant/conversion.h"
#include "editor/core/assistant/reply_ids.h"
#include "editor/core/blocks/families.h"

namespace tarvik::editor {

namespace {

// The largest value of the type, which no index reaches. In `children_` it is the key of the
// actions at the top.
constexpr std::size_t NO_PARENT = -1;

bool can_hold_others(const cloud::Action& action)
{
    const BlockType* type = type_meant_by(action);
    return type && (type->modify_children || type->is(condition_block()));
}

// If several actions bear the same plain id, the last one gets it.
std::map<std::string, std::size_t> places_by_id(const std::vector<cloud::Action>& actions)
{
    std::map<std::string, std::size_t> places;
    for (std::size_t i = 0; i < actions.size(); ++i)
        if (const ReplyId id = read_id(actions[i].id); !id.id.empty() && !id.is_place())
            places[id.id] = i;
    // A new block that has only the id of its neighbour can hold others too. They name it as it names itself,
    // or without the colon.
    for (std::size_t i = 0; i < actions.size(); ++i)
        if (const ReplyId id = read_id(actions[i].id); id.is_place() && can_hold_others(actions[i])) {
            // Nothing is overwritten here: an action that has "7" as its own id keeps it, and a
            // new block with ":7" gets "7" only if it is still free. Of several such neighbours,
            // the first wins.
            places.try_emplace(id.id, i);
            places.emplace(*actions[i].id, i);
        }
    return places;
}

// For ":7" the key ":7" is tried before "7", so that the new block is preferred to its neighbour.
// No key is empty, so an absent parent or "root" finds nothing.
auto find_parent(const std::map<std::string, std::size_t>& places, const std::optional<std::string>& text)
{
    const ReplyId parent = read_parent(text);
    for (const char* colon : {":", ""})
        if (text && text->starts_with(colon))
            if (auto found = places.find(colon + parent.id); found != places.end())
                return found;
    return places.end();
}

std::vector<std::size_t> parents_of(const std::vector<cloud::Action>& actions)
{
    const auto places = places_by_id(actions);
    std::vector<std::size_t> parents(actions.size(), NO_PARENT);
    for (std::size_t i = 0; i < actions.size(); ++i) {
        auto found = find_parent(places, actions[i].parent_id);
        if (found == places.end())
            continue;
        std::size_t above = found->second;
        // Walks up from the intended parent. If actions 0 and 1 name each other, 0 gets 1 as its
        // parent; for 1 the walk goes from 0 to 1 itself, so 1 stays at the top. The walk ends
        // because the links set so far contain no circle.
        while (above != NO_PARENT && above != i)
            above = parents[above];
        if (above == NO_PARENT)
            parents[i] = found->second;
    }
    return parents;
}

class TreeBuilder
{
public:
    explicit TreeBuilder(const std::vector<cloud::Action>& actions) : actions_(actions)
    {
        const std::vector<std::size_t> parents = parents_of(actions);
        for (std::size_t i = 0; i < actions.size(); ++i)
            children_[parents[i]].push_back(i);
    }

    std::vector<ReplyNode> build()
    {
        std::vector<ReplyNode> nodes;
        std::vector<std::size_t>& tops = children_[NO_PARENT];
        // `node` can append to this vector, which would invalidate iterators; hence the index and
        // the size read anew each time. The reference itself holds, as a map doesn't move its
        // elements.
        for (std::size_t i = 0; i < tops.size(); ++i) // some are added meanwhile
            nodes.push_back(node(tops[i], 1));
        return nodes;
    }

private:
    ReplyNode node(std::size_t place, int level)
    {
        ReplyNode node{.action = &actions_[place], .branch = read_parent(actions_[place].parent_id).branch};
        // In a chain of 51 actions, the last would be on level 51. It is appended to the top
        // instead, where `build` reaches it later and starts again at level 1.
        for (std::size_t child : children_[place])
            if (level < MOST_LEVELS)
                node.children.push_back(this->node(child, level + 1));
            else
                children_[NO_PARENT].push_back(child);
        return node;
    }

    const std::vector<cloud::Action>& actions_;
    std::map<std::size_t, std::vector<std::size_t>> children_; // by their parents
};

}

std::vector<ReplyNode> build_action_tree(const std::vector<cloud::Action>& actions)
{
    return TreeBuilder(actions).build();
}

}
