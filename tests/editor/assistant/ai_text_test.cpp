/*
 * Drives the assistant's text tab inside a complete editor window, with a scripted server behind
 * it, and checks that cards, block tree, undo history, saved file and running blocks agree. The
 * fixture brings the tab to the front. A test then opens a project or types an instruction, waits
 * until a button is offered, presses it and compares the tree and the labels with plain strings.
 * Answers have to be registered before the step that requests them.
 */
#include "connected_editor.h"
#include "editor/assistant/small_scenario.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/assistant/scoped_prompt_dialog.h"
#include "tarvik/base/files.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <QLabel>
#include <QLineEdit>
#include <QTest>

namespace tarvik::editor {
namespace {

// The scenario in words, in the window of the editor.
class AIText : public ConnectedEditor
{
protected:
    AIText()
    {
        // Prepared before the tab comes to the front, so that a request for descriptions made from
        // then on finds an answer, though an empty one.
        server.answer(
            {{"path", DESCRIPTIONS}, {"times", 0}, {"body", ValueMap{{"descriptions", ValueList()}}}});
        // press() and offers() count only visible buttons, so the tab has to be the current one
        // before a test uses them.
        window->left_tabs_upper->setCurrentWidget(&tab);
    }

    // Clicks the first visible button with exactly this text and does not wait for it. Where a
    // button appears only after an answer, call offers() first. A missing button is a failure that
    // lets the test run on.
    void press(const char* text)
    {
        for (QPushButton* button : tab.findChildren<QPushButton*>())
            if (button->isVisible() && button->text() == text)
                return button->click();
        ADD_FAILURE() << "There is no button " << text;
    }
    // Polls, so that answers and repaints get their time. Unlike press() it also demands that the
    // button is enabled.
    bool offers(const char* text)
    {
        return shows([&] {
            return std::ranges::any_of(tab.findChildren<QPushButton*>(), [&](auto* button) {
                return button->isVisible() && button->isEnabled() && button->text() == text;
            });
        });
    }
    // Replaces the whole text of a card, given by its position in the column, and sends it with
    // Return, as a user would.
    void type(std::size_t card, const QString& text)
    {
        QLineEdit& label = cards.cards()[card]->label();
        label.selectAll();
        QTest::keyClicks(&label, text);
        QTest::keyClick(&label, Qt::Key_Return);
    }
    // A project with comments, the first of which is described.
    Scenario notes()
    {
        Scenario scenario;
        for (const char* text : {"one", "two", "three"})
            scenario.root->add_child(comment(text)->copy());
        // Descriptions are kept by the unique id of a block, so this one is read from the block
        // that really is in the scenario.
        scenario.settings.ai_descriptions[scenario.root->children()[0]->unique_id()] = {"Greet", ""};
        return scenario;
    }
    std::string tree() { return shape(blocks()); }
    // Needs at least one card, so wait for the cards or open a project before.
    std::string label_of_first() { return cards.cards()[0]->label().text().toStdString(); }

