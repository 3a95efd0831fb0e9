/*
 * Tests the form for an e-mail account, which has one half for receiving and one for sending. The
 * fixture shows a form and reaches the parts of a half by index, so the order of the halves in the
 * form has to match the IMAP and SMTP constants. Some tests turn the form into a ValueMap with
 * to_dict() and back with from_dict(); others press the button of a half and read its status, with
 * servers that run on this machine.
 */
#include "editor/ui/dialogs/email_account_form.h"

#include "editor/ui/look/status_label.h"
#include "support/http_server.h"
#include "support/mail_servers.h"
#include "support/widgets.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

class AccountFormTest : public testing::Test
{
protected:
    // The form has to be shown first, because input() accepts only visible widgets.
    AccountFormTest() { form.show(); }

    // Of the page that is shown.
    template <class Input>
    Input& input(int half, const char* name)
    {
        // The kinds of sign-in have inputs of the same name on different pages, so visibility
        // decides which one is meant.
        for (Input* each : form.findChildren<ProtocolForm*>().at(half)->findChildren<Input*>(name))
            if (each->isVisible())
                return *each;
        throw KeyError(name);
    }
    void type(int half, const char* name, const QString& text)
    {
        auto& line = input<QLineEdit>(half, name);
        // Clearing first means that an empty text really empties the field, which typing alone
        // would not do.
        line.clear();
        QTest::keyClicks(&line, text);
    }
    QGroupBox& group(int half) { return *form.findChildren<QGroupBox*>().at(half); }

    // Tests one half, and gives what the form says of it.
    std::string result(int half)
    {
        // Button and status label are found by the same index, so no other push button may come
        // before these two in the form.
        QPushButton* button = form.findChildren<QPushButton*>().at(half);
        button->click();
        // The button is disabled as soon as the attempt begins, and its return is the sign that
        // the outcome is there. Reading the label earlier could give an old text or none.
        EXPECT_FALSE(button->isEnabled());
        EXPECT_TRUE(shows([&] { return button->isEnabled(); }));
        return form.findChildren<StatusLabel*>().at(half)->text().toStdString();
    }

    EmailAccountForm form;
};

// The values are positions in the lists of children, so their order must stay that of the form.
enum
{
    IMAP,
    SMTP,
};

TEST_F(AccountFormTest, SignsInOnceForBothHalves)
{
    type(IMAP, "username", " ann ");
    type(IMAP, "password", " secret ");
    // With shared credentials the second password only mirrors the first, hidden as usual, and
    // can't be edited.
    EXPECT_FALSE(input<QLineEdit>(SMTP, "password").isEnabled());
    EXPECT_EQ(input<QLineEdit>(SMTP, "password").text(), " secret ");
    EXPECT_EQ(input<QLineEdit>(SMTP, "password").echoMode(), QLineEdit::Password);
    type(SMTP, "server", "smtp.example.com");
    // Spaces around the user name are removed, but those around the password stay, since they may
    // belong to it. Ports left empty become None, and starttls starts out differently in the two
    // halves.
    EXPECT_EQ(
        printed(form.to_dict()),
        "{'has_imap': True, 'has_smtp': True, 'same_credentials': True, "
        "'imap': {'kind': 'basic', 'server': '', 'username': 'ann', 'password': ' secret ', 'port': None, "
        "'starttls': False, 'no_verify': False}, "
        "'smtp': {'kind': 'basic', 'server': 'smtp.example.com', 'username': 'ann', 'password': ' secret ', "
        "'port': None, 'starttls': True, 'sender_name': None, 'email_address': None, 'no_verify': False}}");

    // Another kind of sign-in shows another page, and its secret has to be mirrored just like the
    // password.
    form.findChildren<QComboBox*>().at(0)->setCurrentIndex(1);
    type(IMAP, "secret", "s");
    EXPECT_EQ(input<QLineEdit>(SMTP, "secret").text(), "s");
    group(SMTP).setChecked(false);
    const ValueMap account = form.to_dict();
    EXPECT_TRUE(account.find("smtp")->is_null());
    // With only one half left there is nothing to share, so the flag is given as false.
    EXPECT_FALSE(account.find("same_credentials")->truth());

    // An untouched form has to give the same account back, including the half that is turned off.
    EmailAccountForm again;
    again.from_dict(account);
    EXPECT_TRUE(again.to_dict() == account);
}

