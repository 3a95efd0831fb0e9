/*
 * Checks how the HTTP client signs in, keeps its token and decides whether to ask again. A
 * scripted server plays the answers and a replaced sleep records the waits, so the retry schedule
 * can be compared number by number without waiting. The tests also cover the token file, the
 * request headers and the errors that reach the caller.
 */
#include "support/http_server.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/cloud/tarvik_http_client.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/http/errors.h"

#include <ctime>
#include <fstream>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing_support::ScriptedAnswer;

// Makes a sign-in answer whose token lasts the given time from now.
std::string token_json(const std::string& token, std::chrono::minutes life)
{
    return to_json(BearerToken{token, DateTime::now_utc() + life});
}

class TransportTest : public testing::Test
{
protected:
    TransportTest()
    {
        server.answer("/v1/auth/token", {{.body = token_json("fresh", std::chrono::hours(1))}});
        server.answer("/v1/thing", {{.body = "{}"}});
    }

    // The & in the key shows whether the sign-in form is encoded properly.
    CloudClientOptions options() const { return {server.url(), "ann", "hunter2&", folder.path()}; }
    // Builds a new client for each request, so a token can pass from one call to the next only
    // through the file.
    int get(const std::string& path = "/v1/thing")
    {
        return TarvikHttpClient(options()).send({.url = path}).status;
    }

    testing_support::ScriptedServer server;
    TemporaryFolder folder;
    std::vector<double> waits;
    ScopedSleep sleep{[this](double seconds) { waits.push_back(seconds); }};
};

TEST_F(TransportTest, SignsInOnceAndSharesTheTokenThroughItsFile)
{
    // A token file without a token in it leads to a new sign-in, not to an error.
    std::ofstream(folder.path() / "api_cloud_token.json") << "{}";
    EXPECT_EQ(get(), 200);
    EXPECT_EQ(get(), 200);

    auto sign_ins = server.requests("/v1/auth/token");
    ASSERT_EQ(sign_ins.size(), 1u);
    // Unencoded, the & would end the password field early.
    EXPECT_EQ(sign_ins[0].body, "username=ann&password=hunter2%26&grant_type=password");
    EXPECT_FALSE(sign_ins[0].has_header("Authorization"));
    for (const auto& request : server.requests()) {
        EXPECT_THAT(request.get_header_value("User-Agent"), testing::StartsWith("tarvik-core/"));
        EXPECT_FALSE(request.get_header_value("Tarvik-Scenario-Run-ID").empty());
        EXPECT_EQ(request.get_header_value("Tarvik-Core-Version"), VERSION);
    }
    EXPECT_EQ(server.requests("/v1/thing").at(1).get_header_value("Authorization"), "Bearer fresh");
    // The file existed before with default permissions, so they must be narrowed to the owner when
    // the token is written.
    EXPECT_EQ(std::filesystem::status(folder.path() / "api_cloud_token.json").permissions(),
              std::filesystem::perms(0600));
}

TEST_F(TransportTest, RenewsATokenThatEndsSoon)
{
    // A token with 10 minutes left is replaced and one with 20 is still used, so the limit lies
    // between them. The second round writes over the token fetched in the first.
    for (auto [minutes, token] : {std::pair(10, "Bearer fresh"), std::pair(20, "Bearer old")}) {
        write_file(options().token_file(), token_json("old", std::chrono::minutes(minutes)));
        get();
        EXPECT_EQ(server.requests("/v1/thing").back().get_header_value("Authorization"), token);
    }
}

TEST_F(TransportTest, WorksOnWhenTheTokenCannotBeKept)
{
    TarvikHttpClient client(options());
    // With the folder gone the token can't be saved, but the one in hand still serves the request.
    std::filesystem::remove_all(folder.path());
    EXPECT_EQ(client.send({.url = "/v1/thing"}).status, 200);
}

