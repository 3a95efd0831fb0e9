/*
 * Drives EmailClient, the folder paths and messages it hands out, EmailExtractor and the mail
 * actions from end to end against servers(). The fixture tests work in a context of their own,
 * mostly through a client set up for reading and sending, while the actions get the account and
 * the services with each call. Results are mostly read back from the server by user and folder, so
 * tests that deliver mails use different users. Sent mails come from the common list that
 * take_sent() empties.
 */
#include "mail_accounts.h"
#include "support/fake_robot.h"
#include "support/message_of.h"
#include "support/recorded_warnings.h"
#include "tarvik/mail/actions.h"
#include "tarvik/mail/extractor.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using namespace testing;
using namespace mail;

// GoogleTest builds a new fixture for each test, so metrics and warnings start afresh. The two
// aliases below only give the tests different suite names.
struct ClientTest : Test
{
    std::shared_ptr<EmailClient> client_of(const std::string& user)
    {
        auto client = EmailClient::create(context);
        client->setup_imap(reading(user));
        client->setup_smtp(sending());
        return client;
    }

    // Declared before the context, so it is built first and destroyed last.
    RecordedWarnings warnings;
    // The context ends with its test, so no closing is registered for the end of the process.
    std::shared_ptr<GlobalContext> context =
        GlobalContext::create(offline_config(), {.register_at_exit_close = false});
};

using EmailClientTest = ClientTest;
using EmailExtractorTest = ClientTest;

// The subject is also the content of the file, which lets a test tell whether a saved file belongs
// to its mail.
std::string with_file(const std::string& subject, const std::string& file)
{
    return "Subject: " + subject +
           "\r\nContent-Type: application/octet-stream\r\nContent-Disposition: attachment; filename=\"" +
           file + "\"\r\n\r\n" + subject;
}

}

TEST_F(EmailClientTest, ReadsMailsThatMoveAndAnswerThemselves)
{
    auto client = client_of("facade");
    // "ANN" stands for the account itself in other letter case and without a domain. The reply has
    // to leave it out all the same.
    servers().deliver(
        "facade",
        "From: Jan <jan@example.com>\r\nTo: ANN, Eve <eve@example.com>\r\nSubject: Hi\r\n\r\nold text");
    // Joining only forms the path; the folder exists once create() has been called.
    IMAPPath done = client->root() / "Done";
    done.create();
    EXPECT_EQ(done.path(), "Done");
    // Parts are joined with the server's delimiter, a dot here, so the slash stays an ordinary
    // character of the name.
    EXPECT_EQ((client->inbox() / "a/b").path(), "INBOX.a/b");

    std::vector<IMAPMessage> mails = client->inbox().all().all();
    ASSERT_EQ(mails.size(), 1u);
    mails[0].reply("new text");
    mails[0].forward("bob@example.com");
    mails[0].move(done);
    // A query made from a path already knows its client, and can also be passed to the client
    // explicitly.
    EXPECT_EQ(done.query({.subject = "Hi"})->connector(), client);
    EXPECT_EQ(client->execute_query(done.query({.subject = "Hi"})).all().size(), 1u);

    auto sent = servers().take_sent();
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0]["to"], Value(ValueList{"jan@example.com", "eve@example.com"})); // not to ann herself
    EmailMessage reply = read_mail(sent[0]["mime"].as_text());
    EXPECT_EQ(reply.subject, "RE: Hi");
    EXPECT_THAT(reply.body, AllOf(StartsWith("new text"), HasSubstr("> old text")));
    EXPECT_EQ(read_mail(sent[1]["mime"].as_text()).subject, "Fwd: Hi");
    EXPECT_EQ(context->metrics_storage()->email_sent, 2);
}

TEST_F(EmailClientTest, MarksAMailAsReadWhenItIsHandedOut)
{
    for (const char* subject : {"1", "2", "3"})
        servers().deliver("lazy", with_file(subject, "a"));
    auto client = client_of("lazy");
    auto mails = client->all({}, {}, false);
    // Takes one mail and leaves the other two waiting. Only the one handed out may become read, so
    // the next search still finds 2 and the one after it none.
    mails.next();
    EXPECT_EQ(client->all({}, {}, false).all().size(), 2u);
    EXPECT_EQ(client->all({}, {}, false).all().size(), 0u);
}

