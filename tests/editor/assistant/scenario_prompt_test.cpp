/*
 * Tests the tab that shows a scenario as cards with descriptions and turns typed words into
 * changes of blocks. The fixture stands in for the editor around it: the tab's signals go to a
 * real project, whose changes give the tab a new model, so undo and redo run the full circle. A
 * test sets an answer, acts with mouse, keys or card signals, and waits for the banner, the
 * buttons or the blocks. Answers arrive later, so what depends on them is waited for, not read at
 * once.
 */
#include "editor/assistant/small_scenario.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/python/background_threads.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/support/guarded.h"
#include "support/cost.h"
#include "support/local_cloud.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "support/variables_test.h"
#include "support/widgets.h"
#include "tarvik/cloud/cloud_client.h"

#include <QDoubleSpinBox>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

const std::string OPERATIONS = "/v1/llm/actions/operations", DESCRIPTIONS = "/v1/llm/actions/descriptions";

// The parts are pasted into the JSON as they are, so neither may contain quotes or backslashes.
// With "new" and "hello" the block is called "hello" in the tree and described as "Say hello".
std::string new_comment(const std::string& id, const std::string& text)
{
    return R"({"operations": [{"operation": "create", "actions": [{"data_type": "CommentAction", "id": ")" +
           id + R"(", "high_level_description": "Say )" + text + R"(", "kwargs": {"comment": ")" + text +
           R"("}}]}]})";
}

// The tab of an open project, before a server that answers from a script.
struct ScenarioPrompt : VariablesTest
{
    // Connects everything before the first scenario is opened, because opening is what makes the
    // project call show_project().
    ScenarioPrompt()
    {
        // The tab asks for descriptions by itself, so this answer has to be there in tests that
        // are about something else too.
        server.answer(
            {{"path", DESCRIPTIONS}, {"times", 0}, {"body", ValueMap{{"descriptions", ValueList()}}}});
        // Puts the tab's words into the scenario, where show_project() reads them again; that is
        // how a step back restores words along with blocks. The map is emptied first so that
        // dropped descriptions don't stay.
        on(&tab, &ScenarioPromptWidget::descriptions_updated, &tab, [this](const Descriptions& descriptions) {
            auto& stored = project.scenario().settings.ai_descriptions;
            stored = {};
            for (const auto& [id, description] : descriptions)
                stored[id] = {description.high, description.low};
        });
        on(&tab, &ScenarioPromptWidget::action_event_signal, &tab,
           [this](const ActionEvent& event) { events.push_back(event); });
        // Makes an edited text a change of the project, and so a step that can be taken back.
        on(&tab, &ScenarioPromptWidget::text_edited, &project, &ProjectManager::notify_changes);
        on(&project, &ProjectManager::scenario_changed, &tab, [this] { show_project(); });
        tab.set_variables(store.mapping());
        tab.resize(520, 700);
        tab.show();
        open(small_scenario());
    }

    // By default just "first" and "last" have words; the blocks between them are left for the
    // tests about fetching.
    void open(BlockPtr root, const Descriptions& descriptions = {
                                 {"first", {"Start the accounting program", ""}}, {"last", {"Log out", ""}}})
    {
        Project opened;
        opened.scenario.root = std::move(root);
        for (const auto& [id, description] : descriptions)
            opened.scenario.settings.ai_descriptions[id] = description;
        project.open(std::move(opened));
        QCoreApplication::processEvents();
    }

    // Runs after each change of the scenario, steps back and forward included, so the tab gets a
    // new model and the stored words each time.
    void show_project()
    {
        Descriptions descriptions;
        for (const auto& [id, description] : project.scenario().settings.ai_descriptions)
            descriptions[id] = {description.high, description.low};
        auto shown = std::make_unique<CommandTreeViewModel>(project.scenario().root);
        on(shown.get(), &CommandTreeViewModel::model_changed, &project, &ProjectManager::notify_changes);
        // The tab gets the new model before the next line destroys the old one; the other way
        // round it would hold a model that is gone.
        tab.set_action_model(shown.get(), descriptions);
        model = std::move(shown);
    }

