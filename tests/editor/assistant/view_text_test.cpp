/*
 * Checks the text view of a scenario and what is derived from edits to it. build_view_text turns
 * blocks and their descriptions into lines with a parallel list of block ids. detect_change_hints
 * and build_llm_prompt compare such a view with newer lines to name the edits, and
 * resolve_context_scope cuts the tree down to the blocks around them. The view has to be built
 * before the edit, since its ids lead a changed line back to its block. Fingerprints go another
 * way and compare two snapshots of the tree itself.
 */
#include "editor/core/assistant/change_hints.h"
#include "editor/core/assistant/context_window.h"
#include "editor/core/assistant/described_blocks.h"
#include "editor/core/tree/command_tree.h"
#include "small_scenario.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

std::string text_of(const ViewText& view)
{
    return view.lines.join('\n').toStdString();
}

TEST(ViewText, TellsEachBlockInALineAndItsDetailsBelow)
{
    const BlockPtr root = small_scenario();
    // The line break in the first label comes out as a blank, and the blank behind "Enter" is
    // dropped.
    const Descriptions descriptions{{"first", {"Start the accounting\nprogram", ""}},
                                    {"inner", {"Enter the number", "text=$number\npress=Enter "}},
                                    {root->children()[2]->children()[0]->unique_id(), {"Approve", ""}}};
    const ViewText view = build_view_text(root->children(), descriptions, {}, {"last"});
    EXPECT_EQ(text_of(view), R"(• Start the accounting program

▼ Repeat x times
  • Enter the number
    │ text=$number
    │ press=Enter

▼ Condition
  ▼ 🟢 True — Approve
    • Comment

  ▼ 🔴 False
    • Comment
• Comment (loading…))");
    // Lines and ids run in parallel: a blank line has an empty id, and the two detail lines repeat
    // "inner", the id of their block.
    ASSERT_EQ(view.ids.size(), std::size_t(view.lines.size()));
    EXPECT_THAT(std::vector(view.ids.begin(), view.ids.begin() + 6),
                ElementsAre("first", "", "loop", "inner", "inner", "inner"));

    // A collapsed block shows its label alone, so neither "3 times" nor the block inside appears.
    EXPECT_EQ(text_of(build_view_text({root->children()[1]}, {{"loop", {"Repeat", "3 times"}}}, {"loop"})),
              "▶ Repeat");
}

TEST(ViewText, LeavesOutTheInsertionCursor)
{
    const BlockPtr root = small_scenario();
    const std::vector<std::string> before = build_view_text(root->children(), {}).ids;
    const Fingerprints fingerprints = snapshot_fingerprints(root->children());
    root->children()[1]->add_child(Block::create(insertion_cursor()));
    root->add_child(Block::create(insertion_cursor()));
    EXPECT_EQ(build_view_text(root->children(), {}).ids, before);
    EXPECT_EQ(diff_fingerprints(fingerprints, snapshot_fingerprints(root->children())),
              std::set<std::string>());
}

TEST(ViewText, ShortensAndBreaksByCharacters)
{
    // A face takes two QChars, so these 220 characters have a size of 440. Counting QChars would
    // cut too early and could split a pair.
    const QString faces = QString("😀").repeated(220);
    EXPECT_EQ(truncate_for_display(faces, 220), faces);
    EXPECT_EQ(truncate_for_display(faces + "x", 220), QString("😀").repeated(219) + "…");
    // Five characters leave room for "one " and the ellipsis, and the blank before the ellipsis
    // goes as well.
    EXPECT_EQ(truncate_for_display("one two", 5), "one…");
    // A zero width space follows 40 characters of an unbroken token, so 100 faces become 40, 40
    // and 20.
    EXPECT_EQ(break_long_tokens("a " + QString("😀").repeated(100) + " b"),
              "a " + QString("😀").repeated(40) + QChar(0x200B) + QString("😀").repeated(40) + QChar(0x200B) +
                  QString("😀").repeated(20) + " b");
    EXPECT_EQ(break_long_tokens("  two  blanks "), "  two  blanks ");
}

TEST(Fingerprints, TellWhatTheTreeShowsAnew)
{
    const BlockPtr root = small_scenario();
    const Fingerprints before = snapshot_fingerprints(root->children());
    root->children()[0]->set("comment", wrap_value("other"));
    root->remove_child(*root->children()[3]);
    root->children()[1]->add_child(comment("new"));
    // The loop isn't named although a block was added to it.
    EXPECT_THAT(diff_fingerprints(before, snapshot_fingerprints(root->children())),
                UnorderedElementsAre("first", "last", "new"));
}

// Lines "a" to "d" and a block of its own for each, the last one unknown to the service.
struct Letters
{
    ViewText view{{"• a", "  │ detail of a", "", "▼ b", "• c", "• d"}, {"A", "A", "", "B", "C", "D"}};
    BlockNumbers numbers{{"A", "1"}, {"B", "2"}, {"C", "3"}};
};

