#include "http_server/limited_server.h"

#include "support/waiting.h"
#include "tarvik/base/sleep.h"
#include "tarvik/http/http_client.h"
#include "tarvik/ipc/file_descriptor.h"

#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>

namespace tarvik {
namespace {

class LimitedServerTest : public testing::Test
{
protected:
    LimitedServerTest()
    {
        server.Get("/", [](const auto&, auto& answer) { answer.set_content("here", "text/plain"); });
        server.Post(
            "/", [](const auto& request, auto& answer) { answer.set_content(request.body, "text/plain"); });
    }
    ~LimitedServerTest() override
    {
        server.stop();
        listening.join();
    }

    FileDescriptor stranger(const std::string& says = {}) const
    {
        FileDescriptor connection(socket(AF_INET, SOCK_STREAM, 0));
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        checked(connect(connection.number(), reinterpret_cast<sockaddr*>(&address), sizeof address),
                "connect");
        send(connection.number(), says.data(), says.size(), MSG_NOSIGNAL);
        return connection;
    }
    std::string url() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }

    LimitedServer server{
        {.body = 1000, .requests = 2, .connections = 20, .time_to_ask = 0.5, .time_to_take = 0.5}};
    int port = server.bind_to_any_port("127.0.0.1");
    std::thread listening{[this] { server.listen_after_bind(); }};
};

TEST_F(LimitedServerTest, ServesOthersBesideSilentAndSlowConnections)
{
    const char* UNFINISHED[] = {"",
                                "GET / HTTP/1.1\r\nHost: ", "POST / HTTP/1.1\r\nContent-Length: 9\r\n\r\na"};
    std::vector<FileDescriptor> strangers;
    double start = monotonic_time();
    for (int i = 0; i < 100; ++i) {
        strangers.push_back(stranger(UNFINISHED[i % 3]));
        EXPECT_EQ(HttpClient().send({.url = url()}).body, "here");
    }
    EXPECT_LT(monotonic_time() - start, 5);
}

TEST_F(LimitedServerTest, EndsWhatHasNoEnd)
{
    struct Case
    {
        std::string start, more;
    };
    const Case CASES[] = {
        {"", ""},
        {"GET / HTTP/1.1\r\n", "A: b\r\n"},
        {"GET /", "a"},
        {"POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", "3\r\nabc\r\n"},
        {"POST / HTTP/1.1\r\nContent-Length: 9999999999\r\n\r\n", "a"},
        {"POST / HTTP/1.1\r\nContent-Length: 500\r\n\r\n", ""},
    };
    for (const Case& c : CASES) {
        FileDescriptor connection = stranger(c.start);
        std::string more;
        while (!c.more.empty() && more.size() < 10'000)
            more += c.more;
        std::size_t sent = 0;
        bool has_ended = comes_true([&] {
            char bytes[1000];
            ssize_t count = more.empty() ? 0
                                         : send(connection.number(), more.data(), more.size(),
                                                MSG_NOSIGNAL | MSG_DONTWAIT);
            sent += count > 0 ? static_cast<std::size_t>(count) : 0;
            ssize_t got = recv(connection.number(), bytes, sizeof bytes, MSG_DONTWAIT);
            return got == 0 || (got < 0 && errno != EAGAIN);
        });
        EXPECT_TRUE(has_ended) << c.start;
        EXPECT_LT(sent, 10'000'000u) << c.start;
    }
}

TEST_F(LimitedServerTest, AnswersOnlyToNamesOfThisMachine)
{
    auto answer = [this](const std::string& host) {
        return HttpClient().send({.url = url(), .headers = {{"Host", host}}}).status;
    };
    server.set_name("Laptop");
    for (const char* host : {"localhost:7860", "127.0.0.1", "[::1]:7860", "laptop:7860", "laptop"})
        EXPECT_EQ(answer(host), 200) << host;
    for (const char* host : {"stranger.example:7860", "127.0.0.1.stranger.example", "localhost.example"})
        EXPECT_EQ(answer(host), 421) << host;
}

TEST_F(LimitedServerTest, AnswersSeveralRequestsOfOneConnection)
{
    const std::string request = "POST / HTTP/1.1\r\nContent-Length: 5\r\n\r\nhello";
    FileDescriptor connection = stranger(request + request);
    std::string answers;
    EXPECT_TRUE(comes_true([&] {
        char bytes[1000];
        ssize_t got = recv(connection.number(), bytes, sizeof bytes, MSG_DONTWAIT);
        answers.append(bytes, got > 0 ? static_cast<std::size_t>(got) : 0);
        return answers.ends_with("hello") && answers.find("hello") < answers.size() - 5;
    }));
    EXPECT_EQ(HttpClient().send({.method = "POST", .url = url(), .body = std::string(1000, 'x')}).body.size(),
              1000u);
}

}
}