    // Not part of the constructor, because some tests first look at the tab without a service.
    void connect() { tab.set_cloud_client(client); }
    void answer(const std::string& path, const std::string& body, int status = 200)
    {
        // The newest answer counts, also before those that come again and again.
        server.clear();
        server.answer({{"path", path}, {"status", status}, {"body", parse_json(body)}});
        // Comes again so that clearing doesn't leave the tab's own questions unanswered. With
        // DESCRIPTIONS as the path, the given body is used first and this empty list after it.
        server.answer(
            {{"path", DESCRIPTIONS}, {"times", 0}, {"body", ValueMap{{"descriptions", ValueList()}}}});
    }
    // Gives the field of the last request to that path, as later ones overwrite earlier ones in
    // the loop, or "" if there was none. A body may come as text or already parsed.
    std::string sent(const std::string& path, const char* field = "user_prompt")
    {
        Value body;
        for (const Value& request : server.requests())
            if (request["path"] == Value(path))
                body = request["body"].is_text() ? parse_json(request["body"].as_text()) : request["body"];
        return body.is_null() ? "" : body[field].as_text();
    }

    BlockEditor& cards() const { return *tab.findChild<BlockEditor*>(); }
    QLineEdit& label(const std::string& uid) const { return cards().card(uid)->label(); }
    std::string text(const std::string& uid) const { return label(uid).text().toStdString(); }
    // Writes the tree in one line, such as "first, loop(inner), condition(yes | no), last", with
    // children in brackets and a bar between the branches.
    std::string blocks() const { return shape(project.project().scenario.root->children()); }
    // A hidden banner counts as "", whatever text it still has, so an empty result means that
    // nothing is shown.
    std::string banner() const
    {
        const auto* banner = tab.findChild<QLabel*>("banner");
        return banner->isVisibleTo(&tab) ? banner->text().toStdString() : "";
    }
    bool comes(const std::string& banner_text)
    {
        return shows([&] { return banner().find(banner_text) != std::string::npos; });
    }
    // The buttons below the cards, with "-" before those that are off.
    std::string buttons() const
    {
        std::vector<std::string> texts;
        for (const char* name : {"generate_button", "regenerate_button", "accept_button", "cancel_button"})
            if (const auto* button = tab.findChild<QPushButton*>(name); button->isVisibleTo(&tab))
                texts.push_back((button->isEnabled() ? "" : "-") + button->text().toStdString());
        return join(texts, ", ");
    }
    // Clicks the first visible button with this text anywhere in the tab, not just one of those
    // that buttons() lists. Waiting events run first, so that the buttons are up to date. FAIL
    // ends this helper but not the test that called it.
    void press(const char* text)
    {
        QCoreApplication::processEvents();
        for (QPushButton* button : tab.findChildren<QPushButton*>())
            if (button->isVisible() && button->text() == text)
                return QTest::mouseClick(button, Qt::LeftButton);
        FAIL() << "There is no button " << text << " among " << buttons();
    }

    InsertionSlotWidget& slot(const InsertionPlace& place) const
    {
        for (InsertionSlotWidget* slot : cards().insertion_slots())
            if (slot->place() == place)
                return *slot;
        throw KeyError("There is no such slot.");
    }
    // Opens the slot, types into it as a user would and sends the text with Return.
    void instruct(const InsertionPlace& place, const QString& text)
    {
        InstructionEdit& edit = slot(place).expand().edit();
        QTest::keyClicks(&edit, text);
        QTest::keyClick(&edit, Qt::Key_Return);
    }
    // Selecting all makes the typed text replace the old one, and Return finishes the edit. The
    // label is looked up for each step, so no reference outlives a card that was rebuilt.
    void rename(const std::string& uid, const QString& text)
    {
        QTest::mouseClick(&label(uid), Qt::LeftButton);
        label(uid).selectAll();
        QTest::keyClicks(&label(uid), text);
        QTest::keyClick(&label(uid), Qt::Key_Return);
        QCoreApplication::processEvents();
    }

