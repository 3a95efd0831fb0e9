/*
 * Reads mail account settings from JSON and checks the ports, kinds and errors that follow from
 * them, then the text of IMAP search queries. The JSON is put together from a shared piece with
 * the account fields, to which each test adds what it is about.
 */
#include "support/message_of.h"
#include "tarvik/mail/configs.h"
#include "tarvik/mail/query.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace testing;

namespace {

// Has no braces, so that more fields can be put before or after it.
const std::string ACCOUNT = R"("server": "s", "username": "u", "password": "pass-word")";

template <class Union>
Union read_config(const std::string& json)
{
    return of_kind<Union>(parse_json("{" + json + "}"), "account");
}

}

TEST(MailConfigs, FindTheirUsualPort)
{
    // The extra fields must begin with a comma or be empty.
    auto reading = [](const std::string& more) {
        return from_json<IMAPBasicConfig>("{" + ACCOUNT + more + "}").verified_port();
    };
    EXPECT_EQ(reading(""), 993);
    EXPECT_EQ(reading(R"(, "starttls": true)"), 993);
    // A port of 0 counts as not given, so the usual one for the kind of connection is used.
    EXPECT_EQ(reading(R"(, "unencrypted": true, "port": 0)"), 143);
    EXPECT_EQ(reading(R"(, "port": 1143)"), 1143);
    auto sending = [](const std::string& more) {
        return from_json<SMTPBasicConfig>("{" + ACCOUNT + more + "}").verified_port();
    };
    EXPECT_EQ(sending(""), 587);
    // Sending uses STARTTLS unless it is turned off, so an empty setting gives 587 and this one
    // 465.
    EXPECT_EQ(sending(R"(, "starttls": false)"), 465);
    EXPECT_EQ(sending(R"(, "unencrypted": true)"), 25);
    // The conflict needs starttls to be asked for. Left out, as in the line above, it gives way to
    // unencrypted.
    EXPECT_THAT(message_of<ValidationError>([&] { sending(R"(, "unencrypted": true, "starttls": true)"); }),
                HasSubstr("starttls and unencrypted are mutually exclusive, select one"));
}

TEST(MailConfigs, AreToldApartByTheirKind)
{
    auto outlook = read_config<IMAPConfig>(
        R"("kind": "outlook_public", "username": "u", "client_id": "c", "authority_url": "a", "shared_mailbox": "s")");
    EXPECT_THAT(std::get<IMAPOutlookOAuth2PublicConfig>(outlook).scopes(),
                ElementsAre("Mail.ReadWrite", "Mail.ReadWrite.Shared"));
    // The inner object has a kind of its own, read by the same rule as the outer one.
    auto exchange = read_config<SMTPConfig>(
        R"("kind": "exchangelib", "email_address": "e", "oauth2": {"kind": "o365_interactive", "client_id": "c", "username": "u"}, )" +
        ACCOUNT);
    EXPECT_TRUE(std::holds_alternative<ExchangeO365InteractiveConfig>(
        *std::get<SMTPExchangelibConfig>(exchange).oauth2));
    EXPECT_THAT(message_of<ValidationError>([] { read_config<IMAPConfig>(R"("kind": "pop3", )" + ACCOUNT); }),
                HasSubstr("kind: must be one of 'basic', 'outlook_public', 'outlook_confidential', "
                          "'exchangelib', not 'pop3'"));
    EXPECT_THAT(message_of<ValidationError>([] { read_config<IMAPConfig>(ACCOUNT); }), HasSubstr("kind"));
}

TEST(MailConfigs, KeepPasswordsInTheirFileAndOutOfMessages)
{
    auto config = from_json<IMAPBasicConfig>("{" + ACCOUNT + "}");
    // Writing to JSON must keep the password, or saved settings could not log in. Printing must
    // not show it.
    EXPECT_EQ(from_json<IMAPBasicConfig>(to_json(config)), config);
    EXPECT_EQ(config.password, "pass-word");
    EXPECT_THAT(printed(config), Not(HasSubstr("pass-word")));
}

TEST(IMAPQuery, CombinesCriteria)
{
    auto text = [](const std::shared_ptr<IMAPQuery>& query) { return query->criterion().lines().front(); };
    auto query = std::make_shared<IMAPQuery>(MailCriteria{.seen = false});
    // Quotes inside a value are escaped, because the value itself is sent in quotes.
    EXPECT_EQ(text(query->and_({.subject = "a \"b\"", .date_from = Date{2024, 5, 1}})),
              R"((UNSEEN SUBJECT "a \"b\"" SINCE 01-May-2024))");
    // OR takes exactly two operands and stands before them, so three alternatives nest. The last
    // and_ joins only the newest alternative, which is why SEEN stands beside FROM.
    EXPECT_EQ(text(query->or_({.subject = "x"})->or_({.sender = "y"})->and_({.seen = true})),
              R"(OR (UNSEEN) OR (SUBJECT "x") (SEEN FROM "y"))");
    // Joining makes a new query and leaves this one as it was.
    EXPECT_EQ(text(query), "(UNSEEN)");
    EXPECT_EQ(text(std::make_shared<IMAPQuery>(MailCriteria{})), "ALL");

    // A repeated key is refused even when its value differs.
    EXPECT_EQ(message_of<ValueError>([&] { query->and_({.seen = true}); }),
              "Cannot join two of the same criteria together, key seen");
    auto dated = query->and_({.date_from = Date{}});
    EXPECT_EQ(message_of<ValueError>([&] { dated->and_({.date = Date{}}); }),
              "Cannot set multiple mutually exclusive date criteria together.");
    // The empty side is noticed when the criterion is written, not when the queries are joined.
    auto open = std::make_shared<IMAPQuery>(MailCriteria{})->or_({.subject = "x"});
    EXPECT_EQ(message_of<ValueError>([&] { open->criterion(); }), "OR cannot be used with an empty query");
}
