/*
 * Checks that a secret hides its text when it is shown, and that a record with a secret in it can
 * be read from JSON but does not give the text away when it is written or printed.
 */
#include "tarvik/base/secret.h"
#include "tarvik/record/record.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

struct VaultSecret : Secret
{
    using Secret::Secret;
    std::string type_name() const override { return "VaultSecret"; }
};

struct Account
{
    Secret password;

    static const RecordType& record_type()
    {
        static const RecordType type =
            RecordBuilder<Account>("Account").field("password", &Account::password);
        return type;
    }
};

TEST(Secret, ShowsOnlyItsType)
{
    EXPECT_EQ(Secret("hunter2").masked(), "Secret('********')");
    // An empty secret looks like a filled one, so the mask does not tell whether there is a text.
    EXPECT_EQ(Secret().masked(), "Secret('********')");
    EXPECT_EQ(VaultSecret("hunter2").masked(), "VaultSecret('********')");
    EXPECT_FALSE(Secret());
    EXPECT_TRUE(VaultSecret("x") == Secret("x"));
    // Secrets of different types with the same text are equal, so their hashes must be equal as
    // well.
    EXPECT_EQ(std::hash<Secret>()(VaultSecret("x")), std::hash<Secret>()(Secret("x")));
}

TEST(Secret, NeverLeavesARecord)
{
    auto account = from_json<Account>(R"({"password": "hunter2"})");
    EXPECT_EQ(account.password.plain_text(), "hunter2");
    for (const std::string& text : {to_json(account), printed(account), printed(to_value(account))})
        EXPECT_THAT(text, testing::Not(testing::HasSubstr("hunter2")));
    // Written JSON holds a fixed text in place of the password, so a record does not survive the
    // way out and back in.
    EXPECT_EQ(from_json<Account>(to_json(account)).password.plain_text(), "__SERIALIZER_PLACEHOLDER");
    EXPECT_THROW(from_json<Account>(R"({"password": 4711})"), ValueError);
}

}
}