    // The order of these two matters, as the second is looked up inside the first. Both refer to
    // widgets that belong to the window and end with it.
    ScenarioPromptWidget& tab = *window->findChild<ScenarioPromptWidget*>();
    BlockEditor& cards = *tab.findChild<BlockEditor*>();
};

TEST_F(AIText, MakesTheFirstBlockWhichOneStepTakesBack)
{
    answer(OPERATIONS, R"({"operations": [{"operation": "create", "actions": [
        {"data_type": "CommentAction", "id": "a", "kwargs": {"comment": "one"}, "high_level_description": "Say one"},
        {"data_type": "CommentAction", "id": "b", "kwargs": {"comment": "two"}}]}]})");
    InstructionEdit& edit = cards.insertion_slots()[0]->expand().edit();
    QTest::keyClicks(&edit, "Say one and two");
    QTest::keyClick(&edit, Qt::Key_Return);
    ASSERT_TRUE(offers("Apply"));
    take_picture(*window, "ai-text-proposal");
    // A proposal is shown on the cards only. Neither the tree nor the mark for unsaved changes may
    // move before "Apply".
    EXPECT_EQ(tree(), "") << "until it is accepted";
    EXPECT_FALSE(window->project().unsaved_changes);
    press("Apply");
    EXPECT_EQ(tree(), "one, two");
    EXPECT_TRUE(window->project().unsaved_changes);
    EXPECT_EQ(label_of_first(), "Say one");

    window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get()));
    QTest::mouseClick(&cards.cards()[0]->label(), Qt::LeftButton);
    // The key goes to the focused label but takes back the step of the project. Both blocks came
    // with one step, so a single undo has to remove both and leave nothing more to undo.
    QTest::keyClick(window->focusWidget(), Qt::Key_Z, Qt::ControlModifier); // nothing was typed there
    EXPECT_EQ(tree(), "");
    EXPECT_TRUE(shows([&] { return cards.cards().empty(); }));
    EXPECT_FALSE(window->action_undo->isEnabled());
    QTest::keyClick(window->focusWidget(), Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(tree(), "one, two");
    // Redo brings back the description along with the blocks.
    EXPECT_EQ(label_of_first(), "Say one");
}

TEST_F(AIText, IsSavedWithTheProject)
{
    Scenario scenario = notes();
    open_project(scenario);
    EXPECT_EQ(label_of_first(), "Greet");
    EXPECT_FALSE(window->project().unsaved_changes) << "it was only loaded";

    type(0, "Say hello");
    EXPECT_TRUE(window->project().unsaved_changes);
    EXPECT_TRUE(shows([&] { return !window->commands_widget->add_button->isEnabled(); }))
        << "the blocks wait for the text";
    window->action_save->trigger();
    // Read from the disk, not from the window, so this proves what the file holds.
    const ScenarioOptions saved = load_scenario(*window->project().file).settings;
    EXPECT_EQ(saved.ai_descriptions.find(blocks()[0]->unique_id())->high, "Say hello");
    EXPECT_THAT(*saved.scenario_prompt, testing::HasSubstr("Say hello"));

    Scenario copy = load_scenario(*window->project().file);
    // With the id of a new scenario the copy differs from the one that is open, so its text has to
    // come out of the file.
    copy.id = Scenario().id;
    open_project(copy);
    EXPECT_EQ(label_of_first(), "Say hello");
    EXPECT_FALSE(window->project().unsaved_changes);
    EXPECT_TRUE(offers("Preview changes")) << "the block doesn't do so yet";
    // "Greet" can only return here if the text from before the edit was saved and loaded too. Once
    // it is discarded, the next save leaves no trace of it in the file.
    press("Discard text changes");
    EXPECT_EQ(label_of_first(), "Greet");
    window->action_save->trigger();
    EXPECT_THAT(read_file(*window->project().file), testing::Not(testing::HasSubstr("ai_before_edits")));

    scenario.id = Scenario().id;
    open_project(scenario);
    EXPECT_EQ(label_of_first(), "Greet");
    EXPECT_FALSE(window->project().unsaved_changes);
    EXPECT_TRUE(shows([&] { return window->commands_widget->add_button->isEnabled(); }));
}

