/*
 * Runs the IMAP and SMTP clients against the servers behind servers(), and against a CannedServer
 * or a TcpRelay where the peer has to say odd things or break off at a chosen point. A test
 * typically delivers mails for a user, builds a client from reading() or sending(), acts through
 * it and then looks at the mailbox or the sent mails on the server side. The servers are shared,
 * so tests that change a mailbox use user names of their own. Sent mails land in one common list
 * that take_sent() empties, so a test that sends has to take its mails out again. Failures are
 * compared as text, and message_of gives "nothing was thrown" on success.
 */
#include "mail_accounts.h"
#include "support/canned_server.h"
#include "support/message_of.h"
#include "support/recording_handler.h"
#include "support/tcp_relay.h"
#include "tarvik/mail/errors.h"
#include "tarvik/mail/query.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace testing;

namespace {

// The subject goes into the header as it stands, so a subject outside ASCII has to be passed
// already encoded. It also forms the Message-ID, so two mails with one subject share an ID.
std::string mail(const std::string& subject, const std::string& date = "Wed, 01 May 2024 10:20:30 +0200")
{
    return "From: Jan =?utf-8?q?Nov=C3=A1k?= <jan@example.com>\r\nTo: ann@example.com\r\nSubject: " +
           subject + "\r\nMessage-ID: <" + subject + "@example.com>\r\nDate: " + date + "\r\n\r\nHello\r\n";
}

// Keeps the order of the mails, so a caller can check the order with ElementsAre or ignore it with
// UnorderedElementsAre.
std::vector<std::string> subjects(std::vector<EmailMessage> mails)
{
    std::vector<std::string> all;
    for (const EmailMessage& mail : mails)
        all.push_back(mail.subject);
    return all;
}

// The body is one line holding only a dot, which is the end mark of the message data in SMTP. A
// client that passed it on raw would end the mail too early.
OutgoingMail letter(const std::string& subject = "Hello")
{
    return create_mime_email({.recipients = "bob@example.com",
                              .subject = subject,
                              .message = ".\n",
                              .from_fullname = "ann"})
        .first;
}

// Replaces the sleeping between attempts for as long as the object lives. Without it the tests
// that leave retrying on would really wait, starting with 2 s.
const ScopedSleep NO_WAITS([](double) {});

}

TEST(IMAPBasic, FetchesTheNewestMailsAndMarksThemAsRead)
{
    // In UTC, "newest" is 10:30 and "newer" is 10:20, so "newest" has to come first although it
    // was delivered earlier. A mail with an unreadable date still counts towards the limit and
    // comes after the dated ones.
    servers().deliver("fetch", mail("old", "Wed, 01 May 2024 10:00:00 +0000"));
    servers().deliver("fetch", mail("no-date", "?"));
    servers().deliver("fetch", mail("newest", "Wed, 01 May 2024 12:30:00 +0200"));
    servers().deliver("fetch", mail("newer", "Wed, 01 May 2024 10:20:00 +0000"));
    auto metrics = std::make_shared<MetricsStorage>();
    IMAPBasic client(reading("fetch"), metrics);

    // A limit of 0 hands out nothing and so marks nothing as read. The empty limit further down
    // means no limit.
    EXPECT_THAT(client.fetch({}, 0).all(), IsEmpty());
    auto mails = client.fetch({}, 3, false).all();
    EXPECT_THAT(subjects(mails), ElementsAre("newest", "newer", "no-date"));
    EXPECT_EQ(mails[0].sender.full, "Jan Novák <jan@example.com>");
    EXPECT_EQ(mails[0].path, "INBOX");
    EXPECT_EQ(metrics->email_extracted, 3);
    // The three mails handed out before are read by now, so only the one beyond the limit is still
    // unread. This fetch marks it too, which leaves nothing for the next one.
    EXPECT_THAT(subjects(client.fetch({}, {}, false).all()), ElementsAre("old"));
    EXPECT_THAT(client.fetch({}, {}, false).all(), IsEmpty());
}

