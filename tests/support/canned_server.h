/*
 * Listens on a port and lets one thread accept clients, send them the same words and keep their
 * connections open until the server is destroyed.
 */
#pragma once

#include "support/tcp_relay.h"

#include <string>

namespace tarvik {

// Says the same to everybody who connects, all at once, and then nothing more. It never hangs up.
class CannedServer
{
public:
    explicit CannedServer(std::string words)
        : words_(std::move(words)), listener_(listening_socket(&port_)), thread_([this] { run(); })
    {
    }
    ~CannedServer()
    {
        wants_end_ = true;
        thread_.join();
    }

    int port() const { return port_; }

private:
    void run()
    {
        std::vector<FileDescriptor> clients;
        while (!wants_end_) {
            pollfd waiting{listener_.number(), POLLIN, 0};
            // Gives up after 20 ms without a client, so that wants_end_ is noticed soon.
            if (poll(&waiting, 1, 20) <= 0)
                continue;
            clients.emplace_back(accept4(listener_.number(), nullptr, nullptr, SOCK_CLOEXEC));
            send(clients.back().number(), words_.data(), words_.size(), MSG_NOSIGNAL);
        }
    }

    const std::string words_;
    // Must stand before listener_, whose initializer writes the port here; thread_ comes last, as
    // run() uses the others.
    int port_ = 0;
    FileDescriptor listener_;
    std::atomic<bool> wants_end_ = false;
    std::thread thread_;
};

}