    // The order matters in both directions: the client needs the server and the folder when it is
    // made, and members go in reverse, so the tab is destroyed before its model, the project and
    // the client, and the server last.
    testing_support::LocalCloud server;
    TemporaryFolder folder;
    std::shared_ptr<CloudClient> client = std::make_shared<CloudClient>(
        CloudClientOptions{server.url(), testing_support::LocalCloud::CLIENT_ID,
                           testing_support::LocalCloud::API_KEY, folder.path()});
    ProjectManager project{folder.path()};
    std::unique_ptr<CommandTreeViewModel> model;
    ScenarioPromptWidget tab;
    std::vector<ActionEvent> events;
};

}

TEST_F(ScenarioPrompt, MakesBlocksOutOfAnInstruction)
{
    connect();
    answer(OPERATIONS, new_comment("new", "hello"));
    instruct({TOP_ANCHOR_UID, {}}, "Greet the user");
    EXPECT_TRUE(comes("Processing…"));
    EXPECT_TRUE(comes("Preview: +1 new — Apply / Discard"));
    // The service gets numbers instead of the scenario's own ids; "first" is 1 here.
    EXPECT_EQ(sent(OPERATIONS), "INSERT new action before_id=1: \"Greet the user\"");
    EXPECT_EQ(buttons(), "Apply, Discard");
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last") << "until the user agrees";

    press("Apply");
    EXPECT_EQ(blocks(), "hello, first, loop(inner), condition(yes | no), last");
    EXPECT_EQ(text(project.project().scenario.root->children()[0]->unique_id()), "Say hello");

    project.history_back(); // one step for all
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
    // Had the block and its description been stored separately, a second step would be left.
    EXPECT_FALSE(project.history_back_available());
    EXPECT_EQ(text("first"), "Start the accounting program");
}

TEST_F(ScenarioPrompt, SendsEditedDescriptions)
{
    connect();
    bool is_locked = false;
    on(&tab, &ScenarioPromptWidget::tree_edit_locked, &tab, [&](bool locked) { is_locked = locked; });
    // Two cards now have the same words, so an edit must be tied to its block and not found by its
    // text.
    rename("first", "Log out"); // as another block says
    rename("last", "Close all");
    EXPECT_TRUE(comes("Text edited — preview or discard."));
    EXPECT_EQ(buttons(), "Preview changes, Discard text changes");
    EXPECT_TRUE(is_locked);

    // The service asks back instead of proposing something. The question appears in the banner
    // with its tags as plain characters.
    answer(OPERATIONS,
           R"({"operations": [{"operation": "unknown", "actions": [], "reasoning": "Close <b>what</b>?"}]})");
    press("Preview changes");
    EXPECT_TRUE(comes("Close <b>what</b>?"));
    EXPECT_EQ(sent(OPERATIONS), "Requested changes:\n- UPDATE id=1: changed to \"Log out\"\n"
                                "- UPDATE id=9: changed to \"Close all\"");
    EXPECT_EQ(buttons(), "Preview changes, Discard text changes") << "the edits are still there";

    // The numbers belong to a request: "last" is 9 here, where "first" was edited too, and 6 in
    // the tests that edit it alone.
    answer(OPERATIONS, R"({"operations": [{"operation": "update", "actions": [
        {"data_type": "CommentAction", "id": "9", "kwargs": {"comment": "closed"}}]}]})");
    press("Preview changes");
    EXPECT_TRUE(comes("Preview: ~1 updated — Apply / Discard"));
    // Discarding a proposal for edits drops the edits as well: the stored words return and the
    // tree is unlocked.
    press("Discard");
    QCoreApplication::processEvents();
    EXPECT_EQ(tab.focusWidget()->objectName(), "regenerate_button")
        << "and no card, whose text the next key would replace";
    EXPECT_EQ(text("first"), "Start the accounting program");
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
    EXPECT_TRUE(shows([&] { return !is_locked; }));
    // The discarded words are still a step in the history, and one step brings back both.
    project.history_back();
    EXPECT_EQ(text("first"), "Log out") << "the user's own words";
    EXPECT_EQ(text("last"), "Close all");
}