TEST(IMAPBasic, SignsInOverEveryKindOfConnection)
{
    // The default failure is the text message_of gives on success, so a case without a fourth
    // value expects the sign-in to work.
    struct Case
    {
        const char* name;
        const char* server;
        std::function<void(IMAPBasicConfig&)> change;
        const char* failure = "nothing was thrown";
    };
    // Each case changes a configuration that works unencrypted, which is why those that want TLS
    // or STARTTLS first set unencrypted to false. Names under .invalid are reserved and never
    // resolve.
    const Case CASES[] = {
        {"plain", "imap", [](auto&) {}},
        {"starttls", "imap", [](auto& config) { config.unencrypted = false, config.starttls = true; }},
        {"tls", "imaps", [](auto& config) { config.unencrypted = false; }},
        {"by address", "imaps",
         [](auto& config) { config.unencrypted = false, config.server = "127.0.0.1"; }},
        {"any password", "imap", [](auto& config) { config.plain_login = true; }},
        {"wrong name", "imaps", [](auto& config) { config.unencrypted = false, config.server = "127.0.0.2"; },
         "No connection to '127.0.0.2'"},
        {"wrong password", "imap", [](auto& config) { config.password = "wröng"; }, "refused LOGIN"},
        {"no TLS there", "imap", [](auto& config) { config.unencrypted = false; },
         "speaks no TLS at this port"},
        {"no folder", "imap", [](auto& config) { config.initial_folder = "Nowhere"; },
         "There is no folder 'Nowhere' among INBOX"},
        {"no server", "imap", [](auto& config) { config.server = "nobody.invalid", config.timeout = 1; },
         "No connection to 'nobody.invalid'"},
        {"no port", "imap", [](auto& config) { config.port = 1; }, "No connection to 'localhost', port 1"},
    };
    for (const Case& test : CASES) {
        SCOPED_TRACE(test.name);
        IMAPBasicConfig config = reading("ann");
        // The port is set before the case makes its change, because the "no port" case overwrites
        // it.
        config.port = servers().port(test.server);
        test.change(config);
        IMAPBasic client(config);
        // With retrying on, the cases that are meant to fail would go through their repeated
        // attempts first.
        client.set_retry_enabled(false);
        EXPECT_THAT(message_of([&] { client.open(), client.close(); }), HasSubstr(test.failure));
    }
}

TEST(IMAPBasic, TrustsOnlyKnownAuthoritiesUnlessToldOtherwise)
{
    IMAPBasicConfig config = reading("ann", "imaps");
    config.unencrypted = false;
    // Copied into a string, because the pointer from getenv need not stay valid once the variable
    // is removed.
    std::string authority = getenv("SSL_CERT_FILE");
    unsetenv("SSL_CERT_FILE");
    // Both clients are built while the variable is missing, and it is back before they connect.
    // The strict one still has to refuse the server, so the known authorities must be settled when
    // a client is built and not when it opens.
    IMAPBasic strict(config);
    config.no_verify = true;
    IMAPBasic trusting(config);
    setenv("SSL_CERT_FILE", authority.c_str(), 1);

    strict.set_retry_enabled(false);
    EXPECT_THAT(message_of<MailCertificateError>([&] { strict.open(); }), HasSubstr("is not trusted"));
    // Only INBOX is expected, so no test may create a folder for "ann".
    EXPECT_EQ(trusting.list_folders_row().size(), 1u);
}

TEST(IMAPBasic, UsesStarttlsWhereAnEncryptedPortBeginsInPlainText)
{
    // One port greets in plain text and the other begins with TLS, and the same setting has to
    // cope with both. There is no explicit check, since an exception from the session fails the
    // test.
    for (const char* server : {"imap", "imaps"}) {
        ImapSession session({"localhost", servers().port(server), 20}, TlsSettings(false),
                            Encryption::as_peer_speaks);
        session.login("ann", "secret");
        session.logout();
    }
}