TEST_F(EmailClientTest, WantsEachSideSetUpOnce)
{
    auto client = EmailClient::create(context);
    EXPECT_THAT(warnings.take(), ElementsAre(HasSubstr("EmailClient is deprecated")));
    // Asking for mails does not fail yet, because nothing is fetched before the first next().
    auto mails = client->all();
    EXPECT_EQ(message_of<RuntimeError>([&] { mails.next(); }), "IMAP is not set up");
    EXPECT_EQ(message_of<RuntimeError>([&] { client->smtp_email(); }), "SMTP is not set up");
    // SMTP is not set up here either, so the recipients must be checked before the connection is
    // looked for.
    EXPECT_THAT(message_of<ValueError>([&] { client->send_mail({}); }), HasSubstr("at least one address"));

    // Finds the setup by name and calls it with named arguments. The result of the search is used
    // unchecked, so the name has to be in mail_setups().
    auto setup = [&](const std::string& name, const ValueMap& arguments) {
        (*std::ranges::find(mail_setups(), name, &MailSetup::name))(*client, arguments);
    };
    // No such server has to exist, since setting up does not connect.
    const ValueMap ACCOUNT{{"server", "s"}, {"username", "u"}, {"password", "p"}};
    setup("setup_imap_basic_auth", ACCOUNT);
    EXPECT_EQ(message_of<RuntimeError>([&] { setup("setup_imap_basic_auth", ACCOUNT); }),
              "IMAP is already set up");
    EXPECT_EQ(message_of<TypeError>([&] {
                  setup("setup_smtp_basic_auth", {{"serwer", "s"}});
              }),
              "setup_smtp_basic_auth() has no argument 'serwer'");
    EXPECT_THAT(message_of<RuntimeError>([&] { client->copy_mail("7", "Done"); }),
                "Working directory for e-mail 7 was not provided.");
    // Closing also forgets the setup. Otherwise the last call would end with "IMAP is already set
    // up".
    client->close();
    EXPECT_FALSE(client->imap_is_initialized());
    setup("setup_imap_basic_auth", ACCOUNT);
}

TEST_F(EmailExtractorTest, HandsOutValidMailsWithTheirFilesAndPutsTheRestAside)
{
    for (const char* file : {"Invoice 1.PDF", "virus.exe", "../../evil.pdf", "..", "Invoice 2.pdf"})
        servers().deliver("extract", with_file(file, file));
    auto client = client_of("extract");
    // The source folder is checked as soon as the extractor is built, before a mail is asked for.
    EXPECT_EQ(message_of<FileNotFoundError>([&] {
                  EmailExtractor(client, {"Inbox/None", "Done"});
              }),
              "Source dir 'Inbox/None' do not exist");
    client->create_folder("Done");
    client->create_folder("Odd");
    // The replacement turns "Invoice 1.PDF" into "Invoice_1.PDF". Then one of two conditions has
    // to hold: the extension, whatever its letter case, or the name "..". "virus.exe" meets
    // neither and ends up in "Odd".
    Conditions conditions{
        std::make_shared<ReplaceFilenameCondition>(std::vector<std::string>{" ", "__"},
                                                   std::vector<std::string>{"_", "/"}),
        std::make_shared<OrCondition>(Conditions{std::make_shared<FileExtensionCondition>(".PDF"),
                                                 std::make_shared<FilenameCondition>("^\\.\\.$")})};
    EmailExtractor extractor(client, {"INBOX", std::vector<std::string>{"Done"}, "Odd", conditions, 4});

    std::vector<std::string> files;
    for (const ExtractedMail& mail : extractor.extract_all()) {
        files.push_back(mail.files.at(0).filename());
        EXPECT_EQ(read_file(mail.files.at(0)), mail.message->subject);
        // Moving an accepted mail is left to the caller; a rejected one is put aside by the
        // extractor.
        extractor.move_to_processed(mail.message);
    }
    // The mail delivered last comes first. ".." cannot name a file and is replaced by a name
    // ending in ".bin", and the slashes of "../../evil.pdf" become underscores, so it cannot lead
    // out of the directory.
    EXPECT_THAT(files, ElementsAre("Invoice_2.pdf", EndsWith(".bin"), ".._.._evil.pdf", "Invoice_1.pdf"));
    EXPECT_EQ(servers().mails("extract").size(), 0u);
    EXPECT_EQ(servers().mails("extract", "Done").size(), 4u);
    EXPECT_EQ(servers().mails("extract", "Odd").size(), 1u);
    EXPECT_EQ(message_of<NoEmailToExtract>([&] { extractor.extract_one(); }), "No valid email to extract");
}