TEST_F(AccountFormTest, KeepsWhatItDoesNotKnow)
{
    const ValueMap account{{"has_imap", true},
                           {"has_smtp", true},
                           {"same_credentials", false},
                           {"imap", ValueMap{{"kind", "pigeon"}, {"loft", "4"}}},
                           {"smtp", ValueMap{{"kind", "basic"}, {"server", "smtp.example.com"}}}};
    form.from_dict(account);
    // The form has no page for this kind, yet the unknown half comes back whole, with its "loft".
    EXPECT_TRUE(*form.to_dict().find("imap") == *account.find("imap"));
    // Once the user edits the half, what was typed has to appear in the result.
    type(IMAP, "server", "mail");
    EXPECT_EQ((*form.to_dict().find("imap"))["server"], Value("mail"));
}

TEST_F(AccountFormTest, TriesServers)
{
    MailServers& servers = MailServers::running();
    servers.deliver("ann", "Subject: Hello\r\n\r\n");
    // Builds the settings of one half for a server on this machine, whose port is looked up by the
    // name of the service.
    const auto half = [&](const char* server, const char* password) {
        return ValueMap{{"kind", "basic"},      {"server", "localhost"},        {"username", "ann"},
                        {"password", password}, {"port", servers.port(server)}, {"starttls", false}};
    };
    form.from_dict(
        {{"same_credentials", false}, {"imap", half("imaps", "secret")}, {"smtp", half("smtps", "secret")}});
    EXPECT_EQ(result(IMAP), "✓ Connection successful.");
    EXPECT_EQ(result(SMTP), "✓ Connection successful.");
    // Trying the connection must not send a message to anybody.
    EXPECT_TRUE(servers.take_sent().empty());
    take_picture(form, "email_account");

    type(IMAP, "password", "guessed");
    // A result belongs to the input it was obtained with, so any earlier success has to disappear
    // when the password changes.
    EXPECT_FALSE(form.findChildren<StatusLabel*>().at(IMAP)->isVisible()) << "that was another password";
    type(SMTP, "password", "guessed");
    EXPECT_EQ(result(IMAP), "✗ Authentication failed — wrong username or password.");
    EXPECT_EQ(result(SMTP), "✗ Authentication failed — wrong username or password.");
    // Names under .invalid are reserved and never resolve, so this fails in every network.
    type(IMAP, "server", "nowhere.invalid");
    EXPECT_EQ(result(IMAP), "✗ Server not found — please check the server address.");
    input<QCheckBox>(SMTP, "starttls").setChecked(true);
    // Only the mark of failure is compared here, not the wording.
    EXPECT_THAT(result(SMTP), testing::StartsWith("✗ "));
    type(SMTP, "username", "");
    EXPECT_THAT(result(SMTP), testing::HasSubstr("Username for SMTP client is empty"));
}

TEST_F(AccountFormTest, AsksForATokenToSendWithOutlook)
{
    testing_support::ScriptedServer server;
    // The answers are given in this order: first a refusal with a description, then a token. The
    // path is the authority address "/t" from below with the rest added to it.
    server.answer("/t/oauth2/v2.0/token", {{.body = R"({"error_description": "The secret is expired."})"},
                                           {.body = R"({"access_token": "t", "expires_in": 3600})"}});
    form.from_dict({{"has_imap", false},
                    {"has_smtp", true},
                    {"smtp", ValueMap{{"kind", "outlook_confidential"},
                                      {"username", "ann"},
                                      {"client_id", "c"},
                                      {"authority_url", server.url("/t")},
                                      {"secret", "s"}}}});
    // The user gets to read the explanation of the token server itself.
    EXPECT_THAT(result(SMTP), testing::EndsWith("The secret is expired."));
    // The account is the same as before, so success here means that a token was asked for again
    // after the refusal.
    EXPECT_EQ(result(SMTP), "✓ Connection successful.");
}

}
}