TEST(IMAPBasic, KnowsFoldersByTheirExactName)
{
    IMAPBasic client(reading("folders"));
    // The ampersand starts an encoded section in IMAP folder names and the quote ends a quoted
    // string, so both need escaping on the way out and undoing on the way back.
    client.create_folder("Přijaté & \"nové\"");
    client.create_folder("Year2024");
    EXPECT_TRUE(client.folder_exists("Přijaté & \"nové\""));
    // The star is a wildcard in the IMAP LIST command. Passed on as a pattern it would match
    // Year2024.
    EXPECT_FALSE(client.folder_exists("Year*"));
    // INBOX is the one folder name that IMAP treats without regard to case.
    EXPECT_TRUE(client.folder_exists("inbox"));
    std::vector<std::string> names;
    for (const EmailFolder& folder : client.list_folders_row())
        names.push_back(folder.name + folder.delim);
    EXPECT_THAT(names, UnorderedElementsAre("INBOX.", "Přijaté & \"nové\".", "Year2024."));
    client.delete_folder("Year2024");
    EXPECT_FALSE(client.folder_exists("Year2024"));
    // Sent as it is, the text after the line break would reach the server as a command of its own.
    // The answer has to be a plain no, not an exception.
    EXPECT_FALSE(client.folder_exists("x\r\nt1 DELETE INBOX"));
}

TEST(IMAPBasic, MovesCopiesMarksAndDeletesExactlyTheNamedMail)
{
    for (std::string server : {"imap", "simple_imap"}) {
        SCOPED_TRACE(server);
        std::string user = "tidy-" + server;
        // The mails get the ids 1 to 4 in the order of delivery, and the calls below name them by
        // these.
        for (const char* subject : {"a", "b", "c", "d"})
            servers().deliver(user, mail(subject));
        IMAPBasic client(reading(user, server));
        client.create_folder("Done");
        // Fetching marks all four as read, so that later only the mail set back to unread can
        // match the filter for unread ones.
        auto mails = client.fetch().all();
        ImapSession other({"localhost", servers().port(server), 20}, TlsSettings(false), Encryption::none);
        other.login(user, "secret");
        other.select("INBOX");
        // A plain EXPUNGE removes all mails marked as deleted in the folder, so a client that used
        // it to move mail 1 or delete mail 3 would take "d" along. The last fetch from INBOX wants
        // "d" still there.
        other.set_flag({4}, "\\Deleted", true); // somebody else's mark

        client.move("1", "Done", "INBOX");
        client.copy("2", "Done", "INBOX");
        client.set_seen("2", false, "INBOX");
        client.delete_mail("3", "INBOX");
        EXPECT_THAT(subjects(client.fetch("Done").all()), UnorderedElementsAre("a", "b"));
        EXPECT_THAT(subjects(client.fetch("INBOX", {}, false).all()), ElementsAre("b"));
        EXPECT_THAT(subjects(client.fetch("INBOX").all()), UnorderedElementsAre("b", "d"));

        // "1:*" is a valid IMAP range that covers the whole folder, so it has to be refused before
        // it gets into a command.
        EXPECT_THAT(message_of([&] { client.delete_mail("1:*", "INBOX"); }), HasSubstr("is no id of a mail"));
        // Mail 1 has already been moved away. Its id must not be taken for another mail, and the
        // call must not pass silently.
        EXPECT_THAT(message_of([&] { client.move("1", "Done", "INBOX"); }),
                    HasSubstr("There is no mail 1 in 'INBOX'"));
        EXPECT_THAT(message_of([&] { client.move("2", "Nowhere", "INBOX"); }),
                    HasSubstr("no folder 'Nowhere' among"));
        // The three refused calls changed nothing: "b" and "d" remain.
        EXPECT_EQ(servers().mails(user).size(), 2u);
    }
}

