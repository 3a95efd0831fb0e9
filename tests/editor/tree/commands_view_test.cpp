/*
 * Runs the widget with the scenario tree as a user would, by keys, mouse, context menus and
 * buttons. The fixture shows it with a small scenario and records the events it sends, which a
 * main window would otherwise handle. Tests find rows by the titles of blocks, act on them, and
 * compare the tree as a short string, the recorded events or the questions asked. Some changes
 * reach the model directly while others only ask for them through an event, and the tests tell
 * these apart by counting changes.
 */
#include "editor/core/texts/language_manager.h"
#include "editor/ui/tree/commands_widget.h"
#include "support/blocks.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QMenu>
#include <QSignalSpy>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A new condition already has its two branches as children, so the given blocks go one level
// deeper.
BlockPtr branching(BlockPtr truthy, BlockPtr falsy)
{
    BlockPtr condition = block("ConditionAction");
    condition->children()[0]->add_child(std::move(truthy));
    condition->children()[1]->add_child(std::move(falsy));
    return condition;
}

// The scenario a b(c d) e, and a condition with f and g in its branches.
class CommandsView : public testing::Test
{
protected:
    CommandsView()
    {
        widget.set_model(&model);
        widget.set_robot_type(RobotType::WEB);
        widget.resize(480, 700);
        // Rows only have a place on the screen once the widget is shown and their parents are
        // expanded; clicks and menus below depend on that.
        widget.show();
        view.expandAll();
        on(&widget, &CommandsWidget::action_event_signal, &widget,
           [this](const ActionEvent& event) { events.push_back(event); });
        QCoreApplication::processEvents();
    }

    // Finds the row by the block's id and in the view's own model, which may be filtered, so the
    // index can be handed to the view but not to model. It is invalid if no block has the title or
    // the search hides it; among equal titles the block visited last wins.
    QModelIndex row(const std::string& title) const
    {
        QModelIndex found;
        model.root()->visit([&](Block& block) {
            if (block.caption().toStdString() == title)
                found =
                    view.model()
                        ->match(view.model()->index(0, 0), static_cast<int>(CommandTreeDataRoles::UNIQUE_ID),
                                QString::fromStdString(block.unique_id()), 1,
                                Qt::MatchExactly | Qt::MatchRecursive)
                        .value(0);
        });
        return found;
    }

    // Selects in the order given, which lets a test click blocks in another order than that of the
    // tree.
    void select(const std::vector<std::string>& titles)
    {
        view.clearSelection();
        for (const std::string& title : titles)
            view.selectionModel()->select(row(title), QItemSelectionModel::Select);
    }

    // The menu that opens at a row, or below all of them.
    QMenu& menu_at(const std::string& title)
    {
        const QPoint place =
            title.empty() ? QPoint(10, view.viewport()->height() - 3) : view.visualRect(row(title)).center();
        QContextMenuEvent event(QContextMenuEvent::Mouse, place, view.viewport()->mapToGlobal(place));
        // The event is handled before this returns, so the menu has to open without blocking or
        // the next line would not be reached.
        QCoreApplication::sendEvent(view.viewport(), &event);
        return *qobject_cast<QMenu*>(QApplication::activePopupWidget());
    }

    // What is offered, with "-" before what can't be chosen, up to the blocks to be added.
    static std::string offered(QMenu& menu)
    {
        std::string texts;
        for (const QAction* entry : menu.actions()) {
            if (entry->inherits("QWidgetAction"))
                return texts += "blocks";
            if (!entry->isSeparator())
                texts += (entry->isEnabled() ? "" : "-") + entry->text().toStdString() + ", ";
        }
        return texts;
    }

    // Triggers the entry with exactly this text. trigger() doesn't close the menu as a click
    // would, so that is done by hand, and events are handled so that what follows sees the result.
    void choose(QMenu& menu, const char* text)
    {
        for (QAction* entry : menu.actions())
            if (entry->text() == text)
                entry->trigger();
        menu.close();
        QCoreApplication::processEvents();
    }

    std::string titles(const Block& around) const
    {
        std::string titles;
        for (const BlockPtr& child : around.children())
            titles += (is_cursor(*child) ? "|" : child->caption().section(' ', -1).left(1).toStdString()) +
                      (child->children().empty() ? "" : "(" + titles_of(*child) + ")");
        return titles;
    }
    std::string titles_of(const Block& around) const { return titles(around); }
    std::string titles() const { return titles(*model.root()); }