TEST(ChangeHints, NameWhatTheUserChanged)
{
    // Hints are about labels: other details give none, and markers such as "[ID=7]" and
    // "(loading…)" are taken off first. Where lines replace others, they are paired in order, so
    // one for two updates 2 and deletes 3, while three for one updates 3 and inserts the rest
    // after it.
    const struct
    {
        const char* what;
        QStringList after, hints;
    } cases[]{
        {"nothing", {"• a", "  │ detail of a", "", "▼ b", "• c", "• d"}, {}},
        {"details", {"• a", "  │ other", "", "▼ b", "• c", "• d"}, {}},
        {"two labels",
         {"• x [ID=7] (loading…)", "  │ detail of a", "", "▼ y", "• c", "• d"},
         {R"(- UPDATE id=1: changed to "x")", R"(- UPDATE id=2: changed to "y")"}},
        {"one that the service doesn't know", {"• a", "  │ detail of a", "", "▼ b", "• c", "• x"}, {}},
        {"a line less", {"• a", "  │ detail of a", "", "• c", "• d"}, {"- DELETE id=2"}},
        {"a block with its details less", {"", "▼ b", "• c", "• d"}, {"- DELETE id=1"}},
        {"a line at the top",
         {"new", "• a", "  │ detail of a", "", "▼ b", "• c", "• d"},
         {R"(- INSERT new action before_id=1: "new")"}},
        {"a line behind details",
         {"• a", "  │ detail of a", "new", "", "▼ b", "• c", "• d"},
         {R"(- INSERT new action after_id=1: "new")"}},
        {"one for two",
         {"• a", "  │ detail of a", "", "• x", "• d"},
         {R"(- UPDATE id=2: changed to "x")", "- DELETE id=3"}},
        {"three for one",
         {"• a", "  │ detail of a", "", "▼ b", "• x", "y", "z", "• d"},
         {R"(- UPDATE id=3: changed to "x")", R"(- INSERT new action after_id=3: "y")",
          R"(- INSERT new action after_id=3: "z")"}},
    };
    const Letters letters;
    for (const auto& [what, after, hints] : cases)
        EXPECT_EQ(detect_change_hints(letters.view, after, letters.numbers), hints) << what;
}

TEST(ChangeHints, MakeAPromptWithTheNumbersOfTheOutline)
{
    const BlockPtr root = small_scenario();
    const ViewText before = build_view_text(root->children(), {});
    const ViewText after =
        build_view_text(root->children(), {{"last", {"Save", ""}}, {"loop", {"Wait", ""}}});
    // Blocks are numbered from the top, parents before children: the loop is 2, its child 3, the
    // condition with its branches and comments 4 to 8, so "last" is 9.
    EXPECT_EQ(build_llm_prompt(root->children(), before, after.lines),
              "Requested changes:\n- UPDATE id=2: changed to \"Wait\"\n- UPDATE id=9: changed to \"Save\"");
    EXPECT_EQ(build_llm_prompt(root->children(), before, before.lines), "");
    // Without blocks there is nothing to change, so the text itself becomes the prompt, less its
    // ID marker.
    EXPECT_EQ(build_llm_prompt({}, {}, {"", "Open the mail [ID=3]"}), "Open the mail");
}

// 20 comments, "0" to "19", in a block of their own or not
std::vector<BlockPtr> comments(int count)
{
    std::vector<BlockPtr> blocks;
    for (int i = 0; i < count; ++i)
        blocks.push_back(comment(std::to_string(i)));
    return blocks;
}

std::string context(const std::vector<BlockPtr>& blocks, std::size_t limit,
                    const std::vector<std::string>& edited)
{
    Descriptions descriptions;
    for (const std::string& id : edited)
        descriptions[id].high = "edited";
    const ViewText before = build_view_text(blocks, {}), after = build_view_text(blocks, descriptions);
    return shape(resolve_context_scope(blocks, limit, before, after.lines));
}

TEST(ContextWindow, HoldsTheBlocksNearAnEdit)
{
    const std::vector<BlockPtr> twenty = comments(20);
    // The limit counts neighbours on either side, here from 4 - 3 = 1 to 4 + 3 = 7.
    EXPECT_EQ(context(twenty, 3, {"4"}), "1, 2, 3, 4, 5, 6, 7");
    // The ranges end at the edge of the list and are joined: 0 to 1 and 2 to 4.
    EXPECT_EQ(context(twenty, 1, {"0", "3"}), "0, 1, 2, 3, 4");
    EXPECT_EQ(context(twenty, 0, {"4"}), shape(twenty));
    EXPECT_EQ(context(twenty, 1, {"0", "1", "2", "3", "4"}), shape(twenty)) << "edits all over";

    const std::vector<BlockPtr> nested{
        comment("before"), block("loop", "LoopRepeatAction", {}, comments(100)), comment("behind")};
    // The loop stays because it holds the blocks that are kept, while its own neighbours go.
    EXPECT_EQ(context(nested, 2, {"50"}), "loop(48, 49, 50, 51, 52)");
    EXPECT_EQ(nested[1]->children().size(), 100u) << "the scenario stays as it is";

    const BlockPtr root = small_scenario();
    EXPECT_EQ(context(root->children(), 1, {"yes"}), "condition(yes | )") << "both branches";
}

TEST(ContextWindow, FollowsLinesThatCameOrWent)
{
    const std::vector<BlockPtr> twenty = comments(20);
    const ViewText before = build_view_text(twenty, {{"9", {"Save", ""}}});
    QStringList after = before.lines;
    after.removeAt(9);
    EXPECT_EQ(shape(resolve_context_scope(twenty, 1, before, after)), "8, 9, 10");
    EXPECT_EQ(shape(resolve_context_scope(twenty, 1, before, before.lines + QStringList("new"))), "0, 1");
}

}