TEST_F(ScenarioPrompt, TakesEditsBackAndBringsThemAgain)
{
    connect();
    EXPECT_TRUE(comes("described no action")); // so that it doesn't come in between
    rename("last", "Close all");
    project.history_back();
    EXPECT_EQ(text("last"), "Log out");
    EXPECT_TRUE(shows([&] { return banner().empty(); }));
    project.history_forward();
    EXPECT_EQ(text("last"), "Close all");
    EXPECT_TRUE(comes("Text edited"));

    // The description that comes with the update replaces the user's own words once it is applied.
    answer(OPERATIONS, R"({"operations": [{"operation": "update", "actions": [
        {"data_type": "CommentAction", "id": "6", "high_level_description": "Close it all", "kwargs": {"comment": "closed"}}]}]})");
    press("Preview changes");
    EXPECT_TRUE(comes("Preview"));
    press("Apply");
    EXPECT_EQ(text("last"), "Close it all");
    EXPECT_TRUE(shows([&] { return banner().empty(); })) << banner();
    // A step back restores the block and the words the user had typed, not those from before the
    // edit.
    project.history_back();
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
    EXPECT_EQ(text("last"), "Close all");
}

TEST_F(ScenarioPrompt, LosesNothingWhenARequestIsGivenUp)
{
    connect();
    rename("last", "Close all");
    answer(OPERATIONS, new_comment("new", "late"));
    press("Preview changes");
    press("Cancel");
    // Waits until the cancelled request has really ended, so that a late answer would have had its
    // chance to show up as a preview.
    background_threads().waitForDone();
    EXPECT_TRUE(comes("Text edited"));
    EXPECT_EQ(buttons(), "Preview changes, Discard text changes");
    EXPECT_EQ(text("last"), "Close all");

    instruct({"first", {}}, "Greet");
    // Taken away while the instruction is on its way. The text has to stay in its slot, and
    // discarding still works without a service, while sending doesn't.
    tab.set_cloud_client(nullptr); // the robot is gone
    EXPECT_TRUE(comes("AI unavailable"));
    EXPECT_EQ(slot({"first", {}}).row()->edit().toPlainText(), "Greet");
    EXPECT_EQ(buttons(), "-Preview changes, Discard text changes");
}

// Whatever the service answers, the blocks stay until the user agrees, and what was typed can be sent again.
TEST_F(ScenarioPrompt, SurvivesDamagedAnswers)
{
    connect();
    // In order: an error status, two bodies without operations, operations of the wrong type, an
    // unknown kind, a deletion of a block that doesn't exist, an update without an id, and a
    // question without words.
    const std::pair<int, const char*> answers[]{
        {500, R"({"detail": "out of order"})"},
        {200, "[]"},
        {200, "{}"},
        {200, R"({"operations": "none"})"},
        {200, R"({"operations": [{"operation": "explode", "actions": []}]})"},
        {200, R"({"operations": [{"operation": "delete", "actions": [{"data_type": "x", "id": "99"}]}]})"},
        {200, R"({"operations": [{"operation": "update", "actions": [{"data_type": "CommentAction"}]}]})"},
        {200, R"({"operations": [{"operation": "unknown", "actions": []}]})"},
    };
    for (const auto& [status, body] : answers) {
        SCOPED_TRACE(body);
        answer(OPERATIONS, body, status);
        instruct({"loop", {}}, "Greet");
        // The return of "Fetch descriptions" shows that the request is over, and the banner that
        // the user was told why.
        ASSERT_TRUE(shows(
            [&] { return buttons().find("Fetch descriptions") != std::string::npos && !banner().empty(); }));
        EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
        InstructionRow* row = slot({"loop", {}}).row();
        ASSERT_TRUE(row);
        EXPECT_EQ(row->edit().toPlainText(), "Greet");
        // Empties and closes the slot, or the next round would type its text behind what is left
        // from this one.
        row->edit().clear();
        slot({"loop", {}}).collapse();
    }
}

