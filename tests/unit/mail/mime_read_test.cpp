/*
 * Feeds whole mails as text to the reader and checks headers, bodies and attachments, from well
 * formed mails to damaged ones. The helpers turn payloads and attachment lists into strings, so
 * that one comparison covers names, types and sizes together. The last test covers the file names
 * by themselves.
 */
#include "support/message_of.h"
#include "tarvik/base/text.h"
#include "tarvik/mail/mime_read.h"
#include "tarvik/mail/mime_write.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace testing;

namespace {

std::string text_of(const Bytes& bytes)
{
    return {bytes.begin(), bytes.end()};
}

// One attachment reads like "pixel.gif image/gif inline 3", where the number is the size in bytes.
std::string attachments(const EmailMessage& mail)
{
    std::vector<std::string> texts;
    for (const auto& file : mail.file_attachments)
        texts.push_back(file->filename + " " + file->content_type + (file->is_inline ? " inline" : "") + " " +
                        std::to_string(file->size));
    return join(texts, "; ");
}

}

TEST(ReadMail, TellsBodiesFromAttachments)
{
    // The source has plain line feeds, while mail lines end with CR LF, so they are replaced
    // before reading.
    EmailMessage mail = read_mail(replace_all(R"(From: "Smith, Ann" <ann@example.com>
To: bob@example.com, Team: =?iso-8859-2?Q?=AEofie?= <zofie@example.com>, c@example.com;
Cc: undisclosed-recipients:;
Subject: =?utf-8?B?xb1sdcWl?=
 =?utf-8?Q?ou=C4=8Dk=C3=BD?=
Date: Wed, 01 May 2024 10:20:30 +0200
Content-Type: multipart/mixed; boundary=a

--a
Content-Type: multipart/alternative; boundary=b

--b
Content-Type: text/plain; charset=windows-1250
Content-Transfer-Encoding: quoted-printable

p=F8=EDloha
--b
Content-Type: text/html; charset=utf-8

<p>příloha</p>
--b--
--a
Content-Type: image/png
Content-ID: <logo>

no name, no disposition: shown in the text
--a
Content-Type: application/pdf
Content-Transfer-Encoding: base64
Content-Disposition: attachment; filename*=utf-8''..%2FF%C3%A1k%3A%20a%2Fb%2C%20c%3F.pdf

JVBERg==
--a
Content-Type: message/rfc822
Content-Disposition: attachment

Subject: inner
Content-Type: text/plain

inner text
--a
Content-Type: image/gif; name="pixel.gif"
Content-Disposition: inline
Content-ID: <pixel>

GIF
--a--
)",
                                              "\n", "\r\n"));
    // The line break and blank between two encoded words are not part of the text.
    EXPECT_EQ(mail.subject, "Žluťoučký");
    EXPECT_EQ(mail.sender.full, "Smith, Ann <ann@example.com>");
    // The group "Team" dissolves into its member, so three recipients remain. The group in Cc has
    // no members and leaves nothing.
    ASSERT_EQ(mail.recipients.size(), 3u);
    EXPECT_EQ(mail.recipients[1].name, "Žofie");
    EXPECT_THAT(mail.cc, IsEmpty());
    EXPECT_EQ(iso_text(*mail.datetime), "2024-05-01T10:20:30+02:00");
    EXPECT_EQ(mail.body, "příloha");
    EXPECT_EQ(mail.html, "<p>příloha</p>");
    EXPECT_EQ(mail.id, "auto-uid");
    // The picture without name and disposition is left out. Sizes count decoded bytes: 8
    // characters of base64 give 4. The inner mail has 51 bytes with one byte for each line end, 15
    // + 25 + 1 + 10.
    EXPECT_EQ(attachments(mail),
              ".._Fak_ a_b_ c_.pdf application/pdf 4; message-rfc822_2.eml message/rfc822 51; "
              "pixel.gif image/gif inline 3");
    EXPECT_EQ(text_of(mail.file_attachments[0]->payload), "%PDF");
    EXPECT_EQ(as_email_message(*mail.file_attachments[1]).subject, "inner");
    EXPECT_THAT(message_of<ValueError>([&] { as_email_message(*mail.file_attachments[0]); }),
                HasSubstr("as it is not a message/rfc822 type"));
}

