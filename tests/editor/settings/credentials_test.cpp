/*
 * Signs in against a scripted HTTP server and checks what the user is told and what stays on disk.
 * The fixture gives both endpoints good answers and puts an earlier token into the folder, so a
 * test only replaces the answer that shall go wrong. One test follows a sign-in that succeeds down
 * to the stored file, the other runs a table of failures and then searches the recorded requests
 * for the old token.
 */
#include "editor/core/settings/credential_test.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/cloud/account.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

std::string token(const std::string& text)
{
    return to_json(BearerToken{text, DateTime::now_utc() + std::chrono::hours(1)});
}

class CredentialTest : public testing::Test
{
protected:
    CredentialTest()
    {
        server.answer("/v1/auth/token", {{.body = token("fresh")}});
        server.answer("/v1/auth/profile", {{.body = R"({"username": "ann", "email": "ann@example.com"})"}});
        write_file(kept, token("earlier"));
    }

    ConnectionResult verify(const std::string& address)
    {
        return verify_credentials_ex(address, "ann", "hunter2", folder.path());
    }

    testing_support::ScriptedServer server;
    TemporaryFolder folder;
    // Built from folder, so it has to stay declared after it; the constructor's body may use both
    // because members are ready by then.
    const std::filesystem::path kept = folder.path() / "api_cloud_token.json";
};

TEST_F(CredentialTest, SignsInAnewAndKeepsTheToken)
{
    const ConnectionResult result = verify(server.url());
    EXPECT_TRUE(result.is_success()) << result.error;
    // The token already in the folder doesn't spare the sign-in, and one sign-in is enough.
    EXPECT_EQ(server.requests("/v1/auth/token").size(), 1u);
    EXPECT_EQ(server.requests("/v1/auth/profile").at(0).get_header_value("Authorization"), "Bearer fresh");
    EXPECT_THAT(read_file(kept), HasSubstr("fresh"));
    // The whole mode is compared, so a single bit for the group or others fails here.
    EXPECT_EQ(std::filesystem::status(kept).permissions(), std::filesystem::perms(0600));
}

// Whatever fails, the answer comes at once, names the cause but not the key, and leaves the earlier token
// alone, which no server gets to see.
TEST_F(CredentialTest, TellsWhatIsWrong)
{
    struct Case
    {
        const char* path;
        testing_support::ScriptedAnswer answer;
        std::string address, error;
    };
    const std::string nobody = "http://127.0.0.1:1";
    // The first row's server repeats the key in its own message, so the expected fragment ends
    // before it and the check below wants it gone. The last two rows fail by their address, and
    // their path and answer are only filler.
    const Case CASES[] = {
        {"/v1/auth/token",
         {401, R"({"detail": "no account ann with hunter2"})"},
         server.url(),
         "no account ann"},
        {"/v1/auth/profile", {403, R"({"detail": "blocked"})"}, server.url(), "blocked"},
        {"/v1/auth/profile", {503}, server.url(), "Try again later"},
        {"/", {}, "127.0.0.1", "host"},
        {"/", {}, nobody, nobody},
    };
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.error);
        // Put right for each row, because the first one replaces this very answer and the server
        // is shared. It must come before the row's own answer, which would be overwritten
        // otherwise.
        server.answer("/v1/auth/token", {{.body = token("fresh")}});
        server.answer(c.path, {c.answer});
        const ConnectionResult result = verify(c.address);
        EXPECT_EQ(result.status, ConnectionResultState::FAILURE);
        EXPECT_THAT(
            result.format_into("Connection failed: {0!s}").toStdString(),
            AllOf(testing::StartsWith("Connection failed: "), HasSubstr(c.error), Not(HasSubstr("hunter2"))));
        // In the second and third row a fresh token was issued before the profile failed, and even
        // that one must not replace the old file.
        EXPECT_THAT(read_file(kept), HasSubstr("earlier"));
        // A half-written or temporary file left behind would make it two.
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
    }
    for (const auto& request : server.requests())
        EXPECT_NE(request.get_header_value("Authorization"), "Bearer earlier");
}

}