TEST_F(ScenarioPrompt, KeepsAnInstructionWithoutARobot)
{
    // A scenario without blocks has just the slot at the top.
    open(Block::create(action_block()));
    EXPECT_EQ(banner(), "AI unavailable — click \"Connect\" first.");
    EXPECT_EQ(buttons(), "-Fetch descriptions");
    instruct({TOP_ANCHOR_UID, {}}, "Open the shop");
    EXPECT_TRUE(shows([&] { return slot({TOP_ANCHOR_UID, {}}).row() != nullptr; }));
    EXPECT_EQ(slot({TOP_ANCHOR_UID, {}}).row()->edit().toPlainText(), "Open the shop");

    connect();
    answer(OPERATIONS, new_comment("1", "open"));
    QTest::keyClick(&slot({TOP_ANCHOR_UID, {}}).row()->edit(), Qt::Key_Return);
    EXPECT_TRUE(comes("Preview: +1 new"));
    // There is no block to stand before, so the place is "after_id=end", where a filled scenario
    // gives "before_id=1".
    EXPECT_EQ(sent(OPERATIONS), "INSERT new action after_id=end: \"Open the shop\"");
    press("Discard");
    EXPECT_EQ(blocks(), "");
}

TEST_F(ScenarioPrompt, DescribesWhatHasNoDescription)
{
    // The answer has no ids; its words belong to the blocks asked about by their order alone.
    const auto describe = [this](const std::vector<std::string>& words, int status = 200) {
        ValueList descriptions;
        for (const std::string& word : words)
            descriptions.push_back(ValueMap{{"high_level_description", word}, {"low_level_description", ""}});
        answer(DESCRIPTIONS, to_json(Value(ValueMap{{"descriptions", descriptions}})), status);
    };
    // Five blocks have no words: loop, inner, condition, yes and no. In this order "Repeat" goes
    // to "loop" and "Pay" to "yes", so "no" gets nothing and shows "Comment".
    describe({"Repeat", "Enter", "Check", "Pay"}); // one is missing
    connect();
    EXPECT_TRUE(shows([&] { return text("yes") == "Pay"; })) << "by itself";
    EXPECT_EQ(text("no"), "Comment");
    EXPECT_EQ(text("first"), "Start the accounting program");
    EXPECT_EQ(project.scenario().settings.ai_descriptions["loop"].high, "Repeat");

    // The user changes a block in another view.
    describe({"Refuse", "Sign out"});
    model->root()->children().back()->set("comment", wrap_value("leave"));
    // Setting a value is followed by this signal, which leads to the project and from there back
    // to the tab.
    Q_EMIT model->model_changed();
    EXPECT_TRUE(shows([&] { return text("last") == "Sign out"; }));
    EXPECT_EQ(text("no"), "Refuse");
    EXPECT_TRUE(shows([&] { return buttons() == "-Fetch descriptions"; })) << "all have one";

    // When the request fails, the old words stay on the card, although they no longer fit, and the
    // button can ask again.
    describe({}, 500);
    model->root()->children().back()->set("comment", wrap_value("go"));
    Q_EMIT model->model_changed();
    EXPECT_TRUE(comes("The AI service described no action."));
    EXPECT_EQ(text("last"), "Sign out");
    describe({"Go"});
    press("Fetch descriptions");
    EXPECT_TRUE(shows([&] { return text("last") == "Go" && banner().empty(); })) << banner();
}

// The log of a run tells of it too.
TEST_F(ScenarioPrompt, RaisesNoAlarmWhereNobodyAskedForAI)
{
    const auto refuse = [this] { answer(DESCRIPTIONS, R"({"detail": "no language model"})", 501); };
    // Collects what the "llm" logger reports at WARNING or above, so that the test can tell a
    // quiet refusal from a reported one.
    RecordingHandler log(get_editor_logger("llm"), log_level::WARNING);
    refuse();
    connect();
    EXPECT_TRUE(comes("This recognition server has no AI service."));
    EXPECT_THAT(log.messages(), testing::IsEmpty());

    // The same refusal, but now to a request the user made: the banner calls it an error and the
    // log gets one warning.
    refuse();
    press("Fetch descriptions");
    EXPECT_TRUE(comes("Error: This recognition server has no AI service."));
    EXPECT_THAT(log.messages(), ElementsAre(HasSubstr("AI task failed: Error '501")));
}

