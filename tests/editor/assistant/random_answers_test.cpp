/*
 * Feeds thousands of nonsensical answers to the code that applies operations to a tree of blocks.
 * Each round builds an answer from random ids, types and arguments, applies it to a fresh scenario
 * and checks that the tree is sound, that the seven original blocks are there once, and that
 * writing and reading keep the ids. The totals at the end show that enough operations really took
 * effect.
 */
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/tree_operations.h"
#include "small_scenario.h"

#include <gtest/gtest.h>

#include <random>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

class RandomAnswers : public testing::Test
{
protected:
    // The result refers into the given list, which must not be empty. Callers pass temporaries, so
    // it has to be copied within the same expression, as their return by value does.
    template <class T>
    const T& one_of(const std::vector<T>& several)
    {
        return several[random() % several.size()];
    }

    // Of words that mean something, put together as nobody would.
    std::string id()
    {
        // Three of four prefixes and three of seven suffixes are empty, so about a third of the
        // ids are a bare word; the others look like "loop:if" or ":new:x".
        const std::string word = one_of<std::string>(
            {"first", "loop", "inner", "condition", "yes", "no", "last", "top", "new", "other", "", ":"});
        return one_of<std::string>({"", "", "", ":"}) + word +
               one_of<std::string>({"", "", "", ":", ":if", ":else", ":x"});
    }
    Value argument()
    {
        // The references "a" and "b" are those that answer() defines, so arguments can lead to
        // real entries.
        return one_of<Value>({"text", 7, -1.5, true, nullptr, "********", ValueMap(), ValueList{"ENTER"},
                              ValueMap{{"$ref", "a"}}, ValueMap{{"$ref", "b"}}, ValueMap{{"name", "x"}}});
    }
    std::string type()
    {
        return one_of<std::string>({"CommentAction", "LoopRepeatAction", "ConditionAction", "TruthyBlock",
                                    "FalsyBlock", "ClickAction", "TypeText", "KeyShortcut", "AssignAction",
                                    "GenerateEditorAction", "ActionBlock", "InvalidAction", "Section", "Text",
                                    "Juggle", ""});
    }
    Value action()
    {
        ValueMap kwargs;
        for (const char* name : {"comment", "search_object", "text", "key", "condition", "x", "prompt",
                                 "assign_item", "enable_execution"})
            if (random() % 4 == 0)
                kwargs.set(name, argument());
        ValueMap action{{"data_type", type()}, {"kwargs", std::move(kwargs)}};
        if (random() % 3 == 0)
            action.set("args", ValueList{argument(), argument()});
        // About one action in five has no id, and one in three below no parent.
        if (random() % 5 != 0)
            action.set("id", id());
        if (random() % 3 != 0)
            action.set("parent_id", id());
        return action;
    }
    ActionOperationsResponse answer()
    {
        ValueList operations;
        // No deletion is among them; otherwise an original block could rightly be gone and the
        // count below would prove nothing.
        for (const char* operation : {"create", "update", "create"}) {
            ValueList actions;
            for (auto count = random() % 5; count > 0; --count)
                actions.push_back(action());
            ValueMap references{{"a", ValueMap{{"data_type", one_of<std::string>({"Text", "Below", "BaseKey",
                                                                                  "list", "int", "Pen"})},
                                               {"args", ValueList{argument(), argument()}}}},
                                {"b", ValueMap{{"data_type", "CustomBox"}, {"args", ValueList{argument()}}}}};
            operations.push_back(
                ValueMap{{"operation", operation}, {"actions", actions}, {"references", references}});
        }
        return from_value<ActionOperationsResponse>(ValueMap{{"operations", operations}});
    }

    // A fixed seed gives the same answers on each run, so the number of a failing round can be
    // used to find it again.
    std::mt19937 random{7};
};

// Without a deletion no block gets lost, and what comes out can be stored and read again.
TEST_F(RandomAnswers, LeaveTheScenarioWhole)
{
    std::map<cloud::ActionsOperation, int> done;
    for (int i = 0; i < 3000 && !HasFailure(); ++i) {
        SCOPED_TRACE(i);
        // A new tree for each round, so that blocks don't pile up and a failure belongs to one
        // answer.
        BlockPtr root = small_scenario();
        const ActionOperationsResponse proposal = answer();
        for (const auto& [operation, count] : count_operations(apply_operations(proposal, *root)))
            done[operation] += count;
        expect_sound(*root);
        const std::vector<std::string> ids = collect_tree_ids(*root);
        // Exactly one: zero means lost, two means that a new block took an id in use.
        for (const char* id : {"first", "loop", "inner", "condition", "yes", "no", "last"})
            EXPECT_EQ(std::ranges::count(ids, id), 1) << id << " in " << shape(root->children()) << "\n"
                                                      << to_json(proposal);

        StoredWriter writer;
        const Value stored = root->write(writer);
        EXPECT_EQ(collect_tree_ids(*Block::read(StoredReader(writer.document(stored)).root(),
                                                StoredReader(writer.document(stored)), true)),
                  ids);
    }
    // Two groups of two actions on average offer about 12,000 creations in 3,000 rounds, and one
    // group about 6,000 updates. The bounds are far lower, but fail if nearly all is refused,
    // which would pass the checks above.
    EXPECT_GT(done[cloud::ActionsOperation::CREATE], 3000);
    EXPECT_GT(done[cloud::ActionsOperation::UPDATE], 300);
}

}