    std::vector<std::string> run() const // the titles of what shall run
    {
        std::vector<std::string> titles;
        // Expects the latest event to be one that runs blocks; std::get throws if it is of another
        // kind.
        const BlocksToRun& blocks = std::get<ExecuteEventData>(events.back()).action;
        if (blocks.first())
            titles.push_back("from " + blocks.first()->caption().toStdString() + " on");
        for (const BlockPtr& block : blocks)
            titles.push_back(block->caption().toStdString());
        return titles;
    }

    // Declared before the widget and so destroyed after it, which keeps the model alive as long as
    // it is shown.
    CommandTreeViewModel model{
        Block::create(action_block(), {},
                      {section("a"), section("b", {section("c"), section("d")}), section("e"),
                       branching(section("f"), section("g")), section("h")})};
    QSignalSpy changes{&model, &CommandTreeViewModel::model_changed};
    CommandsWidget widget;
    // Refers to a part of widget and therefore has to follow it.
    CommandsTreeView& view = *widget.treeView;
    std::vector<ActionEvent> events;
    Answers answers;
};

// As when an answer of the AI service adds, changes and deletes blocks.
TEST_F(CommandsView, KeepsItsPlaceWhenTheBlocksChangeFreely)
{
    view.collapse(row("b"));
    view.setCurrentIndex(row("e"));
    model.change_freely([](Block& root) {
        // Moves each remaining block up by one row, so a view that remembered row numbers would
        // now point to the wrong ones.
        root.remove_child(*root.children()[0]);
        root.add_child(section("i"));
        root.children().back()->set("title", wrap_value("j"));
        return true;
    });
    EXPECT_EQ(titles(), "b(cd)eC(T(f)F(g))hj");
    // Removing, adding and renaming inside one call count as a single change.
    EXPECT_EQ(changes.count(), 1);
    // row() looks e up again, now in the second row instead of the third: the current index went
    // along with the block.
    EXPECT_EQ(view.currentIndex(), row("e"));
    EXPECT_FALSE(view.isExpanded(row("b")));
    EXPECT_TRUE(view.isExpanded(row("🟢 True")));
}

// "Failed actions: Type Text" alone doesn't tell which of twenty.
TEST_F(CommandsView, ShowsTheBlockThatFailed)
{
    // Marks d and what encloses it up to the root, as a failure inside nested blocks does.
    // failed_block() must still pick d, since revealing b would not expand it.
    for (Block* around = block_at(row("d")); around; around = around->parent())
        around->set_state(ExecuteState::ERROR);
    view.collapseAll();
    view.reveal(*view.failed_block());
    EXPECT_TRUE(view.isExpanded(row("b"))) << "d is inside";
    EXPECT_FALSE(view.visualRect(row("d")).isEmpty());
}

TEST_F(CommandsView, OffersWhatFitsTheBlock)
{
    const std::string further = "Copy as Python, -AI Prompt..., ",
                      cursor = "Move cursor above, Move cursor below, Move cursor inside, ";
    // "Run to end of block" is offered only inside another block. With several blocks selected,
    // editing and running to the end are gone, and a branch can't be copied, duplicated or
    // deleted.
    const struct
    {
        std::vector<std::string> selected;
        std::string clicked, offered;
    } cases[]{
        {{"a"},
         "a",
         "Run, Run to end, Set State, Edit, Copy, -Paste, Duplicate, Delete, " + cursor + further},
        {{"c"},
         "c",
         "Run, Run to end, Run to end of block, Set State, Edit, Copy, -Paste, Duplicate, Delete, " + cursor +
             further},
        {{"a", "c"}, "c", "Run, Set State, Copy, -Paste, Duplicate, Delete, " + cursor + further},
        {{"🟢 True"},
         "🟢 True",
         "Run, Run to end, Run to end of block, -Paste, Move cursor inside, " + further},
        {{}, "", "-Paste, blocks"},
    };
    for (const auto& [selected, clicked, expected] : cases) {
        SCOPED_TRACE(clicked);
        select(selected);
        QMenu& menu = menu_at(clicked);
        EXPECT_EQ(offered(menu), expected);
        menu.close();
    }

    // Puts the cursor above a, so it is now the first row and can be selected by that.
    model.move_cursor_relative(model.index(0, 0));
    select({});
    view.selectionModel()->select(view.model()->index(0, 0), QItemSelectionModel::Select);
    EXPECT_EQ(offered(menu_at("Insertion cursor")), "-Paste, Reset cursor, ");

    // During a run only the two ways of copying stay enabled, because they leave the scenario as
    // it is.
    widget.set_running(true);
    select({"a"});
    EXPECT_EQ(offered(menu_at("a")),
              "-Run, -Run to end, -Set State, -Edit, Copy, -Duplicate, -Delete, -Move cursor above, "
              "-Move cursor below, -Move cursor inside, -Reset cursor, " +
                  further);
}