TEST_F(ScenarioPrompt, DoesAllByItselfInAutoMode)
{
    connect();
    for (QAction* entry : tab.findChild<QMenu*>()->actions())
        if (entry->text() == "Auto mode")
            entry->trigger();
    answer(OPERATIONS, R"({"operations": [{"operation": "update", "actions": [
        {"data_type": "CommentAction", "id": "6", "high_level_description": "Close all", "kwargs": {"comment": "closed"}}]}]})");
    rename("last", "Close all");
    EXPECT_TRUE(comes("Text edited — auto-send in 2.0s…"));
    // Nobody presses "Apply" here: when the countdown ends the text is sent, and the proposal is
    // applied as it arrives.
    EXPECT_TRUE(shows([&] { return blocks() == "first, loop(inner), condition(yes | no), closed"; }));
    EXPECT_TRUE(shows([&] { return buttons() == "Fetch descriptions"; }));

    // The other direction: a changed block starts a countdown too, at whose end the words would be
    // fetched. Discarding stops it and clears the banner.
    model->root()->children().front()->set("comment", wrap_value("begin"));
    Q_EMIT model->model_changed();
    EXPECT_TRUE(comes("Tree changed — auto-sync in"));
    EXPECT_EQ(buttons(), "Sync from tree, Discard tree changes");
    press("Discard tree changes");
    EXPECT_TRUE(shows([&] { return banner().empty(); }));
}

TEST_F(ScenarioPrompt, WaitsInAutoModeForWhoIsTyping)
{
    connect();
    for (QAction* entry : tab.findChild<QMenu*>()->actions())
        if (entry->text() == "Auto mode")
            entry->trigger();
    tab.findChild<QDoubleSpinBox*>()->setValue(0.5);
    rename("last", "Close all");
    // Starts a second edit and leaves it open, without Return, while the countdown for "last" is
    // running.
    QTest::mouseClick(&label("first"), Qt::LeftButton);
    QTest::keyClick(&label("first"), Qt::Key_End);
    QTest::keyClicks(&label("first"), " now");
    // Three times the delay set above, so the request would have gone out if typing didn't hold it
    // back.
    QTest::qWait(1500);
    EXPECT_EQ(sent(OPERATIONS), "");
    QTest::keyClick(&label("first"), Qt::Key_Return);
    EXPECT_TRUE(shows([&] { return !sent(OPERATIONS).empty(); }));
    EXPECT_THAT(sent(OPERATIONS), HasSubstr("program now"));
}

// A run works with the blocks on a thread of its own.
TEST_F(ScenarioPrompt, ChangesNoBlockDuringARun)
{
    connect();
    answer(OPERATIONS, new_comment("1:", "hello"));
    instruct({"first", {}}, "Greet");
    // The run begins while the request is out. The proposal still arrives, but applying it would
    // change blocks, so just "Discard" is on.
    tab.set_running(true);
    EXPECT_TRUE(comes("Preview: +1 new"));
    EXPECT_EQ(buttons(), "-Apply, Discard");
    press("Discard");
    // Sent as the cards would send them, past any button that is off, so the tab itself has to
    // refuse.
    Q_EMIT cards().requests().delete_requested("last");
    Q_EMIT cards().requests().action_moved("last", "first", DropPosition::BEFORE);
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
    tab.set_running(false);
    // The same request as before now takes effect, which shows that the run was what held it back.
    Q_EMIT cards().requests().delete_requested("last");
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no)");
}

TEST_F(ScenarioPrompt, ChangesTheBlocksAsTheUserAsksOnTheCards)
{
    CardRequests& ask = cards().requests();
    Q_EMIT ask.delete_requested("condition");
    Q_EMIT ask.action_moved("last", "loop", DropPosition::INSIDE);
    // "last" is inside "loop" since the line before, so this would put the loop into itself. It
    // changes nothing and leaves no step, which is why two steps back are enough.
    Q_EMIT ask.action_moved("loop", "last", DropPosition::BEFORE); // into itself
    EXPECT_EQ(blocks(), "first, loop(inner, last)");
    EXPECT_FALSE(cards().card("condition"));
    project.history_back();
    project.history_back();
    EXPECT_EQ(blocks(), "first, loop(inner), condition(yes | no), last");
    EXPECT_TRUE(cards().card("condition"));

    // Continuing hands over the whole tree with "yes" as the place to start; a single run has just
    // the chosen block with its children and is forced.
    Q_EMIT ask.run_requested("yes", RunMode::CONTINUE);
    Q_EMIT ask.run_requested("loop", RunMode::SINGLE);
    ASSERT_EQ(events.size(), 2);
    const auto& [from_here, alone] =
        std::tie(std::get<ExecuteEventData>(events[0]), std::get<ExecuteEventData>(events[1]));
    EXPECT_EQ(from_here.action.first()->unique_id(), "yes");
    EXPECT_EQ(*from_here.action.begin(), project.scenario().root);
    EXPECT_FALSE(from_here.force);
    EXPECT_EQ(shape({*alone.action.begin()}), "loop(inner)");
    EXPECT_TRUE(alone.force);
}

