/*
 * Checks the dialog that asks for credentials, tries them on a server and writes the configuration
 * only if they work. A scripted local server answers for the token and the profile, and the
 * configuration file, written before each test, points to it. That file also holds settings which
 * must survive when the dialog stores its own. The last test uses the verifying handler without
 * the dialog, to see that it gives up in time and ignores an outdated request.
 */
#include "editor/core/python/background_threads.h"
#include "editor/ui/dialogs/edit_configuration_dialog.h"

#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"
#include "tarvik/config/load.h"

#include <QClipboard>
#include <QTest>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Expires far in the future, so that the token counts as valid whenever the tests run.
const testing_support::ScriptedAnswer TOKEN{
    .body = R"({"access_token": "t", "expiration": "2999-01-01T00:00:00Z"})"};

class FirstStart : public testing::Test
{
protected:
    FirstStart()
    {
        server.answer("/v1/auth/token", {TOKEN});
        server.answer("/v1/auth/profile", {{.body = R"({"username": "ann", "email": "ann@example.com"})"}});
        // The address is known only while the server exists, so the file is written in the body of
        // the constructor, after the members are initialised.
        write_file(file, "vision_server: {hostname: '" + server.url() +
                             "'}\nlogger: {logging_levels: {other: DEBUG}}\nstreaming: {port: 7000}\n");
    }

    std::unique_ptr<EditConfigurationDialog> open()
    {
        auto dialog = std::make_unique<EditConfigurationDialog>(folder.path());
        dialog->show();
        return dialog;
    }
    static void press(EditConfigurationDialog& dialog, QDialogButtonBox::StandardButton button)
    {
        dialog.buttonBox->button(button)->click();
    }
    // Waits for the result of a check and compares only its beginning, since details may follow.
    static bool shows_result(const EditConfigurationDialog& dialog, const QString& text)
    {
        return shows([&] { return dialog.test_connection_result_label->text().startsWith(text); });
    }

    TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "tarvik-config.yaml";
    testing_support::ScriptedServer server;
    Answers answers;
};

TEST_F(FirstStart, StoresCredentialsThatWork)
{
    auto dialog = open();
    press(*dialog, QDialogButtonBox::Ok);
    EXPECT_EQ(dialog->test_connection_result_label->text(), "Please type in your credentials");
    take_picture(*dialog, "first_start-empty");

    dialog->client_id_line_edit->setFocus();
    // Text copied from a web page can bring markup, blanks and a line break along; pasting has to
    // leave the bare identifier.
    QGuiApplication::clipboard()->setText(" <b>auth0|ann</b> \n");
    dialog->client_id_line_edit->paste();
    EXPECT_EQ(dialog->client_id_line_edit->text(), "auth0|ann");
    // The blank is dropped as well: "k e-y" is stored as "ke-y".
    QTest::keyClicks(dialog->api_key_line_edit, "k e-y");
    dialog->max_cache_spin_box->setValue(9);
    press(*dialog, QDialogButtonBox::Ok);
    EXPECT_FALSE(dialog->test_connection_button->isEnabled());
    // The check is still running here. What gets stored must be the key that was checked, not the
    // one that stands in the field when the answer comes.
    dialog->api_key_line_edit->setText("typed while the test runs");
    EXPECT_TRUE(shows([&] { return dialog->result() == QDialog::Accepted; }));

    const TarvikConfig stored = load_default_config({}, file);
    EXPECT_EQ(stored.credentials.client_id, "auth0|ann");
    EXPECT_EQ(stored.credentials.api_key, "ke-y");
    EXPECT_EQ(stored.vision_server.max_cache, 9);
    // The logger and streaming values come from the file of the fixture: storing must merge into
    // it and not replace it.
    EXPECT_EQ(stored.logger.logging_levels, (Mapping<std::string>{{"other", "DEBUG"}}));
    EXPECT_EQ(stored.streaming.port, 7000) << "the dialog doesn't show it";
    // The file now holds a key, so only its owner may read and write it.
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(FirstStart, StoresNothingThatDoesNotWork)
{
    // The whole text is kept, so that the end of the test notices even a change in the order or
    // layout of the file.
    const std::string before = read_file(file);
    server.answer("/v1/auth/token", {{401, R"({"detail": "no such account"})"}});
    auto dialog = open();
    dialog->client_id_line_edit->setText("ann");
    dialog->api_key_line_edit->setText("wrong");
    press(*dialog, QDialogButtonBox::Ok);
    EXPECT_TRUE(shows_result(*dialog, "Connection failed: "));
    take_picture(*dialog, "first_start-failed");

    // Replaces the scripted refusal, so the same credentials pass now.
    server.answer("/v1/auth/token", {TOKEN});
    dialog->test_connection_button->click();
    EXPECT_TRUE(shows_result(*dialog, "Connection successful"));
    take_picture(*dialog, "first_start-good");
    EXPECT_TRUE(dialog->isVisible()) << "a test alone stores nothing";
    EXPECT_EQ(read_file(file), before);
}

TEST_F(FirstStart, WarnsBeforeTheEditorEnds)
{
    auto dialog = open();
    // Each Cancel asks anew: No keeps the dialog open, Yes closes it.
    answers.buttons = {QMessageBox::No, QMessageBox::Yes};
    press(*dialog, QDialogButtonBox::Cancel);
    EXPECT_TRUE(dialog->isVisible());
    press(*dialog, QDialogButtonBox::Cancel);
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_THAT(answers.asked, ElementsAre("Warning", "Warning"));
}

TEST_F(FirstStart, DoesNotWaitForEverOrForWhatIsOutdated)
{
    // The server holds its answer back, so it must be the handler's own limit of 100 milliseconds
    // that ends the wait.
    server.answer("/v1/auth/token", {{.body = "late", .pause = 60}});
    QWidget dialog;
    TarvikVerifyHandler tester(&dialog, std::chrono::milliseconds(100));
    std::vector<std::string> texts;
    int ends = 0;
    bool went_on = false;
    QObject::connect(&tester, &TarvikVerifyHandler::update_status_text, &dialog,
                     [&](const QString& text) { texts.push_back(text.toStdString()); });
    QObject::connect(&tester, &TarvikVerifyHandler::finished, &dialog, [&] { ++ends; });
    tester.verify_credentials(QString::fromStdString(server.url()), "ann", "old", [&] { went_on = true; });
    // The second request makes the first one outdated: its continuation must not run, and the two
    // together may report only one end.
    tester.verify_credentials(QString::fromStdString(server.url()), "ann", "new");
    EXPECT_TRUE(shows([&] { return ends > 0; }));
    EXPECT_THAT(texts.back(), HasSubstr("timed out"));
    EXPECT_TRUE(background_threads().waitForDone(10'000)) << "the editor could not end";
    // Delivers what the threads queued while they ended. A late second finished signal would be
    // counted here, before the checks below.
    QCoreApplication::processEvents();
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(went_on);
}

}
}