TEST_F(CommandsView, SaysWhereAnImportedBlockIsChanged)
{
    Answers answers;
    model.change_freely([](Block& root) {
        root.add_child(block("ImportScenarioAction", {{"file_path", "/home/ann/orders.json"}}));
        root.children().back()->add_child(section("i")); // as if it had been read from there
        return true;
    });
    view.expandAll();
    select({"i"});
    choose(menu_at("i"), "Edit");
    QTest::keyClick(&view, Qt::Key_Delete);
    // One question for the menu entry and one for the key: both ways must be stopped.
    EXPECT_THAT(answers.asked, ElementsAre("Imported block", "Imported block"));
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(CommandsView, RunsBlocksInTheirOrder)
{
    // The last column lists what run() tells. "Run" drops c if b, which contains it, is selected
    // too. "Run to end" names the block to start from and then the root, whose caption is "Block",
    // while "Run to end of block" names b instead of the root.
    const struct
    {
        std::vector<std::string> selected;
        const char* entry;
        std::vector<std::string> run;
    } cases[]{
        {{"c", "b"}, "Run", {"b"}},
        {{"e", "d"}, "Run", {"d", "e"}},
        {{"c", "a"}, "Run", {"a", "c"}}, // not as they were clicked
        {{"c"}, "Run to end", {"from c on", "Block"}},
        {{"f"}, "Run to end", {"from f on", "Block"}},
        {{"c"}, "Run to end of block", {"from c on", "b"}},
    };
    for (const auto& [selected, entry, expected] : cases) {
        SCOPED_TRACE(entry);
        select(selected);
        choose(menu_at(selected.front()), entry);
        EXPECT_EQ(run(), expected);
        // Only a plain "Run" sets force. One side is made a std::string so that characters are
        // compared and not pointers.
        EXPECT_EQ(std::get<ExecuteEventData>(events.back()).force, entry == std::string("Run"));
    }
}

TEST_F(CommandsView, ShowsAllThatIsPastedDuringASearch)
{
    select({"a", "e"});
    QTest::keyClick(&view, Qt::Key_C, Qt::ControlModifier);
    // Typed after copying, so that the paste happens while the list is filtered.
    widget.command_search_box->setText("h");
    const int found = view.model()->rowCount();
    QTest::keyClick(&view, Qt::Key_V, Qt::ControlModifier);
    // Neither a nor e matches the search, yet both pasted blocks have to appear.
    EXPECT_EQ(view.model()->rowCount(), found + 2);
}

TEST_F(CommandsView, CopiesPastesAndDeletes)
{
    select({"c"});
    QTest::keyClick(&view, Qt::Key_C, Qt::ControlModifier);
    choose(menu_at("a"), "Paste");
    EXPECT_EQ(titles(), "acb(cd)eC(T(f)F(g))h") << "behind the block that was clicked";
    choose(menu_at("e"), "Move cursor inside");
    // The key pastes at the cursor inside e, unlike the menu above, which pasted behind the
    // clicked row. The block goes above the cursor, which then stands behind it.
    QTest::keyClick(&view, Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(titles(), "acb(cd)e(c|)C(T(f)F(g))h") << "where the cursor stands";
    choose(menu_at("h"), "Duplicate");
    select({"a", "Cursor"});
    choose(menu_at("Cursor"), "Duplicate"); // which exists only once
    choose(menu_at(""), "Reset cursor");
    EXPECT_EQ(titles(), "acb(cd)e(c)C(T(f)F(g))hh");
    const auto steps = changes.size();

    // d lies inside b, so the two overlap and are deleted together.
    select({"b", "d"});
    QTest::keyClick(&view, Qt::Key_Delete);
    EXPECT_EQ(changes.size(), steps) << "the main window asks first";
    // Plays the part of the main window after the user has agreed. Nothing is removed before this
    // call, and then both blocks go in one change.
    std::get<DeleteEventData>(events.back()).callback();
    EXPECT_EQ(titles(), "ace(c)C(T(f)F(g))hh");
    EXPECT_EQ(changes.size(), steps + 1);

    // A branch belongs to its condition, so the user is told instead and no event is sent.
    select({"🔴 False"});
    QTest::keyClick(&view, Qt::Key_Delete);
    EXPECT_THAT(answers.asked, ElementsAre("Delete action"));
    select({"Condition", "f"}); // as Ctrl+A does it
    QTest::keyClick(&view, Qt::Key_C, Qt::ControlModifier);
    choose(menu_at("a"), "Paste");
    // f arrives once, inside the copied condition, and not a second time beside it.
    EXPECT_EQ(titles(), "aC(T(f)F(g))ce(c)C(T(f)F(g))hh");
    widget.set_running(true);
    select({"a"});
    for (auto [key, modifier] : {std::pair(Qt::Key_Delete, Qt::NoModifier), {Qt::Key_V, Qt::ControlModifier}})
        QTest::keyClick(&view, key, modifier);
    // The one event is the deletion from before the run.
    EXPECT_EQ(events.size(), 1) << "the scenario is locked";
    EXPECT_EQ(titles(), "aC(T(f)F(g))ce(c)C(T(f)F(g))hh");
}

TEST_F(CommandsView, KeepsTheOrderOfBlocksHoweverTheyWereClicked)
{
    select({"e", "d", "a"});
    QTest::keyClick(&view, Qt::Key_C, Qt::ControlModifier);
    choose(menu_at("h"), "Paste");
    // a, d and e follow h in the order of the tree, and d leaves its parent behind.
    EXPECT_EQ(titles(), "ab(cd)eC(T(f)F(g))hade");
}

TEST_F(CommandsView, SetsTheStateOfBlocks)
{
    select({"a", "c", "e"});
    QMenu& menu = menu_at("a");
    // Searches the children of the menu for its submenu, which holds the states.
    choose(*menu.findChild<QMenu*>(), "Disabled");
    for (int i : {0, 2})
        EXPECT_EQ(model.root()->children()[static_cast<std::size_t>(i)]->enabled_state(),
                  EnableState::DISABLED);
    // Three blocks on two levels, but one step for the user.
    EXPECT_EQ(changes.size(), 1);
}

TEST_F(CommandsView, OpensBlocksAndTheirDialogs)
{
    const QRect b = view.visualRect(row("b"));
    // Twelve pixels from the left edge of the row, where a click folds the block instead of
    // selecting it.
    const QPoint chevron(b.left() + 12, b.center().y());
    QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, chevron);
    EXPECT_FALSE(view.isExpanded(row("b")));
    // A quick second click there must neither select the block nor open its dialog.
    QTest::mouseDClick(view.viewport(), Qt::LeftButton, {}, chevron);
    EXPECT_THAT(view.selectionModel()->selectedRows(), IsEmpty());
    EXPECT_THAT(events, IsEmpty());

    for (const char* title : {"b", "🟢 True"}) {
        QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.visualRect(row(title)).center());
        QTest::mouseDClick(view.viewport(), Qt::LeftButton, {}, view.visualRect(row(title)).center());
    }
    ASSERT_EQ(events.size(), 1) << "a branch has no dialog";
    EXPECT_EQ(std::get<EditEventData>(events.front()).action->caption(), "b");
}

