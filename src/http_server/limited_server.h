#pragma once

#include <httplib.h>

namespace tarvik {

class Connection;

// What a web server gives to strangers. Times are in seconds.
struct ServerLimits
{
    std::size_t body = 0;          // bytes of a request
    std::size_t requests = 64;     // answered at once
    std::size_t connections = 500; // that have not asked yet; of more, the oldest ones end
    double time_to_ask = 10;       // from the connection or its last answer to the end of a request
    double time_to_take = 10;      // a piece of the answer
};

// A web server that nobody can lock up or fill up. Connections share one thread until they have sent a whole
// request, so silent and slow ones keep nobody out.
class LimitedServer : public httplib::Server
{
public:
    explicit LimitedServer(const ServerLimits& limits);

private:
    class Door;

    bool process_and_close_socket(socket_t socket) override;
    bool answer(Connection& connection);

    const ServerLimits limits_;
    Door* door_ = nullptr; // while the server listens
};

}
