/*
 * Drives the main window through its AI prompt dialog, from a typed text to blocks in the scenario
 * and back to editing them, with a local server as the cloud and a fake robot. A test prepares an
 * answer, clicks in the dialog, waits for a button to show that the request is over, and then
 * compares the dialog's texts with the project's blocks. The dialog works on its own copy of the
 * result: Save carries it into the scenario, Cancel drops it.
 */
#include "editor/core/families/ai.h"
#include "editor/core/settings/storage.h"
#include "editor/ui/assistant/ai_prompt_widget.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/window/main_window.h"
#include "support/blocks.h"
#include "support/fake_robot.h"
#include "support/local_cloud.h"
#include "support/memory_credentials.h"
#include "support/python.h"
#include "support/widgets.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::HasSubstr;

// A user whose robot is connected, and an AI service that answers from a script.
class WholeWay : public testing::Test
{
protected:
    WholeWay()
    {
        // Set before storage() gives the paths that are created below.
        qputenv("XDG_CONFIG_HOME", folder.path().c_str());
        need_python();
        for (const auto& made : {storage().cache, storage().profiles})
            create_directories(made);
        robot.services->cloud = std::make_shared<CloudClient>(
            CloudClientOptions{server.url(), testing_support::LocalCloud::CLIENT_ID,
                               testing_support::LocalCloud::API_KEY, folder.path()});
        window = std::make_unique<MainWindow>(
            languages, settings, std::make_shared<MemoryCredentials>(), [this](const RunProfile&) {
                return std::make_shared<TarvikService>(robot.robot, RobotType::DESKTOP);
            });
        window->show_main_window();
        // The signal stands in for filling in the dialog. What the profile says does not matter,
        // since the factory above ignores it and hands out the fake robot.
        Q_EMIT open_dialog<CreateRobotDialog>()->create_robot(DesktopProfile{.name = "here"});
        open_dialog<CreateRobotDialog>()->reject();
        // EXPECT_TRUE, since ASSERT_TRUE does not compile in a constructor.
        EXPECT_TRUE(shows([&] { return window->commands_widget->run_button->isEnabled(); }));
    }

    template <class Dialog>
    Dialog* open_dialog()
    {
        // Keeps what the last look found, so it is null if no such dialog turned up in time.
        Dialog* found = nullptr;
        shows([&] { return (found = window->findChild<Dialog*>()) != nullptr; });
        return found;
    }
    // The widget belongs to the dialog, so the reference must not be used after close_dialog.
    AIPromptWidget& open_prompt(const ActionEvent& event)
    {
        Q_EMIT window->commands_widget->action_event_signal(event);
        return *open_dialog<ActionEditWizard>()->findChild<AIPromptWidget*>();
    }
    void close_dialog(const char* button)
    {
        auto* dialog = open_dialog<ActionEditWizard>();
        // Compares the whole text. A name that matches no button clicks nothing, the dialog stays,
        // and the check below fails.
        for (QPushButton* one : dialog->findChildren<QPushButton*>())
            if (one->text() == button && !one->isHidden())
                one->click();
        EXPECT_TRUE(shows([&] { return !window->findChild<ActionEditWizard*>(); }));
    }
    void answer(const std::string& path, const std::string& body)
    {
        // Has to be called before the click that sends the request.
        server.answer({{"path", "/v1/llm/" + path}, {"body", parse_json(body)}});
    }
    const std::vector<BlockPtr>& blocks() { return window->project().scenario.root->children(); }

    // Members are destroyed from the last to the first, so the window goes while the settings,
    // languages and robot it was given still exist.
    const TemporaryFolder folder;
    testing_support::LocalCloud server;
    // Its time stands still in the thread that makes it.
    FakeRobot<> robot = std::async(std::launch::async, [] { return FakeRobot<>(); }).get();
    QSettings settings{QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat};
    LanguageManager languages{settings};
    Answers answers;
    std::unique_ptr<MainWindow> window;
};

// One operation with two actions, which become the two children of the prompt block.
const std::string TWO_BLOCKS = R"({"operations": [{"operation": "create", "actions": [
    {"data_type": "CommentAction", "kwargs": {"comment": "Log in"}},
    {"data_type": "SleepAction", "kwargs": {"timeout": 3}}]}]})";

