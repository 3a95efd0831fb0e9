/*
 * Builds a small tree of blocks with readable ids and offers two ways to look at a tree after a
 * change. shape() turns it into one line that a test can compare, and expect_sound() walks through
 * it and checks parents and branches. The builders rest on block(), which finds the type by name
 * and sets the id.
 */
#pragma once

#include "editor/core/assistant/records.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/text.h"

#include <gtest/gtest.h>

namespace tarvik::editor {

inline const BlockType& block_type(const std::string& name)
{
    // The name has to be that of an existing block type, as the place found is dereferenced
    // directly.
    return **std::ranges::find_if(block_types(), [&](auto* type) { return type->key.name == name; });
}

inline ParameterValue button(const std::string& label)
{
    ParameterValue value(values::search_object("Button"));
    value.fields().set("text", wrap_value(label));
    return value;
}

// Blocks whose ids are easy to read.
inline BlockPtr block(const std::string& id, const std::string& type, ParameterValues values = {},
                      std::vector<BlockPtr> children = {})
{
    return Block::create(block_type(type), std::move(values), std::move(children), id);
}

inline BlockPtr comment(const std::string& id)
{
    // The id is also the text, so shape() shows these comments by their id.
    ParameterValues values;
    values.set("comment", wrap_value(id));
    return block(id, "CommentAction", std::move(values));
}

// first, a loop that holds "inner", a condition with "yes" and "no", last
inline BlockPtr small_scenario()
{
    // A new condition already has its two branches, [0] for true and [1] for false. The comments
    // go into these, not into the condition itself.
    BlockPtr condition = block("condition", "ConditionAction");
    condition->set("condition", wrap_value("total > 100"));
    condition->children()[0]->add_child(comment("yes"));
    condition->children()[1]->add_child(comment("no"));
    return block("top", "ActionBlock", {},
                 {comment("first"), block("loop", "LoopRepeatAction", {}, {comment("inner")}), condition,
                  comment("last")});
}

// "first, loop(inner), condition(yes | no), last". New blocks are shown by what they say.
inline std::string shape(const std::vector<BlockPtr>& blocks)
{
    std::vector<std::string> shapes;
    for (const BlockPtr& block : blocks) {
        const bool is_comment = block->type().key.name == "CommentAction";
        // An id of 22 letters or more gives way to the name of the type, while a short one such as
        // "loop" is shown.
        std::string text = is_comment                       ? block->values()["comment"].text()
                           : block->unique_id().size() < 22 ? block->unique_id()
                                                            : block->type().key.name;
        // Leaves out the branch blocks and shows only what they hold. Both sides appear even when
        // empty, as in "condition( | )".
        if (block->is(condition_block()))
            text += "(" + shape(block->children()[0]->children()) + " | " +
                    shape(block->children()[1]->children()) + ")";
        else if (!block->children().empty())
            text += "(" + shape(block->children()) + ")";
        shapes.push_back(std::move(text));
    }
    return join(shapes, ", ");
}

// Whatever was done to it.
inline void expect_sound(const Block& block)
{
    if (block.is(condition_block())) {
        // Leaves this call before the branches are indexed; the calls further up go on with their
        // other children.
        ASSERT_EQ(block.children().size(), 2);
        EXPECT_TRUE(block.children()[0]->is(truthy_block()));
        EXPECT_TRUE(block.children()[1]->is(falsy_block()));
    } else {
        EXPECT_TRUE(block.type().modify_children || block.children().empty()) << block.type().key.name;
    }
    for (const BlockPtr& child : block.children()) {
        EXPECT_EQ(child->parent(), &block);
        expect_sound(*child);
    }
}

}