TEST_F(EmailExtractorTest, TellsTheCallbackOfARejectedMail)
{
    struct Notes : BaseCallbackStrategy
    {
        void call(const std::shared_ptr<IMAPMessage>& message, Logger&) override
        {
            subjects.push_back(message->subject);
        }
        std::vector<std::string> subjects;
    };
    // Dated 2019, so it is far beyond the 24 hours that the condition allows.
    servers().deliver("callback", "Subject: old\r\nDate: Wed, 01 May 2019 10:20:30 +0200\r\n\r\n");
    auto client = client_of("callback");
    auto notes = std::make_shared<Notes>();
    // With no folder given for rejected mails, the old mail stays in INBOX, where the last check
    // counts it.
    EmailExtractor extractor(
        client, {"INBOX",
                 "INBOX",
                 {},
                 {std::make_shared<EmailDatetimeCondition>(std::chrono::hours(24), "UTC", notes)}});
    EXPECT_THROW(extractor.extract_one(), NoEmailToExtract);
    EXPECT_THAT(notes->subjects, ElementsAre("old"));
    EXPECT_EQ(servers().mails("callback").size(), 1u);
}

TEST(MailActions, WorkWithTheServicesOfARobot)
{
    FakeServices services;
    servers().deliver("actions", with_file("1", "a.txt"));
    IMAPBasicConfig account = reading("actions");
    CreateFolderAction{.config = account, .folder_path = "Done"}(services);
    EXPECT_TRUE((FolderExistsAction{.config = account, .folder_path = "Done"}(services)));
    EXPECT_EQ(GetFolderDelimiterAction{.config = account}(services), ".");

    // Fetching marks the mail as read, so the same search finds nothing right after it.
    EmailMessage mail = FetchEmailsAction{.config = account, .limit = 5, .seen = false}(services).at(0);
    EXPECT_THAT((FetchEmailsAction{.config = account, .seen = false}(services)), IsEmpty());
    // Set back to unread before copying and moving, so that both mails in "Done" are unread and
    // the next fetch finds 2.
    SetEmailSeenAction{.config = account, .message = mail, .seen = false}(services);
    CopyEmailAction{.config = account, .message = mail, .destination_folder = "Done"}(services);
    MoveEmailAction{.config = account, .message = mail, .destination_folder = "Done"}(services);
    auto copies = FetchEmailsAction{.config = account, .folder = "Done", .seen = false}(services);
    EXPECT_EQ(copies.size(), 2u);
    // No folder is named, so the message itself has to say that it lies in "Done".
    DeleteEmailAction{.config = account, .message = copies[0]}(services);
    EXPECT_EQ(servers().mails("actions", "Done").size(), 1u);
    // One mail from INBOX and two from "Done"; the empty fetch adds nothing.
    EXPECT_EQ(services.metrics_storage()->email_extracted, 3);

    SMTPBasicConfig sender = sending();
    sender.sender_name = "Žofie";
    // The sender's address replaces the account name both in the delivery and in the header, where
    // the name with its accent has to survive the encoding. The attachment comes from the mail
    // fetched above.
    SendEmailAction{.config = sender,
                    .recipients = {{"Bob", "bob@example.com"}},
                    .subject = "S",
                    .message = "M",
                    .attachments = {mail.file_attachments[0]},
                    .sender_email = "office@example.com"}(services);
    Value sent = servers().take_sent().at(0);
    EXPECT_EQ(sent["from"], Value("office@example.com"));
    EXPECT_EQ(read_mail(sent["mime"].as_text()).sender.full, "Žofie <office@example.com>");
    EXPECT_THAT(message_of<ValueError>([&] { SendEmailAction{.config = sender}(services); }),
                HasSubstr("at least one address"));
}

}