TEST_F(ScenarioPrompt, InsertsWhatIsPicked)
{
    // Picks from the menu that the signal opens. Closing it before the entry is triggered keeps it
    // from being the active popup when the next pick looks for its own. An ASSERT in here ends the
    // lambda, not the test.
    const auto pick = [this](const InsertionPlace& place, const char* name) {
        Q_EMIT cards().requests().pick_action_requested(place);
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction* entry : menu->findChildren<QAction*>())
            if (entry->text() == name)
                return menu->close(), entry->trigger();
        FAIL() << "There is no entry " << name;
    };
    pick({"inner", {}}, "Comment");
    pick({TOP_ANCHOR_UID, {}}, "Comment");
    ASSERT_EQ(events.size(), 2) << "the user fills it in";
    const auto& top = project.project().scenario.root->children();
    // The second pick put a block at the top, so the loop has moved from 1 to 2. The first new
    // block stands behind "inner", at 1.
    EXPECT_EQ(std::get<EditEventData>(events[0]).action, top[2]->children()[1]);
    EXPECT_EQ(std::get<EditEventData>(events[1]).action, top[0]);
}

TEST_F(ScenarioPrompt, WorksOnOneBlockInTheInspector)
{
    connect();
    press("Inspector");
    QTest::mouseClick(&label("last"), Qt::LeftButton);
    auto* panel = tab.findChild<ActionDescriptionsPanel*>();
    QPlainTextEdit& words = *panel->findChildren<QPlainTextEdit*>().first();
    EXPECT_EQ(words.toPlainText(), "Log out");

    words.selectAll();
    QTest::keyClicks(&words, "Close all");
    // In a request about one block that block is number 1, although it is the last of the
    // scenario.
    answer(OPERATIONS, R"({"operations": [{"operation": "update", "actions": [
        {"data_type": "CommentAction", "id": "1", "high_level_description": "Close it all", "kwargs": {"comment": "closed"}}]}]})");
    press("↻ Sync"); // before the panel has told of the edit
    EXPECT_TRUE(shows([&] { return blocks() == "first, loop(inner), condition(yes | no), closed"; }));
    // The inspector sends the words alone, without the list of changes that the cards send.
    EXPECT_EQ(sent(OPERATIONS), "Close all");
    EXPECT_EQ(text("last"), "Close it all");
    EXPECT_EQ(words.toPlainText(), "Close it all");

    server.clear();
    server.answer( // each time, because a while after a change the tab asks for other words by itself
        {{"path", DESCRIPTIONS},
         {"times", 0},
         {"body",
          parse_json(
              R"({"descriptions": [{"high_level_description": "End", "low_level_description": ""}]})")}});
    // Nothing was typed since the last time, so the same button now works the other way and
    // fetches words for the block.
    press("↻ Sync");
    EXPECT_TRUE(shows([&] { return words.toPlainText() == "End"; }));
    EXPECT_TRUE(shows([&] { return buttons() == "Fetch descriptions"; }));
}

