/*
 * Builds mails and checks them in two ways: the exact text where the form of a header matters, and
 * the mail read back where only its content does. Creating a mail gives a pair, the message and
 * the envelope with the addresses for delivery. The later tests cover answers that quote a mail,
 * attachments, line breaks in header values and a mail wrapped as a file.
 */
#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/mime_read.h"
#include "tarvik/mail/mime_write.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace testing;

namespace {

// Writes a mail and reads it back, so a failure here can come from either side.
EmailMessage sent(const MailText& text)
{
    return read_mail(create_mime_email(text).first.mime());
}

// Opens the block around each message. The tests add the closing tag themselves.
const std::string LTR = "<div dir=\"ltr\">";

}

TEST(CreateMimeEmail, WritesTheHeadersInTheirOrder)
{
    auto [mail, envelope] =
        create_mime_email({.recipients = {{"Žofie", "zofie@example.com"}, {"ann@example.com"}},
                           .subject = "\n Hello  ",
                           .message = "x",
                           .from_fullname = "Bob <bob@example.com>",
                           .cc = "\"Smith, A.\" <smith@example.com>",
                           .bcc = "boss@example.com",
                           .datetime_sent = parse_date_time("2024-05-01T10:20:30+02:00")});
    std::string mime = mail.mime();
    // The match runs up to the blank line after the headers, so it fixes their order and lets
    // nothing follow Cc. A name with a comma stays in quotes, or it would read as two addresses.
    EXPECT_THAT(mime, HasSubstr("\r\nMIME-Version: 1.0\r\n"
                                "Subject: =?utf-8?q?Hello?=\r\n"
                                "From: Bob <bob@example.com>\r\n"
                                "To: =?utf-8?b?xb1vZmll?= <zofie@example.com>, ann@example.com\r\n"
                                "Date: Wed, 01 May 2024 10:20:30 +0200\r\n"
                                "Cc: \"Smith, A.\" <smith@example.com>\r\n\r\n"));
    // Blind copies are in the envelope alone, since every recipient can read the headers.
    EXPECT_THAT(mime, Not(HasSubstr("boss")));
    EXPECT_THAT(envelope.all_recipients(),
                ElementsAre("zofie@example.com", "ann@example.com", "smith@example.com", "boss@example.com"));
}

TEST(CreateMimeEmail, WritesToAddressesAsPeopleTypeThem)
{
    Mailboxes typed;
    Problems problems;
    // Commas and semicolons both separate addresses.
    codec<Mailboxes>().read("info@müller.de, ann@example.com; Bob@straße.de", static_cast<void*>(&typed),
                            problems);
    auto [mail, envelope] = create_mime_email({.recipients = typed});
    // A domain with other than ASCII letters is written in its xn-- form, while the part before
    // the sign keeps its capitals.
    EXPECT_THAT(envelope.recipients,
                ElementsAre("info@xn--mller-kva.de", "ann@example.com", "Bob@xn--strae-oqa.de"));
    EXPECT_THAT(mail.mime(), HasSubstr("To: info@xn--mller-kva.de, ann@example.com"));
    // Reading replaces the earlier addresses instead of adding to them. Here the comma belongs to
    // the name, because no address stands before it.
    codec<Mailboxes>().read("Smith, Ann <ann@example.com>", static_cast<void*>(&typed), problems);
    EXPECT_THAT(typed, ElementsAre(Mailbox("Smith, Ann", "ann@example.com")));
}