TEST_F(CommandsView, FindsBlocksAndTheWayBack)
{
    // Folded before the search, so that finding d has to open b again and keep it open afterwards.
    view.collapse(row("b"));
    widget.search_button->click();
    EXPECT_TRUE(widget.command_search_box->isVisible());
    QTest::keyClicks(widget.command_search_box, "d");
    view.setCurrentIndex(row("d"));
    // "Condition" contains a "d" too, which is why it stays.
    EXPECT_EQ(view.model()->rowCount(), 2) << "b with d inside, and the condition";
    widget.search_button->click();
    // The same button ends the search, and all five blocks of the top level are back.
    EXPECT_EQ(view.model()->rowCount(), 5);
    EXPECT_EQ(block_at(view.currentIndex())->caption(), "d");
    // d is still current, so b isn't folded again over it.
    EXPECT_TRUE(view.visualRect(row("d")).isValid());
}

// A robot of the desktop waits until the screen rests, and the editor stands on that screen.
TEST_F(CommandsView, RestsWhileADesktopRobotWorks)
{
    struct : QObject
    {
        bool eventFilter(QObject*, QEvent* event) override
        {
            // Adds one for a paint event, then returns false by way of the comma, so the event
            // still reaches the viewport.
            return pictures += event->type() == QEvent::Paint, false;
        }
        int pictures = 0;
    } counter;
    // A running block is what keeps the view repainting.
    model.root()->children()[0]->set_state(ExecuteState::RUNNING);
    for (RobotType type : {RobotType::WEB, RobotType::DESKTOP}) {
        widget.set_robot_type(type);
        // Gives repaints caused by the change of type time to pass before the counter is set to
        // zero; only the 200 ms after that are judged.
        QTest::qWait(100);
        counter.pictures = 0;
        // Installing the same filter again in the second round only moves it to the front, so
        // nothing is counted twice.
        view.viewport()->installEventFilter(&counter);
        QTest::qWait(200);
        EXPECT_EQ(counter.pictures > 0, type == RobotType::WEB);
    }
}

