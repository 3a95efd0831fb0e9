/*
 * Drives the dialog that sends an instruction about chosen blocks, with a local server in place of
 * the real service. A test queues an answer, or leaves it out, then clicks send and waits with
 * shows(), since the reply comes later. A good answer arrives through preview_requested and lands
 * in proposal. After a failure or a stop the dialog has to stay open with the instruction ready to
 * be sent again.
 */
#include "editor/ui/assistant/scoped_prompt_dialog.h"

#include "editor/core/assistant/operations.h"
#include "editor/core/log/editor_log.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"
#include "small_scenario.h"
#include "support/local_cloud.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "support/variables_test.h"
#include "support/widgets.h"
#include "support/window_checks.h"

#include <QPlainTextEdit>
#include <QPushButton>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

// The order of the members matters: the client needs the server's address and the folder, the
// dialog needs root and client, and the references at the end point into the dialog.
struct ScopedPromptDialog : VariablesTest
{
    ScopedPromptDialog()
    {
        on(&dialog, &ScopedAIPromptDialog::preview_requested, &dialog,
           [this](const ActionOperationsResponse& answer) { proposal = answer; });
        dialog.show();
        // The blanks at both ends are trimmed before sending: 13 letters are typed, 11 are counted
        // in the log.
        QTest::keyClicks(&instruction, " Say hunter2 ");
    }
    void answer(const std::string& body, int status = 200)
    {
        server.answer(
            {{"path", "/v1/llm/actions/operations"}, {"status", status}, {"body", parse_json(body)}});
    }

    testing_support::LocalCloud server;
    TemporaryFolder folder;
    std::shared_ptr<CloudClient> client = std::make_shared<CloudClient>(
        CloudClientOptions{server.url(), testing_support::LocalCloud::CLIENT_ID,
                           testing_support::LocalCloud::API_KEY, folder.path()});
    BlockPtr root = small_scenario();
    ScopedAIPromptDialog dialog{{root->children()[0]}, client, {.variables = store.mapping()}};
    QPlainTextEdit& instruction = *dialog.findChild<QPlainTextEdit*>();
    // Buttons are found by position: the first sends, the second cancels.
    QPushButton &send = *dialog.findChildren<QPushButton*>()[0],
                &cancel = *dialog.findChildren<QPushButton*>()[1];
    StatusLabel& message = *dialog.findChild<StatusLabel*>();
    std::optional<ActionOperationsResponse> proposal;
};

TEST_F(ScopedPromptDialog, HandsOnWhatTheServiceProposes)
{
    RecordingHandler log(get_editor_logger());
    // The id is the block's number in the outline, so "1" means the block "first" in root.
    answer(R"({"operations": [{"operation": "update", "actions": [
        {"data_type": "CommentAction", "id": "1", "kwargs": {"comment": "hunter2"}}]}]})");
    send.click();
    EXPECT_TRUE(shows([&] { return !dialog.isVisible(); }));
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    ASSERT_TRUE(proposal);
    apply_operations(*proposal, *root);
    EXPECT_EQ(shape({root->children()[0]}), "hunter2");
    EXPECT_THAT(log.messages(),
                Contains(HasSubstr("prompt (11 chars)\n  context actions: 1\n  robot_type: rdp")));
    // Both the instruction and the answer hold this word, so the text of neither may be logged.
    EXPECT_THAT(log.messages(), Not(Contains(HasSubstr("hunter2"))));
}

TEST_F(ScopedPromptDialog, KeepsTheInstructionWhenItFails)
{
    answer(R"({"detail": "No credit"})", 400);
    send.click();
    take_picture(dialog, "scoped-prompt-sending");
    EXPECT_FALSE(send.isEnabled());
    EXPECT_TRUE(shows([&] { return send.isEnabled(); }));
    EXPECT_THAT(message.text().toStdString(), HasSubstr("No credit"));
    EXPECT_EQ(instruction.toPlainText(), " Say hunter2 ");
    take_picture(dialog, "scoped-prompt");
    EXPECT_TRUE(dialog.isVisible());
}

TEST_F(ScopedPromptDialog, TellsThatAServerHasNoAIService)
{
    // No answer was queued before this click, which is how a server without the service is played.
    send.click();
    EXPECT_TRUE(shows([&] { return send.isEnabled(); }));
    EXPECT_THAT(message.text().toStdString(), HasSubstr("has no AI service"));
    expect_all_texts_seen(dialog);
    take_picture(dialog, "scoped-prompt-none");
    const auto request = descriptions_request({}, {root->children()[0]});
    EXPECT_THROW(fetch_descriptions(*client, request), Error) << "so that whoever asks can tell it too";
}

TEST_F(ScopedPromptDialog, CanBeStopped)
{
    answer(R"({"operations": []})");
    send.click();
    // While a request is under way, Escape gives up the request and leaves the dialog open.
    QTest::keyClick(&dialog, Qt::Key_Escape);
    EXPECT_TRUE(dialog.isVisible()) << "to be changed and sent again";
    EXPECT_TRUE(send.isEnabled());
    EXPECT_TRUE(shows([&] { return server.requests().size() > 1; }));
    // Leaves time for the queued answer to come in late. Without the wait, an empty proposal could
    // just mean that nothing had arrived yet.
    QTest::qWait(200);
    EXPECT_FALSE(proposal);
    // An empty instruction can't be sent, even when no request is running.
    instruction.clear();
    EXPECT_FALSE(send.isEnabled());
    cancel.click();
    EXPECT_FALSE(dialog.isVisible());
}

}