TEST_F(TransportTest, TriesAgainWhatMayPass)
{
    struct Case
    {
        std::vector<ScriptedAnswer> answers;
        int status;
        std::vector<double> waits;
    };
    // A 404 is final. A number in Retry-After is waited for in addition to the usual 2 seconds, up
    // to 3600, and a text that is neither number nor date is ignored. A broken connection is
    // retried like a 502.
    const Case CASES[] = {
        {{{404}}, 404, {}},
        {{{503, "", {{"Retry-After", "5"}}}, {200}}, 200, {5, 2}},
        {{{503, "", {{"Retry-After", "soon"}}}, {200}}, 200, {2}},
        {{{503, "", {{"Retry-After", "999999999"}}}, {200}}, 200, {3600, 2}},
        {{{.body = "half an answer", .dropped = true}, {502}, {200}}, 200, {2, 2}},
    };
    for (const Case& c : CASES) {
        // The list grows over the whole test, so each case starts it afresh.
        waits.clear();
        server.answer("/v1/thing", c.answers);
        EXPECT_EQ(get(), c.status);
        EXPECT_EQ(waits, c.waits);
    }
}

TEST_F(TransportTest, WaitsUntilTheDateThatABusyServerNames)
{
    std::time_t in_an_hour = std::time(nullptr) + 3600;
    char date[40];
    // The header's date form is in GMT, hence gmtime and not local time.
    std::strftime(date, sizeof date, "%a, %d %b %Y %H:%M:%S GMT", std::gmtime(&in_an_hour));
    server.answer("/v1/thing", {{429, "", {{"Retry-After", date}}}, {200}});
    EXPECT_EQ(get(), 200);
    // The date has whole seconds and some time passes before it is read, so the wait is compared
    // loosely.
    EXPECT_THAT(waits, ElementsAre(testing::DoubleNear(3600, 60), 2));
}

TEST_F(TransportTest, GivesUpAfterTenAttemptsWithTheTransportsError)
{
    server.answer("/v1/thing", {{502}});
    RecordingHandler log(get_logger(), log_level::WARNING);
    EXPECT_THROW(get(), HttpStatusError);
    // Ten attempts have nine gaps, each with one warning and one wait.
    EXPECT_THAT(log.messages(), testing::SizeIs(9));
    EXPECT_THAT(log.messages().at(8), testing::EndsWith("answered 502 Bad Gateway. Trying again in 180 s."));
    // From the second wait on the time doubles, until 180 takes the place of 256.
    EXPECT_THAT(waits, ElementsAre(2, 2, 4, 8, 16, 32, 64, 128, 180));
    EXPECT_EQ(server.requests("/v1/thing").size(), 10u);
}

TEST_F(TransportTest, AsksNobodyWhenNoServerIsConfigured)
{
    CloudClientOptions options = CloudClientOptions::from_tarvik_config(TarvikConfig());
    // Points the tokens at the test's own folder, so no token kept elsewhere comes into play.
    options.token_folder = folder.path();
    EXPECT_THROW(TarvikHttpClient(options).send({.url = "/v1/thing"}), ValueError);
    EXPECT_TRUE(waits.empty());
}

TEST_F(TransportTest, TellsAWrongKeyAtOnceAndWithoutTheKey)
{
    // The server's detail repeats the key, which must be taken out before the message reaches a
    // user or a log.
    server.answer("/v1/auth/token", {{401, R"({"detail": "no account ann with hunter2&"})"}});
    try {
        get();
        FAIL();
    } catch (const HTTPResponseError& error) {
        EXPECT_EQ(error.status_code(), 401);
        EXPECT_THAT(error.message(), testing::AllOf(HasSubstr("no account ann"), Not(HasSubstr("hunter2"))));
    }
    // A refused sign-in isn't retried, as the same key would be refused again.
    EXPECT_TRUE(waits.empty());
    // The expiration has no time zone, so the token's end can't be known and the answer is
    // refused.
    server.answer("/v1/auth/token",
                  {{.body = R"({"access_token": "t", "expiration": "2030-01-01T00:00:00"})"}});
    EXPECT_THROW(get(), ValidationError);
}

}
}
