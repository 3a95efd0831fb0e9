/*
 * Checks the prompt and the outline of the requests that ask the assistant for changes, built from
 * small_scenario(). One test goes through the places where a new block can go, the other compares
 * descriptions before and after an edit. Prompts name a block by its number in the outline, not by
 * its id.
 */
#include "editor/core/assistant/scenario_requests.h"

#include "small_scenario.h"
#include "support/variables_test.h"

using namespace tarvik;
using namespace tarvik::editor;

namespace {

class ScenarioRequests : public VariablesTest
{
};

TEST_F(ScenarioRequests, NameThePlaceOfNewBlocks)
{
    // Numbers count the blocks below the root, depth first: first is 1, loop 2, inner 3, the
    // condition with its branches and their comments 4 to 8, last 9. The added "empty" thus gets
    // 10.
    BlockPtr root = small_scenario();
    root->add_child(block("empty", "LoopRepeatAction"));
    const std::pair<InsertionPlace, const char*> cases[]{
        {{TOP_ANCHOR_UID, {}}, "before_id=1"}, {{"first", {}}, "after_id=1"},
        {{"inner", {}}, "after_id=3"},         {{"empty", "empty"}, "with parent_id=10"},
        {{"gone", {}}, "after_id=end"},        {{"gone", "gone"}, "with parent_id=end"},
    };
    for (const auto& [place, expected] : cases)
        EXPECT_EQ(insertion_request(*root, place, "Say \"hi\"", {}).prompt,
                  std::string("INSERT new action ") + expected + ": \"Say \"hi\"\"");
    // With no block to stand before, the top anchor falls back to the end.
    EXPECT_EQ(insertion_request(*block("top", "ActionBlock"), {TOP_ANCHOR_UID, {}}, "Go", {}).prompt,
              "INSERT new action after_id=end: \"Go\"");
}

// Also when a description becomes the same as that of another block.
TEST_F(ScenarioRequests, AskForEditedBlocksAlone)
{
    const BlockPtr root = small_scenario();
    const Descriptions before{{"first", {"Log in", ""}}, {"last", {"Log out", ""}}};
    Descriptions now = before;
    now["first"] = now["last"];
    // Holds the old description; the prompt takes the new one from now.
    const Descriptions edited{{"first", before.at("first")}};
    const OperationsRequest all = edits_request(*root, now, edited, 0, {});
    EXPECT_EQ(all.prompt, "Requested changes:\n- UPDATE id=1: changed to \"Log out\"");
    EXPECT_EQ(all.outline.ids.size(), 9);
    EXPECT_EQ(edits_request(*root, now, edited, 1, {}).outline.ids.size(), 2) << "with one neighbour";
    EXPECT_EQ(edits_request(*root, now, {}, 0, {}).prompt, "");
}

}
