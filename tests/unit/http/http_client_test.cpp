#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "support/waiting.h"
#include "tarvik/base/sleep.h"
#include "tarvik/http/errors.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing::Not;
using testing_support::ScriptedServer;

TEST(HttpClient, SendsEveryKindOfRequestOverOneConnection)
{
    ScriptedServer server;
    server.answer("/echo", {{200, R"({"a": 1})", {{"X-Kind", "one"}, {"X-Kind", "two"}}},
                            {204},
                            {302, "", {{"Location", "/other"}}}});
    HttpClient client;

    auto answer = client.send({.method = "POST",
                               .url = server.url("/echo"),
                               .query = {{"q", "a b&c"}},
                               .headers = {{"X-Own", "x"}},
                               .body = std::string(3'000'000, 'x')});
    EXPECT_EQ(answer.json()["a"], Value(1));
    EXPECT_EQ(answer.reason, "OK");
    EXPECT_EQ(answer.header("x-kind"), "one, two");
    EXPECT_EQ(client.send({.method = "DELETE", .url = server.url("/echo")}).status, 204);
    EXPECT_EQ(client.send({.url = server.url("/echo")}).status, 302) << "redirects are not followed";

    auto requests = server.requests("/echo");
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].get_param_value("q"), "a b&c");
    EXPECT_EQ(requests[0].get_header_value("X-Own"), "x");
    EXPECT_EQ(requests[0].body.size(), 3'000'000u);
    EXPECT_EQ(requests[1].method, "DELETE");
    EXPECT_EQ(requests[0].remote_port, requests[2].remote_port) << "the connection is used again";
}

TEST(HttpClient, ReachesThisMachineWithoutTheProxy)
{
    ScriptedServer server;
    server.answer("/", {{}});
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    EXPECT_EQ(HttpClient().send({.url = server.url("/")}).status, 200);
    EXPECT_THROW(HttpClient().send({.url = "http://tarvik.invalid"}), HttpConnectionError);
    unsetenv("http_proxy");
}

TEST(HttpClient, UploadsAFileAsAForm)
{
    TemporaryFolder folder;
    std::filesystem::path file = folder.path() / "upload.zip";
    std::ofstream(file) << "content";
    ScriptedServer server;
    server.answer("/upload", {{}});
    HttpClient client;
    client.send({.method = "POST", .url = server.url("/upload"), .form = {{.name = "file", .file = file}}});
    std::filesystem::remove(file);
    auto part = server.requests().at(0).get_file_value("file");
    EXPECT_EQ(part.content, "content");
    EXPECT_EQ(part.filename, "upload.zip");
    EXPECT_THROW(
        client.send(
            {.method = "POST", .url = server.url("/upload"), .form = {{.name = "file", .file = file}}}),
        FileNotFoundError);
}

TEST(HttpClient, LimitsSilenceButNotSlowness)
{
    ScriptedServer server;
    server.answer("/silent", {{.body = "half an answer", .pause = 60}});
    server.answer("/slow", {{.body = "0123456", .pause = 0.6, .pieces = 7}});
    HttpClient client;
    EXPECT_THROW(client.send({.url = server.url("/silent"), .timeouts = HttpTimeouts{.inactivity = 0.2}}),
                 TimeoutError);
    EXPECT_EQ(client.send({.url = server.url("/slow"), .timeouts = HttpTimeouts{.inactivity = 3}}).body,
              "0123456");
}

TEST(HttpClient, EndsARequestWhenAnotherThreadAsks)
{
    ScriptedServer server;
    server.answer("/slow", {{.body = "slow answer", .pause = 60}});
    std::stop_source stop;
    std::jthread stopper([&] {
        comes_true([&] { return !server.requests().empty(); });
        stop.request_stop();
    });
    EXPECT_THROW(HttpClient().send({.url = server.url("/slow"), .stop = stop.get_token()}), HttpStoppedError);
}

TEST(HttpClient, EndsARequestThatHangsWithTheRun)
{
    struct Stopped // no std::exception, so that nobody takes it for a failure
    {
    };
    ScriptedServer server;
    server.answer("/slow", {{.body = "slow answer", .pause = 60}});
    ScopedSleep of_a_stopped_run([](double) { throw Stopped(); });
    EXPECT_THROW(HttpClient().send({.url = server.url("/slow")}), Stopped);
}

TEST(HttpClient, PassesOnWhatTheReceiverThrows)
{
    ScriptedServer server;
    server.answer("/stream", {{.body = "bytes"}, {.body = "bytes"}});
    HttpClient client;
    auto refuse = [](std::string_view) { throw KeyError("mine"); };
    EXPECT_THROW(client.send({.url = server.url("/stream"), .receive = refuse}), KeyError);
    EXPECT_EQ(client.send({.url = server.url("/stream")}).body, "bytes");
}

TEST(HttpClient, TellsWhatWentWrongWithoutSecrets)
{
    ScriptedServer server;
    server.answer("/half", {{.body = "half an answer", .dropped = true}});
    auto address = server.url("/half").substr(7);
    auto message_of = [](const HttpRequest& request) -> std::string {
        try {
            HttpClient().send(request);
        } catch (const HttpConnectionError& error) {
            return error.message();
        }
        return "no error";
    };
    for (const std::string& url :
         {"http://ann:hunter2@" + address, std::string("http://ann:hunter2@127.0.0.1:1/half")}) {
        std::string message = message_of({.url = url, .query = {{"access_token", "t0k3n"}}});
        EXPECT_THAT(message, HasSubstr("/half': "));
        EXPECT_THAT(message, Not(HasSubstr("hunter2")));
        EXPECT_THAT(message, Not(HasSubstr("t0k3n")));
    }
    EXPECT_THROW(HttpClient().send({.url = "file:///etc/passwd"}), ValueError);
    EXPECT_THROW(HttpClient().send({.url = server.url(), .headers = {{"X-Name", "a\r\nX-Other: b"}}}),
                 ValueError);
}

TEST(HttpErrors, TellTheServersReason)
{
    struct Case
    {
        int status;
        std::string body, header, message, scope;
    };
    const Case CASES[] = {
        {500, R"({"detail": "broken"})", "", "Error '500 Reason' for 'http://h/p?a=1': broken", ""},
        {500, R"({"detail": ["a", 1]})", "", R"(Error '500 Reason' for 'http://h/p?a=1': ["a", 1])", ""},
        {500, "", "", "Error '500 Reason' for 'http://h/p?a=1'", ""},
        {500, "[1]", "", "Error '500 Reason' for 'http://h/p?a=1': [1]", ""},
        {403, "{}", R"(Bearer error="x", scope="reader")", "Error '403 Reason' for 'http://h/p?a=1': {}",
         "reader"},
        {404, "no", R"(Bearer scope="reader")", "Error '404 Reason' for 'http://h/p?a=1': no", ""},
    };
    for (const Case& c : CASES) {
        HTTPResponseError error({.status = c.status,
                                 .reason = "Reason",
                                 .url = "http://h/p?a=1",
                                 .headers = {{"WWW-Authenticate", c.header}},
                                 .body = c.body});
        EXPECT_EQ(error.message(), c.message);
        EXPECT_EQ(error.auth_scope(), c.scope);
    }
}

TEST(Url, JoinsWithOneSlash)
{
    EXPECT_EQ(join_url("https://h", "/v1/a"), "https://h/v1/a");
    EXPECT_EQ(join_url("https://h/api/", "v1/a"), "https://h/api/v1/a");
    EXPECT_EQ(join_url("https://h/api/", "https://other/a"), "https://other/a");
}

}
}
