/*
 * Runs an httplib server in a thread of its own, so that a test can talk to it over a real
 * connection. The test lays answers for a path; each request is noted, takes the next answer of
 * its path and gets the body whole or in pieces. Scripts and noted requests are shared between the
 * test's thread and the server's, so both sides touch them only under the mutex. At the end,
 * bodies that still pause are woken before the server stops.
 */
#pragma once

#include <chrono>
#include <future>
#include <httplib.h>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace tarvik::testing_support {

struct ScriptedAnswer
{
    int status = 200;
    std::string body;
    httplib::Headers headers;
    double pause = 0; // seconds between the pieces of the body
    std::size_t pieces = 2;
    bool dropped = false; // the connection ends after the first piece
};

// A web server on a free port of this machine that gives the answers it was told and notes what it was asked.
class ScriptedServer
{
public:
    ScriptedServer()
    {
        auto handle = [this](const httplib::Request& request, httplib::Response& response) {
            serve(request, response);
        };
        server_.Get(".*", handle).Post(".*", handle).Put(".*", handle).Delete(".*", handle);
        // httplib closes a kept connection after a set number of requests; this limit lets a long
        // test stay on one.
        server_.set_keep_alive_max_count(1000);
        server_.set_tcp_nodelay(true);
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        // The port is known since the binding, but only a running server can be stopped, so a test
        // that ends at once must not get ahead of the thread.
        while (!server_.is_running())
            std::this_thread::yield();
    }
    ~ScriptedServer()
    {
        // This comes first: it ends the waits between pieces, which join() would otherwise sit
        // through.
        end_.set_value();
        server_.stop();
        thread_.join();
    }

    // The answers of one path, in order; the last one repeats. Other paths answer 404.
    void answer(const std::string& path, std::vector<ScriptedAnswer> answers)
    {
        std::lock_guard lock(mutex_);
        // Replaces the path's former script and starts from its first answer. The list must not be
        // empty, or at() throws in serve().
        scripts_[path] = {std::move(answers), 0};
    }

    std::string url(const std::string& path = {}) const
    {
        return "http://127.0.0.1:" + std::to_string(port_) + path;
    }

    // Gives copies in the order of arrival; an empty path means the requests of all paths.
    std::vector<httplib::Request> requests(const std::string& path = {}) const
    {
        std::lock_guard lock(mutex_);
        std::vector<httplib::Request> found;
        for (const auto& request : requests_)
            if (path.empty() || request.path == path)
                found.push_back(request);
        return found;
    }

private:
    struct Script
    {
        std::vector<ScriptedAnswer> answers;
        std::size_t next = 0;
    };

    void serve(const httplib::Request& request, httplib::Response& response)
    {
        ScriptedAnswer answer{.status = 404};
        {
            std::lock_guard lock(mutex_);
            requests_.push_back(request);
            if (auto found = scripts_.find(request.path); found != scripts_.end()) {
                Script& script = found->second;
                answer = script.answers.at(script.next);
                // Stays on the last answer: with two answers, next runs 0, 1, 1.
                script.next = std::min(script.next + 1, script.answers.size() - 1);
            }
        }
        response.status = answer.status;
        response.headers = answer.headers;
        const std::string type = response.get_header_value("Content-Type");
        const char* content_type = type.empty() ? "application/json" : type.c_str();
        // Only a pause or a drop needs the provider; other bodies go out in one go.
        if (answer.pause == 0 && !answer.dropped)
            return response.set_content(answer.body, content_type);
        // The provider runs after serve() has returned, so it holds its own copy of the answer.
        response.set_content_provider(
            answer.body.size(), content_type,
            [this, answer](std::size_t at, std::size_t, httplib::DataSink& sink) {
                auto wants_end = [&] {
                    return ended_.wait_for(std::chrono::duration<double>(answer.pause)) ==
                           std::future_status::ready;
                };
                // The first piece goes out without a wait. Returning false breaks off the body,
                // though the full length was announced, so the client sees it cut short.
                if (at > 0 && (answer.dropped || wants_end()))
                    return false;
                // Ten bytes in 3 pieces go out as 3, 3, 3 and 1, so the rest can make one piece
                // more. At least one byte goes each time, even if the body is shorter than the
                // number of pieces, which must not be 0.
                std::size_t size = std::max<std::size_t>(answer.body.size() / answer.pieces, 1);
                return sink.write(answer.body.data() + at, std::min(size, answer.body.size() - at));
            });
    }

    std::promise<void> end_;
    // Made from end_, so it has to be declared after it. It is shared because several connections
    // may wait on it, and once set it ends later waits at once.
    const std::shared_future<void> ended_ = end_.get_future().share();
    httplib::Server server_;
    std::thread thread_;
    int port_ = 0;
    mutable std::mutex mutex_;
    std::map<std::string, Script> scripts_;
    std::vector<httplib::Request> requests_;
};

}
