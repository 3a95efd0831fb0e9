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
// request, so silent and slow ones keep nobody out. While only this machine reaches it, requests must name
// this machine: a browser also lets pages of others ask here, whose names lead to 127.0.0.1 for that.
class LimitedServer : public httplib::Server
{
public:
    explicit LimitedServer(const ServerLimits& limits);

    void set_name(const std::string& name) { name_ = name; } // another one of this machine

private:
    class Door;

    bool process_and_close_socket(socket_t socket) override;
    bool answer(Connection& connection);
    bool is_meant(const httplib::Request& request) const;

    const ServerLimits limits_;
    std::string name_;
    bool is_local_ = false; // only this machine reaches it
    Door* door_ = nullptr;  // while the server listens
};

}
