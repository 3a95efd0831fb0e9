/*
 * Serves HTTP with one thread that watches the waiting connections and a pool of workers that
 * answers complete requests. The library hands an accepted socket to process_and_close_socket,
 * which admits it to the Door. The Door's thread gathers the bytes, drops connections that are
 * late or too many, and passes a finished request to a worker, which admits the connection again
 * if another request may follow. The Door exists only while the server listens.
 */
#include "http_server/limited_server.h"

#include "http_server/request_stream.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/http/url.h"
#include "tarvik/ipc/shared_event.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <poll.h>

namespace tarvik {

namespace {

constexpr std::size_t MAX_MEMORY = 1 << 30; // bytes of unfinished requests; beyond, the oldest one ends

}

// Where connections wait until they have sent a whole request.
class LimitedServer::Door final : public httplib::TaskQueue
{
public:
    explicit Door(LimitedServer& server)
        : server_(server), workers_(server.limits_.requests), watching_([this] { watch(); })
    {
        // The library lets five wait to be let in, and the others try again after a second.
        ::listen(server.svr_sock_, SOMAXCONN);
        const std::string address = own_address(server.svr_sock_);
        server.is_local_ = address.starts_with("127.") || address == "::1";
    }

    // Runs in the accepting thread, which is quick because admit only puts the connection into a
    // list.
    void enqueue(std::function<void()> greet) override { greet(); } // which calls `admit`
    void shutdown() override
    {
        // The flag must be set before the event, since the thread looks at it after waking.
        // Joining the thread before the workers end ensures that it gives them nothing more.
        is_ending_ = true;
        news_.set();
        watching_.join();
        workers_.shutdown();
    }

    void admit(Connection connection)
    {
        // Called for new connections and by workers after an answer, so the time to ask starts
        // afresh with each request.
        connection.deadline = monotonic_time() + server_.limits_.time_to_ask;
        std::lock_guard lock(mutex_);
        arrived_.push_back(std::move(connection));
        news_.set();
    }

private:
    void watch();
    void take_arrived();
    void wait_for_change();
    void serve(Connection connection);

    LimitedServer& server_;
    httplib::ThreadPool workers_;
    const SharedEvent news_;
    std::atomic<bool> is_ending_ = false;
    std::mutex mutex_;
    std::list<Connection> arrived_;    // guarded by the mutex
    std::list<Connection> unfinished_; // only for the watching thread; the oldest one first
    // Declared last, so that the event, the mutex and the lists exist before the thread starts to
    // use them.
    std::thread watching_;
};

void LimitedServer::Door::watch()
{
    while (true) {
        take_arrived();
        if (is_ending_) // looked at only now, because the news of it may just have been cleared
            break;
        for (auto connection = unfinished_.begin(); connection != unfinished_.end();) {
            // Leads to one of three ends: an open, incomplete connection stays, a complete one is
            // served, and one that has ended, broken a limit or run out of time is dropped.
            bool is_open =
                connection->receive(server_.limits_.body) && monotonic_time() < connection->deadline;
            if (is_open && !connection->is_complete()) {
                ++connection;
                continue;
            }
            if (is_open)
                serve(std::move(*connection));
            // After serve only an emptied shell is erased; the connection itself lives on in the
            // task.
            connection = unfinished_.erase(connection);
        }
        wait_for_change();
    }
    unfinished_.clear();
}

void LimitedServer::Door::take_arrived()
{
    std::lock_guard lock(mutex_);
    // Cleared under the mutex under which admit sets it, so no arrival can be forgotten between
    // the clearing and the splice.
    news_.clear();
    // New ones go to the end, so the front has waited longest. Both the loop below and
    // wait_for_change rely on that.
    unfinished_.splice(unfinished_.end(), arrived_);
    std::size_t bytes = 0;
    for (const Connection& connection : unfinished_)
        bytes += connection.received.size();
    // With a limit of 500 and 503 waiting, the first three go. More may follow until the bytes
    // fit.
    for (; unfinished_.size() > server_.limits_.connections || bytes > MAX_MEMORY; unfinished_.pop_front())
        bytes -= unfinished_.front().received.size();
}

void LimitedServer::Door::wait_for_change()
{
    // The event is polled along with the sockets, so admit and shutdown can end the wait.
    std::vector<pollfd> polled{{news_.descriptor(), POLLIN, 0}};
    for (const Connection& connection : unfinished_)
        polled.push_back({connection.socket.number(), POLLIN, 0});
    // An overdue deadline gives 0, because poll takes a negative time as waiting without end.
    double patience =
        unfinished_.empty() ? 3600 : std::max(unfinished_.front().deadline - monotonic_time(), 0.0);
    // Rounded up: 0.2 milliseconds cut to 0 would make the thread spin until the deadline.
    poll(polled.data(), polled.size(), static_cast<int>(std::ceil(patience * 1000)));
}

void LimitedServer::Door::serve(Connection connection)
{
    auto shared = std::make_shared<Connection>(std::move(connection)); // tasks are copied
    workers_.enqueue([this, shared] {
        // Bytes of a following request that have already come stay in the connection and go back
        // with it.
        if (server_.answer(*shared))
            admit(std::move(*shared));
    });
}

LimitedServer::LimitedServer(const ServerLimits& limits) : limits_(limits)
{
    // The library owns the queue and deletes it when listening ends; door_ only points to it.
    new_task_queue = [this] { return door_ = new Door(*this); };
    // The library's own choice would let another program listen on the same port.
    set_socket_options([](int socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
        if (!is_meant(request)) {
            response.status = 421;
            response.set_content("Only this machine is served, under the name localhost.", "text/plain");
        } else if (request.has_header("Transfer-Encoding")) {
            response.status = 411; // nobody could tell when such a request is complete
            response.set_content("Send the length of the body as Content-Length.", "text/plain");
        } else {
            return HandlerResponse::Unhandled;
        }
        return HandlerResponse::Handled;
    });
    set_payload_max_length(limits_.body);
    set_keep_alive_timeout(static_cast<std::time_t>(limits_.time_to_ask));
}

bool LimitedServer::is_meant(const httplib::Request& request) const
{
    const std::string host = request.get_header_value("Host"); // every browser sends it
    // The port is cut off before comparing with the set name: Robot:8080 matches robot. Without a
    // colon rfind gives npos and the whole host is compared.
    return !is_local_ || host.empty() || is_on_this_machine("http://" + host) ||
           (!name_.empty() && ascii_lower(host.substr(0, host.rfind(':'))) == ascii_lower(name_));
}

// Whether another request may follow.
bool LimitedServer::answer(Connection& connection)
{
    RequestStream stream(connection, limits_.time_to_take);
    bool wants_end = false;
    return process_request(stream, false, wants_end, nullptr) && !wants_end && !stream.has_failed();
}

bool LimitedServer::process_and_close_socket(socket_t socket)
{
    // The descriptor takes over the socket, so despite the method's name the socket stays open
    // after it returns.
    door_->admit(Connection(FileDescriptor(socket)));
    return true;
}

}