TEST_F(WholeWay, FromAPromptToBlocksAndBack)
{
    AIPromptWidget& prompt = open_prompt(CreateEventData{.action_class = &prompt_block()});
    prompt.editor->set_text("Log in and wait");
    answer("actions/operations", TWO_BLOCKS);
    prompt.generate_button->click();
    // The button is off while the request runs, so its return marks the end, for a failure as well
    // as for a success.
    EXPECT_FALSE(prompt.generate_button->isEnabled());
    ASSERT_TRUE(shows([&] { return prompt.generate_button->isEnabled(); }));
    EXPECT_EQ(prompt.message_label->text(), "Successfully generated 2 action(s).");
    take_picture(*open_dialog<ActionEditWizard>(), "prompt-generated");
    // Until Save, the two generated actions are not in the project.
    EXPECT_TRUE(blocks().empty());
    close_dialog("Save");
    ASSERT_EQ(blocks().size(), 1);
    ASSERT_EQ(blocks()[0]->children().size(), 2);
    EXPECT_TRUE(are_as_generated(*blocks()[0]));
    window->action_undo->trigger();
    EXPECT_TRUE(blocks().empty()) << "all of it is one step";
    window->action_redo->trigger();
    EXPECT_TRUE(are_as_generated(*blocks()[0])) << "also out of a file";

    // Set directly on the block, as a user's edit outside the dialog. The children then differ
    // from what was generated, and the dialog has to say so.
    blocks()[0]->children()[0]->set("comment", wrap_value("Log in as <admin>"));
    AIPromptWidget& again = open_prompt(EditEventData{.action = blocks()[0]});
    EXPECT_EQ(again.message_label->text(), "Note: Generated actions were manually modified in the tree.");
    answer("prompts/refine", R"({"generated_prompt": "Log in as <admin> and wait"})");
    again.regenerate_button->click();
    ASSERT_TRUE(shows([&] { return again.accept_button->isVisible(); }));
    take_picture(*open_dialog<ActionEditWizard>(), "prompt-rewritten");
    EXPECT_EQ(again.editor->text(), "Log in as <admin> and wait");
    EXPECT_EQ(again.get_edit_value()["prompt"], Value("Log in and wait")) << "not yet accepted";
    // Cancelling brings the old text back. The same rewriting is then requested again, which needs
    // an answer of its own.
    again.cancel_button->click();
    EXPECT_EQ(again.editor->text(), "Log in and wait");
    answer("prompts/refine", R"({"generated_prompt": "Log in as <admin> and wait"})");
    again.regenerate_button->click();
    ASSERT_TRUE(shows([&] { return again.accept_button->isVisible(); }));
    again.accept_button->click();
    close_dialog("Save");
    EXPECT_EQ((*blocks()[0])["prompt"].text(), "Log in as <admin> and wait");
    // The first prompt and the accepted rewriting make two. The cancelled rewriting adds none.
    EXPECT_EQ((*blocks()[0])["prompt"].value()["history"].as_list().size(), 2);
    // The edited comment no longer counts as a deviation once the dialog has been saved, and the
    // next check shows that the edit itself was kept.
    EXPECT_TRUE(are_as_generated(*blocks()[0]));
    EXPECT_EQ(blocks()[0]->children()[0]->values()["comment"].text(), "Log in as <admin>")
        << "the user's own";
}

TEST_F(WholeWay, ChangesNothingWhenTheDialogIsCancelled)
{
    AIPromptWidget& prompt = open_prompt(CreateEventData{.action_class = &prompt_block()});
    prompt.editor->set_text("Log in");
    // Saved without generating, so the prompt block has no children until the next line adds one
    // as the user's own.
    close_dialog("Save");
    blocks()[0]->add_child(block("CommentAction", {{"comment", "mine"}}));
    // The text of the whole scenario, so that a change anywhere in it shows.
    const std::string before = to_text(window->project().scenario);

    AIPromptWidget& again = open_prompt(EditEventData{.action = blocks()[0]});
    answer("actions/operations", TWO_BLOCKS);
    again.generate_button->click();
    ASSERT_TRUE(shows([&] { return again.generate_button->isEnabled(); }));
    close_dialog("Cancel");
    EXPECT_EQ(to_text(window->project().scenario), before);

    // One that fails leaves them alone too, also after one that did not.
    AIPromptWidget& third = open_prompt(EditEventData{.action = blocks()[0]});
    answer("actions/operations", TWO_BLOCKS);
    third.generate_button->click();
    ASSERT_TRUE(shows([&] { return third.generate_button->isEnabled(); }));
    // Well-formed, but with nothing to create, which has to count as a failure and not as a
    // success with 0 actions.
    answer("actions/operations", R"({"operations": []})");
    third.generate_button->click();
    ASSERT_TRUE(shows([&] { return third.generate_button->isEnabled(); }));
    EXPECT_EQ(third.message_label->text(), "Error: Generation failed: The answer holds no actions.");
    close_dialog("Save");
    // The failure also discards the two blocks of the generation before it. Save therefore leaves
    // one child, the user's, and not the two generated ones.
    ASSERT_EQ(blocks()[0]->children().size(), 1);
    EXPECT_EQ(blocks()[0]->children()[0]->values()["comment"].text(), "mine");
    // Two generations ran in this dialog, one with blocks and one without, and the history holds a
    // single entry.
    EXPECT_EQ((*blocks()[0])["prompt"].value()["history"].as_list().size(), 1);
}

}
}