TEST(IMAPBasic, LeavesAMailInOneFolderWhereverTheConnectionBreaks)
{
    for (std::string server : {"imap", "simple_imap"}) {
        TcpRelay relay(servers().port(server));
        // Each round cuts one command later and has a user of its own, so the break falls at a
        // different point of the move and no round sees the mail of another.
        for (int sent = 1; sent < 14; ++sent) {
            SCOPED_TRACE(server + ", cut behind command " + std::to_string(sent));
            std::string user = "cut-" + server + std::to_string(sent);
            servers().deliver(user, mail("precious"));
            // Made over a direct connection, so that its commands do not count towards the cut.
            IMAPBasic(reading(user)).create_folder("Done");
            IMAPBasicConfig config = reading(user);
            config.port = relay.port();
            IMAPBasic client(config);
            relay.cut_behind(sent);
            bool is_moved = message_of([&] { client.move("1", "Done", "INBOX"); }) == "nothing was thrown";
            relay.cut_behind(0);
            // Counts on the server itself and not through the client, whose connection has just
            // been cut.
            auto in_folders = [&] {
                return std::pair(servers().mails(user).size(), servers().mails(user, "Done").size());
            };
            // A move reported as done must have left the mail in "Done" alone. After an error
            // either folder will do, but the sum has to settle at 1: 0 would be a lost mail and 2
            // a doubled one.
            if (is_moved)
                EXPECT_EQ(in_folders(), std::pair(0ul, 1ul));
            else // the server may still be at it
                EXPECT_TRUE(comes_true([&] { return in_folders().first + in_folders().second == 1; }));
        }
    }
}

TEST(IMAPBasic, ReadsTheOthersWhenTheServerHangsUpOverADamagedMail)
{
    // The two damaged mails get the ids 3 and 5, which the log messages name. Mails behind each of
    // them must still arrive, so the client has to go on after a lost connection.
    for (std::string subject : {"1", "2", "damaged", "4", "damaged", "6"})
        servers().deliver("damaged", mail(subject), "INBOX", subject == "damaged" ? 5000 : 0);
    RecordingHandler log(get_logger(), log_level::ERROR);
    IMAPBasic client(reading("damaged"));
    EXPECT_THAT(subjects(client.fetch().all()), UnorderedElementsAre("1", "2", "4", "6"));
    EXPECT_THAT(log.messages(), UnorderedElementsAre("The server hangs up over mail 3 of 'INBOX'.",
                                                     "The server hangs up over mail 5 of 'INBOX'."));
}