TEST(CreateMimeEmail, KeepsLinesShortEnoughForEveryServer)
{
    // Neither the subject of 900 characters nor the message of 5000 may go out as one line. SMTP
    // allows 998 characters in a line.
    MailText text{.subject = replace_all(std::string(300, 'x'), "x", "Žá "),
                  .message = std::string(5000, 'x')};
    for (int i = 0; i < 100; ++i)
        text.recipients.push_back("person" + std::to_string(i) + "@example.com");
    std::string mime = create_mime_email(text).first.mime();
    for (const std::string& line : split(mime, "\r\n"))
        ASSERT_LE(line.size(), 100u);
    EmailMessage mail = read_mail(mime);
    // Folding has to be undone without a trace, with no letter of two bytes broken. Just the blank
    // at the end is trimmed.
    EXPECT_EQ(mail.subject, trim(text.subject));
    EXPECT_EQ(mail.recipients.size(), 100u);
}

TEST(CreateMimeEmail, WritesAPlainMessageAsHtmlToo)
{
    const std::pair<std::string, std::string> CASES[] = {
        {"a\n b \r\n\nc\n", "<div>a</div><div>b</div><div></div><div>c<br></div>"},
        {"", "<div><br></div>"},
        {"1 < 2, Ann <ann@example.com>", "<div>1 &lt; 2, Ann &lt;ann@example.com&gt;<br></div>"},
    };
    for (const auto& [message, html] : CASES) {
        EmailMessage mail = sent({.message = message});
        EXPECT_EQ(mail.html, LTR + html + "</div>");
        // CR LF is reduced to a line feed first, otherwise it would turn into CR CR LF.
        EXPECT_EQ(mail.body, replace_all(replace_all(message, "\r\n", "\n"), "\n", "\r\n"));
    }
    // Marked as HTML, the message goes in as it is, and the plain text is made from it.
    EmailMessage report = sent({.message = "<p>5 &lt; 7</p><b>x</b>", .message_as_html = true});
    EXPECT_EQ(report.html, LTR + "<p>5 &lt; 7</p><b>x</b></div>");
    EXPECT_EQ(report.body, "5 < 7\r\nx");
}

TEST(CreateMimeEmail, QuotesTheMailThatItAnswers)
{
    EmailMessage old{.sender = Address::of("ann@example.com", "Ann"),
                     .datetime = parse_date_time("2024-05-01T10:20:30+00:00"),
                     .html = "<html><head><meta charset=x><style>p{}</style></head><body bgcolor=red><p>a "
                             "&amp; č<p>b<br></body></html>",
                     .body = "hi\r\n> old\r\n"};
    EmailMessage mail = sent({.message = "new", .reply_msg = std::make_shared<EmailMessage>(old)});
    // A line that was quoted already gets just one more sign, so "> old" becomes ">> old" without
    // a blank between.
    EXPECT_EQ(mail.body, "new\r\n\r\nMessage from Ann <ann@example.com> sent at 2024-05-01 "
                         "10:20:30+00:00\r\n> hi\r\n>> old\r\n");
    // The quoted page keeps its style but loses the tags of its own document and the meta tag, as
    // it now lies inside another page. Paragraphs left open are closed.
    EXPECT_EQ(
        mail.html,
        LTR + "<div>new<br></div></div><br><div class=\"gmail_quote\"><div dir=\"ltr\" class=\"gmail_attr\">"
              "Message from Ann &lt;ann@example.com&gt; sent at 2024-05-01 10:20:30+00:00<br></div>"
              "<blockquote class=\"gmail_quote\" style=\"margin: 0pt 0pt 0pt 0.8ex; border-left: 1px solid "
              "rgb(204, 204, 204); padding-left: 1ex;\"><style>p{}</style><p>a &amp; č</p><p>b<br></p>"
              "</blockquote></div>");
    // A mail without any body leaves an empty quote, not an error.
    EXPECT_THAT(sent({.message = "x", .reply_msg = std::make_shared<EmailMessage>()}).html,
                HasSubstr("padding-left: 1ex;\"></blockquote></div>"));
    // With no page to quote, the plain body is turned into one.
    EXPECT_THAT(sent({.message = "x",
                      .reply_msg = std::make_shared<EmailMessage>(EmailMessage{.body = "1 < 2\r\nBob"})})
                    .html,
                HasSubstr("1ex;\"><div>1 &lt; 2</div><div>Bob<br></div></blockquote>"))
        << "most people see only the page";

    std::string chain = "first";
    // A thousand quotes, none of them closed. The innermost text must still be there.
    for (int i = 0; i < 1000; ++i)
        chain += "<blockquote>";
    EXPECT_THAT(sent({.message = "x",
                      .reply_msg = std::make_shared<EmailMessage>(EmailMessage{.html = chain + "last"})})
                    .html,
                HasSubstr("last</blockquote>"));
}