TEST_F(CommandsView, SpeaksAnotherLanguageAtOnce)
{
    model.add_actions({block("ClickAction")});
    const auto label = [&] {
        // The new block comes after the five of the fixture, hence row 5; the label is the name of
        // its first property.
        return view.model()
            ->index(5, 0)
            .data(static_cast<int>(CommandTreeDataRoles::PROPERTIES))
            .value<BlockInfo>()[0]
            .first;
    };
    EXPECT_EQ(label(), "On");
    // The manager stores the chosen language, so it gets a settings file of its own.
    const TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    languages.set_language("de");
    QCoreApplication::processEvents();
    EXPECT_EQ(label(), "Auf");
    // Behind the tab stands the shortcut, which isn't part of the name.
    EXPECT_EQ(widget.add_button->menu()->actions()[2]->text().section('\t', 0, 0), "Klick");
    // The language applies to the whole process, and the next tests expect English.
    languages.set_language("en");
}

TEST_F(CommandsView, FollowsScenariosThatComeAndGo)
{
    // Once without and once with a search. The other scenario consists of d alone, so one row is
    // expected both times.
    for (const char* text : {"", "d"}) {
        widget.command_search_box->setText(text);
        {
            // Destroyed at the end of this inner block while the widget still shows it.
            CommandTreeViewModel other(Block::create(action_block(), {}, {section("d")}));
            widget.set_model(&other);
            QCoreApplication::processEvents();
            EXPECT_EQ(view.model()->rowCount(), 1);
        }
        // Forces the widget to paint without its model, which must neither crash nor show old
        // rows.
        widget.grab();
        EXPECT_EQ(view.model()->rowCount(), 0);
        widget.set_model(nullptr);
        EXPECT_FALSE(widget.add_button->isEnabled());
        view.setFocus();
        // Keys must do no harm when there is no scenario.
        for (Qt::Key key : {Qt::Key_Delete, Qt::Key_Down})
            QTest::keyClick(&view, key);
    }
}

TEST_F(CommandsView, StaysWhereItWasWhenAStepIsUndone)
{
    // Far more rows than fit into the window, so there is something to scroll.
    for (int i = 0; i < 100; ++i)
        model.add_actions({section(std::to_string(i))});
    view.setCurrentIndex(row("50"));
    // The top row and the current one differ on purpose, as the view has to restore both.
    view.scrollTo(row("45"), QAbstractItemView::PositionAtTop);
    // A separate model with copied blocks, as after undoing a step. Indexes of the old model mean
    // nothing in it, so the view has to find its place anew.
    CommandTreeViewModel undone(model.root()->copy(true));
    widget.set_model(&undone);
    QCoreApplication::processEvents();
    EXPECT_EQ(view.indexAt({0, 0}).data(), "45");
    EXPECT_EQ(view.currentIndex().data(), "50");
    // undone is destroyed before the widget, so it is taken out first.
    widget.set_model(nullptr);
}

TEST_F(CommandsView, ButtonsFollowTheRun)
{
    // Lists the visible buttons in a fixed order, with "-" before disabled ones, so that one
    // string covers visibility, state and label.
    const auto shown = [&] {
        std::string shown;
        for (const QToolButton* button : {widget.add_button, widget.run_button, widget.stop_button,
                                          widget.force_stop_button, widget.settings_button})
            if (button->isVisible())
                shown += (button->isEnabled() ? "" : "-") + button->text().toStdString() + ", ";
        return shown;
    };
    EXPECT_EQ(shown(), "Add, Run all, Settings, ");
    widget.set_running(true);
    widget.set_state_started();
    EXPECT_EQ(shown(), "-Add, Stop, -Settings, ");
    // The first click asks for a normal stop, and only then is the forced one offered in its
    // place.
    widget.stop_button->click();
    EXPECT_EQ(shown(), "-Add, Force Stop, -Settings, ");
    // The robot goes away during the run, so afterwards the run button comes back but stays
    // disabled.
    widget.set_robot_type(RobotType::NONE);
    widget.set_state_finished();
    widget.set_running(false);
    EXPECT_EQ(shown(), "Add, -Run all, Settings, ") << "there is no robot any more";
}

}