// Words of base64 end with padding wherever their text does, also in the middle of a letter.
TEST(ReadMail, KeepsTheEndOfLongNames)
{
    // The first word ends with byte C4 and the second begins with 8D, which only together are the
    // letter č. Decoding each word to text by itself would lose it.
    const std::string start = "=?utf-8?B?T2JqZWRuw6F2a2EgxA==?=",
                      words = start + "\r\n =?UTF-8?b?jS4gNDUwMA==?=", text = "Objednávka č. 4500";
    // The third word has another charset and begins with a blank of its own, which must stay. The
    // piece after it is no encoded word and is kept as written.
    const EmailMessage mail =
        read_mail("Subject: " + words + "\r\n =?iso-8859-2?B?IL4=?= ?B? x\r\nFrom: " + words +
                  " <a@example.com>\r\nTo: \"" + words +
                  "\" <b@example.com>\r\nContent-Type: multipart/mixed; boundary=a\r\n\r\n"
                  "--a\r\nContent-Type: application/pdf;\r\n name=\"x\"\r\n"
                  "Content-Disposition: attachment;\r\n filename=\"" +
                  words + "=?utf-8?b?LnBkZg==?=\"\r\n\r\n%PDF\r\n--a--\r\n");
    EXPECT_EQ(mail.subject, text + " ž ?B? x");
    EXPECT_EQ(mail.sender.name, text);
    EXPECT_EQ(mail.recipients.at(0).name, text);
    // The name comes from Content-Disposition, not from the "x" of Content-Type.
    EXPECT_EQ(attachments(mail), "Objednavka c. 4500.pdf application/pdf 4");
    EXPECT_EQ(read_address(words + " <a@example.com>").name, text);
}

TEST(ReadMail, TakesWhatThereIsOfDamagedAndHostileMails)
{
    std::string nested, tags(1'000'000, '\0');
    // Each level opens a part inside the one before, 20000 deep, so a reader that calls itself for
    // every level could run out of stack. The expected body is empty.
    for (int i = 0; i < 20'000; ++i)
        nested += "Content-Type: multipart/mixed; boundary=b" + std::to_string(i) + "\r\n\r\n--b" +
                  std::to_string(i) + "\r\n";
    // A million zero bytes become a million open tags, five million characters in all.
    tags = replace_all(tags, std::string(1, '\0'), "<div>");
    struct Case
    {
        std::string mime, subject, body;
    };
    // Byte E8 shows how the charset is chosen: è without any, the replacement character where
    // UTF-8 is declared, and č where the page itself names windows-1250. An encoded line break in
    // a subject turns into blanks, so it cannot start a new header. The length given for the
    // second case is needed because its text begins with a zero byte.
    const Case CASES[] = {
        {"", "", ""},
        {std::string("\0\xff\r\n", 4), "", ""},
        {"Subject: S\r\nDate: Thu, 99 Foo 99999 99:99:99 +9999\r\n\r\nhi", "S", "hi"},
        {"Subject: =?utf-8?q?a=0D=0ABcc:_x?=\r\n\r\nhi", "a  Bcc: x", "hi"},
        {"Subject: =?none?q?a?= =?utf-8?b?\r\nContent-Type: text/plain; charset=none\r\n\r\n\xc4\x8d",
         "a =?utf-8?b?", "č"},
        {"Subject: S\r\nContent-Type: text/plain; charset=utf-8\r\n\r\n\xe8", "S", "\uFFFD"},
        {"Subject: \xe8\r\n\r\n\xe8", "è", "è"},
        {"Subject: S\r\nContent-Type: text/html\r\n\r\n<meta http-equiv=x content='text/html; "
         "charset=windows-1250'>\xe8",
         "S", "č"},
        {"Subject: S\r\nContent-Type: multipart/mixed\r\n\r\nno boundary", "S", ""},
        {"Subject: S\r\nContent-Type: multipart/mixed; boundary=a\r\n\r\n--a\r\n\r\ncut off", "S", "cut off"},
        {"Subject: S\r\nContent-Transfer-Encoding: base64\r\n\r\naGVs!!\r\nbG8=", "S", "hello"},
        {"Subject: S\r\n" + nested + "\r\n\r\ndeep", "S", ""},
        {"Subject: S\r\nContent-Type: text/html\r\n\r\n" + tags + "deep", "S", "deep"},
    };
    for (const Case& test : CASES) {
        // Some of these mails have millions of characters, too many for a failure message.
        SCOPED_TRACE(test.mime.substr(0, 200));
        EmailMessage mail = read_mail(test.mime);
        EXPECT_EQ(mail.subject, test.subject);
        EXPECT_EQ(mail.body, test.body);
    }
}

TEST(NormalizeFilename, GivesNamesThatEverySystemTakes)
{
    EXPECT_EQ(normalize_filename("Fák: a/b, c?.pdf"), "Fak_ a_b_ c_.pdf");
    // A run of white space becomes one blank.
    EXPECT_EQ(normalize_filename("5 €\t\n x"), "5 EUR x");
    // Nothing is made up for an empty name, so a caller that needs one has to supply it.
    EXPECT_EQ(normalize_filename(""), "");
}