TEST(CreateMimeEmail, AttachesFilesUnderTheirNames)
{
    TemporaryFolder folder;
    write_file(folder.path() / "my file.txt", "one");
    write_file(folder.path() / "účet.txt", "two");
    // Zero, 255 and a line break at the end would not survive being handled as text.
    auto bytes =
        std::make_shared<EmailAttachment>(EmailAttachment{.filename = "a.bin", .payload = {0, 255, 13, 10}});
    std::string mime =
        create_mime_email({.message = "x",
                           .attachments = {folder.path() / "my file.txt", folder.path() / "účet.txt", bytes}})
            .first.mime();
    // A simple name stands bare, while one with a blank needs quotes.
    EXPECT_THAT(mime, HasSubstr("Content-Disposition: attachment; filename=a.bin\r\n"));
    EXPECT_THAT(mime, HasSubstr("Content-Disposition: attachment; filename=\"my file.txt\"\r\n"));
    EmailMessage mail = read_mail(mime);
    ASSERT_EQ(mail.file_attachments.size(), 3u);
    // The reader takes the accent off, as it makes names fit for files.
    EXPECT_EQ(mail.file_attachments[1]->filename, "ucet.txt");
    EXPECT_EQ(mail.file_attachments[2]->payload, bytes->payload);
    EXPECT_THROW(create_mime_email({.attachments = {"nowhere.txt"}}), FileNotFoundError);
}

TEST(CreateMimeEmail, RefusesWhatWouldBecomeAHeaderOfItsOwn)
{
    // The line break would end the header and begin a Bcc line.
    const std::string EVIL = "a@example.com\r\nBcc: everybody@example.com";
    EXPECT_THROW(create_mime_email({.recipients = EVIL}), ValueError);
    EXPECT_THROW(create_mime_email({.recipients = {{EVIL, "a@example.com"}}}), ValueError);
    EXPECT_THROW(create_mime_email({.bcc = EVIL}), ValueError);
    EXPECT_THROW(create_mime_email({.from_fullname = EVIL}).first.mime(), ValueError);
    // A subject is not refused. It is written encoded, so the break never appears in the headers
    // as such.
    EXPECT_THAT(create_mime_email({.subject = EVIL}).first.mime(), Not(HasSubstr("\r\nBcc")));
}

TEST(AsFileAttachment, WrapsAMailWithItsAttachments)
{
    EmailMessage mail{
        .id = "7", .subject = "Účet", .recipients = {Address::of("bob@example.com", "Bob")}, .body = "hi"};
    mail.file_attachments = {
        std::make_shared<EmailAttachment>(EmailAttachment{.filename = "a.txt", .payload = {'a'}})};
    // The given name gets its accent removed and an ending added, and the id of the mail becomes
    // the content id.
    EmailAttachment wrapped = as_file_attachment(mail, "Účet");
    EXPECT_EQ(wrapped.filename, "Ucet.eml");
    EXPECT_EQ(wrapped.content_id, "7");
    EmailMessage inner = as_email_message(wrapped);
    EXPECT_EQ(inner.subject, "Účet");
    EXPECT_EQ(inner.body, "hi");
    EXPECT_EQ(inner.file_attachments.at(0)->filename, "a.txt");
    // A mail without an id cannot be wrapped.
    EXPECT_EQ(message_of<RuntimeError>([] { as_file_attachment({}, "x"); }), "Empty UID");
}