TEST_F(ScenarioPrompt, SelectsWithTheOtherViews)
{
    std::vector<std::string> told;
    on(&tab, &ScenarioPromptWidget::action_focused, &tab,
       [&](const std::string& uid) { told.push_back(uid); });
    // Gives the ids in the order of the cards, not in the order of selecting.
    const auto selected = [this] {
        std::vector<std::string> ids;
        for (const ActionBlockWidget* card : cards().cards())
            if (card->state().is_highlighted)
                ids.push_back(card->uid());
        return ids;
    };
    const auto click = [this](const char* uid, Qt::KeyboardModifiers keys = {}) {
        QTest::mouseClick(&label(uid), Qt::LeftButton, keys);
    };
    click("inner");
    click("yes", Qt::ShiftModifier);
    EXPECT_EQ(selected().size(), 4) << "inner, condition, its branch and what stands there";
    // With Control a click takes a selected card out again, so four become three.
    click("inner", Qt::ControlModifier);
    EXPECT_EQ(selected().size(), 3);
    // Just the plain click is passed on to the other views; extending or reducing the selection is
    // not.
    EXPECT_THAT(told, ElementsAre("inner"));
    tab.highlight_actions({"last", "first"});
    EXPECT_THAT(selected(), ElementsAre("first", "last"));
    tab.highlight_actions({});
    EXPECT_THAT(selected(), ElementsAre());
}

TEST_F(ScenarioPrompt, StaysQuickWithManyBlocks)
{
    // 50 loops with nine comments each make 500 blocks, all with words.
    BlockPtr root = Block::create(action_block());
    Descriptions descriptions;
    for (int i = 0; i < 50; ++i) {
        const std::string id = std::to_string(i);
        BlockPtr loop = block(id, "LoopRepeatAction");
        for (int j = 1; j < 10; ++j) {
            loop->add_child(comment(id + "-" + std::to_string(j)));
            descriptions[loop->children().back()->unique_id()] = {"Say " + id, "comment=" + id};
        }
        descriptions[id] = {"Repeat", "times=" + id};
        root->add_child(loop);
    }
    open(root, descriptions);
    CardRequests& ask = cards().requests();
    // Each action is measured by itself and the slowest has to meet the bound, so that one slow
    // step can't hide behind quick ones.
    const auto selecting = cost_of([&] { Q_EMIT ask.action_focused("30-3"); });
    const auto folding = cost_of([&] { Q_EMIT ask.fold_toggled("30", true); });
    const auto editing = cost_of([&] { Q_EMIT ask.text_edited("20-3", "Greet"); });
    const auto deleting = cost_of([&] { Q_EMIT ask.delete_requested("20-4"); });
    const auto changing = cost_of([&] { // in another view
        root->children().front()->children().front()->set("comment", wrap_value("new"));
        Q_EMIT model->model_changed();
    });
    EXPECT_LT(std::max({selecting, folding, editing, deleting, changing}), 500) // 20 on an idle machine
        << selecting << " " << folding << " " << editing << " " << deleting << " " << changing;
}

TEST_F(ScenarioPrompt, LooksCalm)
{
    // Makes pictures and checks little, so it is skipped unless the variable is set.
    if (qEnvironmentVariableIsEmpty("TARVIK_PICTURES"))
        GTEST_SKIP() << "for people to look at";
    const auto take = [this](const char* name) {
        // Lets pending updates finish, so that the picture shows the state after the last action.
        QCoreApplication::processEvents();
        take_picture(tab, QString("prompt-") + name);
    };
    take("no-robot");
    take_picture(*tab.findChild<QMenu*>(), "prompt-settings");
    // Hidden again so that the menu isn't open in the pictures that follow.
    tab.findChild<QMenu*>()->hide();
    open(Block::create(action_block()));
    connect();
    take("empty");
    open(small_scenario());
    take("free");
    press("Inspector");
    rename("first", "Start the new accounting program");
    take("edited");
    // One update, one deletion and one creation, so that a single preview shows all three kinds of
    // change.
    answer(OPERATIONS, R"({"operations": [
        {"operation": "update", "actions": [{"data_type": "CommentAction", "id": "1", "high_level_description": "Start the new program", "kwargs": {"comment": "begin"}}]},
        {"operation": "delete", "actions": [{"data_type": "x", "id": "8"}]},
        {"operation": "create", "actions": [{"data_type": "CommentAction", "id": "1:", "high_level_description": "Greet the user", "kwargs": {"comment": "hello"}}]}]})");
    press("Preview changes");
    // Taken before waiting for the answer, while the request is still on its way.
    take("loading");
    EXPECT_TRUE(comes("Preview"));
    take("preview");
}