TEST_F(AIText, TellsPlainlyThatAServerHasNoAIService)
{
    server.clear();
    open_project(notes());
    const auto* banner = tab.findChild<QLabel*>("banner");
    ASSERT_TRUE(shows([&] { return banner->text().contains("has no AI service"); }));
    EXPECT_FALSE(banner->text().startsWith("Error: ")) << "nobody has asked for it";
    take_picture(*window, "ai-text-without-service");
    // The number only grows, so a test remembers it and later asks whether it is still the same or
    // larger.
    const auto requests = [&] {
        return std::ranges::count_if(
            server.requests(), [](const Value& request) { return request["path"] == Value(DESCRIPTIONS); });
    };
    const auto asked = requests();
    edit(CreateEventData{.action_class = &block_type("CommentAction")});
    close_dialog("Save");
    EXPECT_TRUE(shows([&] { return cards.cards().size() == 4; }));
    // That something does not happen can't be polled for, so a delayed request gets some time to
    // show up.
    QTest::qWait(300);
    EXPECT_EQ(requests(), asked) << "not with every change";
    press("Fetch descriptions");
    EXPECT_TRUE(shows([&] { return requests() > asked; }));
    // The same lack of a service counts as an error now, because the user has pressed the button.
    EXPECT_TRUE(shows([&] { return banner->text().startsWith("Error: "); }));
}

TEST_F(AIText, RunsTheScenarioAndStopsIt)
{
    init_logging(folder.path() / "run");
    Scenario scenario;
    scenario.root->add_child(Block::create(block_type("SleepAction")));
    // Long enough that the block is still running when "Stop" is pressed, so only stopping can end
    // it.
    scenario.root->children()[0]->set("timeout", wrap_value(300));
    open_project(scenario);
    ASSERT_TRUE(offers("Run all"));
    press("Run all");
    ASSERT_TRUE(shows([&] { return blocks()[0]->state() == ExecuteState::RUNNING; }));
    press("Stop");
    press("Stop"); // by force
    EXPECT_TRUE(shows([&] { return blocks()[0]->state() == ExecuteState::STOPPED; }));
    EXPECT_TRUE(offers("Run all"));
    // The context is global and outlives the test, so it is emptied for the tests that follow in
    // the same process.
    GlobalContext::clear();
}

TEST_F(AIText, SelectsTheSameAsTheTree)
{
    open_project(notes());
    CommandsTreeView& tree = *window->commands_widget->treeView;
    // One sign per card from top to bottom, "x" for a highlighted one: "-x-" means that only the
    // second of three is.
    const auto marked = [&] {
        std::string marks;
        for (const ActionBlockWidget* card : cards.cards())
            marks += card->state().is_highlighted ? "x" : "-";
        return marks;
    };
    tree.select(*blocks()[1]);
    EXPECT_EQ(marked(), "-x-");
    tree.selectAll();
    EXPECT_EQ(marked(), "xxx");
    // Now the other way round: a click on a card moves the selection of the tree and replaces the
    // one of all three blocks.
    QTest::mouseClick(&cards.cards()[2]->label(), Qt::LeftButton);
    EXPECT_EQ(block_at(tree.currentIndex()), blocks()[2].get());
    EXPECT_EQ(marked(), "--x");
    EXPECT_EQ(window->left_tabs_upper->currentWidget(), &tab);
    tree.clearSelection();
    EXPECT_EQ(marked(), "---");
}

TEST_F(AIText, ShowsWhatWasAskedAboutSelectedBlocks)
{
    open_project(notes());
    // Starts from the other tab. As offers() sees only visible buttons, finding "Apply" later also
    // proves that the proposal brought the text tab forward.
    window->left_tabs_upper->setCurrentWidget(window->commands_widget);
    // The answer calls the block "1" and not by its unique id. It has to end up at the third card,
    // the only block that was asked about.
    answer(OPERATIONS,
           R"({"operations": [{"operation": "delete", "actions": [{"data_type": "", "id": "1"}]}]})");
    Q_EMIT window->commands_widget->treeView->ai_prompt_triggered({blocks()[2]});
    auto* dialog = open_dialog<ScopedAIPromptDialog>();
    QTest::keyClicks(dialog->findChild<QPlainTextEdit*>(), "Not needed");
    dialog->findChild<QPushButton*>()->click();
    ASSERT_TRUE(offers("Apply"));
    EXPECT_EQ(cards.cards()[2]->state().diff, DiffState::DELETED);
    press("Apply");
    EXPECT_EQ(tree(), "one, two");
}

}
}