TEST(IMAPBasic, EndsWithAClearErrorWhateverTheServerSays)
{
    // Each transcript continues the one before: greeting and login, then the selected folder, then
    // a search that finds mail 7. The tags t1 to t3 have to match the client's own numbering, so
    // an additional command before the fetch would break these cases.
    const std::string IN = "* OK hi\r\nt1 OK [CAPABILITY IMAP4rev1] in\r\n", SELECTED = IN + "t2 OK\r\n",
                      FOUND = SELECTED + "* SEARCH 7\r\nt3 OK\r\n";
    // Words that stop halfway must end in the timeout, also when the announced size is absurdly
    // large, for which no memory may be claimed up front. The 100,000 open brackets must give an
    // error and not use up the stack.
    const std::pair<std::string, std::string> CASES[] = {
        {"", "did not answer for 1 s"},
        {"220 mail ESMTP\r\n", "does not greet as an IMAP server"},
        {"* BYE too many connections\r\n", "too many connections"},
        {IN, "did not answer for 1 s"},
        {SELECTED + "* SEARCH 1 2", "did not answer for 1 s"},
        {FOUND + "* 1 FETCH (UID 7 BODY[] {5000}\r\nSubject: x", "did not answer for 1 s"},
        {FOUND + "* 1 FETCH (UID 7 BODY[] {99999999999999999}\r\nSubject: x", "did not answer for 1 s"},
        {FOUND + "* 1 FETCH " + std::string(100'000, '(') + "\r\n", "does not answer as a mail server"},
        {FOUND + "* 1 FETCH (UID 7 BODY[] {-5}\r\n", "does not answer as a mail server"},
    };
    for (const auto& [words, failure] : CASES) {
        // Shortened because of the case with 100,000 brackets.
        SCOPED_TRACE(words.substr(0, 200));
        CannedServer server(words);
        IMAPBasicConfig config = reading("ann");
        config.port = server.port();
        // Five of the nine cases wait this time out, and their expected text contains the number.
        config.timeout = 1;
        IMAPBasic client(config);
        client.set_retry_enabled(false);
        EXPECT_THAT(message_of([&] { client.fetch().all(); }), HasSubstr(failure));
    }
}

TEST(IMAPBasic, BelievesNothingThatWasSaidBeforeTheEncryptionBegan)
{
    // The server sends all its lines at once in plain text, so the answer to t2 is already there
    // when the encryption should begin. A client that kept it would take it for the encrypted
    // answer to its login.
    CannedServer server("* OK hi\r\nt1 OK begin\r\nt2 OK [CAPABILITY IMAP4rev1] in\r\n");
    IMAPBasicConfig config = reading("ann");
    config.port = server.port();
    config.unencrypted = false;
    config.starttls = true;
    IMAPBasic client(config);
    client.set_retry_enabled(false);
    EXPECT_THAT(message_of<MailTlsError>([&] { client.open(); }), HasSubstr("before the encryption began"));
}

TEST(IMAPBasic, SearchesWithAlternativesInAnyScript)
{
    servers().deliver("search", mail("=?utf-8?q?Faktura_=C4=8D=2E_1?="));
    servers().deliver("search", mail("say \"hi\""));
    servers().deliver("search", mail("old", "Wed, 01 May 2019 10:20:30 +0200"));
    IMAPBasic client(reading("search"));
    auto find = [&](const std::shared_ptr<IMAPQuery>& query) {
        return subjects(client.execute_query(query).all());
    };
    // The query gets no connector, because find passes it to the client that runs it.
    auto query = [](const MailCriteria& criteria, std::optional<int> limit = {}) {
        return std::make_shared<IMAPQuery>(criteria, nullptr, FolderPath(), limit);
    };
    EXPECT_THAT(find(query({.subject = "faktura č"})), ElementsAre("Faktura č. 1"));
    EXPECT_THAT(find(query({.subject = "\"hi\""})), ElementsAre("say \"hi\""));
    // The line break must neither split the command nor raise an error, and INBOX has to survive
    // for the searches below.
    EXPECT_THAT(find(query({.subject = "x\r\nt5 DELETE INBOX"})), IsEmpty());
    // Here the mail that arrived last comes first, whatever its date: "old" is from 2019 but was
    // delivered last.
    EXPECT_THAT(find(query({}, 2)), ElementsAre("old", "say \"hi\""));
    // and_ narrows only the alternative just before it, which reads as old, or (jan and č), or
    // zzz. Were it applied to everything so far, "old" would drop out for lack of a "č".
    EXPECT_THAT(find(query({.subject = "old"})
                         ->or_({.sender = "jan"})
                         ->and_({.subject = "č"})
                         ->or_({.subject = "zzz"})),
                ElementsAre("old", "Faktura č. 1"));
    // The searches above have handed out all three mails and so marked them as read, which makes
    // the position of this check matter.
    EXPECT_THAT(find(query({.seen = false})), IsEmpty());
}

TEST(SMTPBasic, SendsOverEveryKindOfConnection)
{
    for (std::string server : {"smtp", "smtp_starttls", "smtps"}) {
        SCOPED_TRACE(server);
        SMTPBasic client(sending(server));
        client.send_mail("ann@example.com", {{"bob@example.com"}, {}, {"boss@example.com"}}, letter());
        auto sent = servers().take_sent();
        // Has to stop the test, because the lines below index the first element.
        ASSERT_EQ(sent.size(), 1u);
        EXPECT_EQ(sent[0]["to"], tarvik::Value(ValueList{"bob@example.com", "boss@example.com"}));
        EXPECT_EQ(sent[0]["user"], server == "smtp" ? tarvik::Value() : tarvik::Value("ann"));
        // The third list of recipients gets the mail but must not show up in its text.
        EXPECT_EQ(sent[0]["mime"].as_text().find("boss"), std::string::npos);
    }
}

TEST(SMTPBasic, SignsInWithATokenAndTellsWhenItIsRefused)
{
    SMTPBasicConfig config = sending("smtps");
    config.oauth2 = true;
    config.password = "token";
    SMTPBasic(config).open();
    // The client above keeps its own sign-in; the changed password concerns only the one built
    // next.
    config.password = "expired";
    SMTPBasic client(config);
    client.set_retry_enabled(false);
    EXPECT_THAT(message_of<SmtpAuthError>([&] { client.open(); }), HasSubstr("refused the login"));
}

TEST(SMTPBasic, TellsWhatItWaitsForWhileTheServerIsAway)
{
    RecordingHandler log(get_logger(), log_level::WARNING);
    SMTPBasicConfig config = sending();
    // Nothing is expected to listen at port 1. Retrying stays on here, so seven warnings are
    // logged before the error comes out.
    config.port = 1;
    SMTPBasic client(config);
    const std::string server = "No connection to 'localhost', port 1: ";
    EXPECT_THAT(message_of([&] { client.open(); }), StartsWith(server));
    EXPECT_THAT(log.messages(), SizeIs(7));
    EXPECT_THAT(log.messages().at(0), AllOf(StartsWith(server), EndsWith(" Trying again in 2 s.")));
}

TEST(SMTPBasic, DeliversToTheOthersWhenARecipientIsRefused)
{
    RecordingHandler log(get_logger(), log_level::ERROR);
    const auto metrics = std::make_shared<MetricsStorage>();
    SMTPBasic client(sending(), metrics);
    // One accepted recipient is enough for the call to succeed; the refused one only appears in
    // the log.
    client.send_mail("ann@example.com", {{"refused@example.com", "bob@example.com"}}, letter());
    EXPECT_EQ(servers().take_sent().at(0)["to"], tarvik::Value(ValueList{"bob@example.com"}));
    EXPECT_THAT(log.messages(),
                ElementsAre(HasSubstr("does not reach 'refused@example.com': 550 Nobody here")));
    EXPECT_THAT(message_of<SmtpError>([&] { client.send_mail("ann", {{"refused@example.com"}}, letter()); }),
                HasSubstr("took none of the recipients"));
    // Put into RCPT TO, this address would close the command and add a second one with another
    // recipient.
    EXPECT_THAT(
        message_of<ValueError>([&] { client.send_mail("ann", {{"a@b.cz>\r\nRCPT TO:<c@d.cz"}}, letter()); }),
        HasSubstr("must not contain a line break"));
    // The first mail was taken out above, so an empty list shows that neither failed call sent
    // anything. The metric counts mails, not recipients.
    EXPECT_THAT(servers().take_sent(), IsEmpty());
    EXPECT_EQ(metrics->email_sent, 1);
}

TEST(SMTPBasic, SendsNoMailTwiceWhereverTheConnectionBreaks)
{
    TcpRelay relay(servers().port("smtp"));
    SMTPBasicConfig config = sending();
    config.port = relay.port();
    std::map<std::string, int> sent;
    for (int commands = 1; commands < 8; ++commands) {
        relay.cut_behind(commands);
        SMTPBasic client(config);
        // Written as it appears in the raw header, because the sent mails are counted below by
        // their undecoded subject lines.
        std::string subject = "=?utf-8?q?" + std::to_string(commands) + "?=";
        std::string failure =
            message_of([&] { client.send_mail("ann", {{"bob"}}, letter(std::to_string(commands))); });
        // Entered with 0, so that a mail reported as sent but never delivered is still noticed at
        // the end.
        if (failure == "nothing was thrown")
            sent[subject] = 0;
        if (commands == 5) { // it was handed over, but the answer did not come
            EXPECT_THAT(failure, HasSubstr("Look before you send it again"));
        }
    }
    relay.cut_behind(0);
    EXPECT_THAT(sent, SizeIs(3)); // a connection that breaks before it stands is made again
    SMTPBasic(config).send_mail("ann", {{"bob"}}, letter("last"));
    // "Subject: " has nine characters, and what follows is the key. Failed sends have no entry
    // beforehand, but get one here if their mail arrived after all.
    for (const tarvik::Value& mail : servers().take_sent())
        for (const std::string& line : split(mail["mime"].as_text(), "\r\n"))
            sent[line.substr(0, 9) == "Subject: " ? line.substr(9) : "other lines"]++;
    sent.erase("other lines");
    // A count of 0 would be a mail reported as sent that is missing, and 2 one that was sent again
    // after the break.
    for (const auto& [subject, count] : sent)
        EXPECT_EQ(count, 1) << subject;
}
