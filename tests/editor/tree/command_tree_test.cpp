/*
 * Drives the tree model of a scenario without a view: the insertion cursor, copying by mime data,
 * states set during a run, imported blocks and filtering. The fixture holds the blocks a, b with c
 * and d, and e, and writes the whole tree as a short string to compare. A model tester watches
 * along during each change, and a signal spy counts the steps that reach the outside.
 */
#include "editor/core/tree/command_filter.h"
#include "support/blocks.h"

#include <QAbstractItemModelTester>
#include <QCoreApplication>
#include <QMimeData>
#include <QSignalSpy>

#include <gmock/gmock.h>

#include <thread>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

class CommandTree : public testing::Test
{
protected:
    // Writes the tree as text, with "|" for the cursor and children in parentheses, such as
    // ab(c|d)e.
    std::string titles(const QModelIndex& parent = {}) const
    {
        std::string titles;
        for (int row = 0; row < model.rowCount(parent); ++row) {
            QModelIndex index = model.index(row, 0, parent);
            titles += model.block(index).type().render_type == "cursor"
                          ? "|"
                          : index.data().toString().toStdString();
            if (model.rowCount(index) > 0)
                titles += "(" + titles_of(index) + ")";
        }
        return titles;
    }
    // Lets titles() call itself, because its local string of the same name hides the method there.
    std::string titles_of(const QModelIndex& parent) const { return titles(parent); }

    CommandTreeViewModel model{Block::create(
        action_block(), {}, {section("a"), section("b", {section("c"), section("d")}), section("e")})};
    // Checks the model's signals and indexes as they happen and aborts the test on the first
    // inconsistency.
    QAbstractItemModelTester tester{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};
    QSignalSpy changes{&model, &CommandTreeViewModel::model_changed};
};

TEST_F(CommandTree, PutsNewBlocksAboveTheCursor)
{
    QModelIndex b = model.index(1, 0);
    model.move_cursor_relative(model.index(1, 0, b));
    EXPECT_EQ(titles(), "ab(c|d)e");
    model.add_actions({section("x"), section("y")});
    EXPECT_EQ(titles(), "ab(cxy|d)e");
    model.move_cursor_inside(model.index(0, 0));
    EXPECT_EQ(titles(), "a(|)b(cxyd)e");
    // With these arguments the block goes to the end of the root, although the cursor stands
    // inside a.
    model.add_actions({section("z")}, {}, -1, true);
    EXPECT_EQ(titles(), "a(|)b(cxyd)ez");
    // Two moves and two additions; the two blocks x and y were added in one step.
    EXPECT_EQ(changes.size(), 4) << "one for each step of the user";
}

TEST_F(CommandTree, MovesAndCopiesBlocksAsTexts)
{
    std::unique_ptr<QMimeData> copied(model.mimeData({model.index(1, 0)}));
    // Carries nothing but the text, so the model has to read the blocks back from it.
    QMimeData text;
    text.setText(copied->text());
    ASSERT_TRUE(model.dropMimeData(&text, Qt::CopyAction, 0, 0, model.index(0, 0)));
    // Row -1 names no position, and the blocks are appended to the root.
    ASSERT_TRUE(model.dropMimeData(copied.get(), Qt::CopyAction, -1, 0, {}));
    EXPECT_EQ(titles(), "a(b(cd))b(cd)eb(cd)");

    std::set<std::string> ids;
    // insert() reports false for an id seen before, so each copied block must have received a new
    // one.
    model.root()->visit([&](Block& block) { EXPECT_TRUE(ids.insert(block.unique_id()).second); });

    // The second index lies inside the first, and removing a takes it along. The expected tree
    // shows that nothing else goes because of that.
    model.remove_indices({model.index(0, 0), model.index(0, 0, model.index(0, 0)), model.index(3, 0)});
    EXPECT_EQ(titles(), "b(cd)e");
    std::unique_ptr<QMimeData> overlap(
        model.mimeData({model.index(0, 0), model.index(0, 0, model.index(0, 0))}));
    EXPECT_TRUE(overlap->formats().isEmpty());
    QMimeData foreign;
    foreign.setText("hello");
    EXPECT_FALSE(model.dropMimeData(&foreign, Qt::CopyAction, 0, 0, {}));
}

TEST_F(CommandTree, ShowsStatesOfARun)
{
    QSignalSpy shown(&model, &CommandTreeViewModel::dataChanged);
    // Joined before events are handled, so the change comes from another thread and yet has to
    // reach the view as exactly one signal.
    std::thread([&] { model.root()->children()[1]->set_state(ExecuteState::ERROR); }).join();
    QCoreApplication::processEvents();
    ASSERT_EQ(shown.size(), 1);
    EXPECT_EQ(model.index(1, 0).data(static_cast<int>(CommandTreeDataRoles::STATUS)),
              static_cast<int>(ExecuteState::ERROR));

    // Set on b but read from c: a block is shown as disabled if the one around it is.
    model.root()->children()[1]->set("enable_execution", wrap_value("Disabled"));
    EXPECT_EQ(model.index(0, 0, model.index(1, 0)).data(static_cast<int>(CommandTreeDataRoles::ENABLED)),
              "Disabled");
}

TEST_F(CommandTree, TellsHowManyBlocksWereImported)
{
    const QModelIndex import =
        model.add_actions({block("ImportScenarioAction", {{"file_path", "other.json"}})}).front();
    // The number is the value of the last property shown for the import.
    const auto count = [&] {
        return import.data(static_cast<int>(CommandTreeDataRoles::PROPERTIES))
            .value<BlockInfo>()
            .back()
            .second;
    };
    EXPECT_EQ(count(), "0");
    model.replace_children(import, {section("x"), section("y")});
    EXPECT_EQ(count(), "2");
    model.replace_children(import, {});
    EXPECT_EQ(count(), "0");
}

TEST_F(CommandTree, IsFilteredWithWhatStandsAroundAMatch)
{
    CommandTreeProxyModel filtered;
    filtered.setSourceModel(&model);
    // Case doesn't matter. d keeps its parent b visible but not its sibling c, hence the single
    // child.
    filtered.setFilterText("D");
    ASSERT_EQ(filtered.rowCount(), 1);
    EXPECT_EQ(filtered.index(0, 0).data(), "b");
    EXPECT_EQ(filtered.rowCount(filtered.index(0, 0)), 1);
    // Accents are ignored, and the words may be found in different texts, but none of them may be
    // missing.
    EXPECT_TRUE(matches_search("príliš kun", {"Příliš", "žluťoučký kůň"}));
    EXPECT_FALSE(matches_search("kun pes", {"kůň"}));
}

}
