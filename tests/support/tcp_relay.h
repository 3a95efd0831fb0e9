/*
 * Passes bytes between clients and a server on this machine, and lets a test disturb them. One
 * thread accepts, polls and forwards; it alone touches the lists of connections. The test's calls
 * only set atomic values, which the thread looks at as it goes round, so they take effect a little
 * later and not before the call returns.
 */
#pragma once

#include "tarvik/base/sleep.h"
#include "tarvik/ipc/file_descriptor.h"

#include <arpa/inet.h>
#include <atomic>
#include <list>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

namespace tarvik {

inline sockaddr_in loopback(int port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

inline FileDescriptor listening_socket(int* port)
{
    FileDescriptor socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    // Port 0 lets the system choose a free one. Only after bind() can getsockname() tell which.
    sockaddr_in address = loopback(0);
    socklen_t size = sizeof address;
    checked(bind(socket.number(), reinterpret_cast<sockaddr*>(&address), size), "bind");
    checked(listen(socket.number(), 8), "listen");
    getsockname(socket.number(), reinterpret_cast<sockaddr*>(&address), &size);
    *port = ntohs(address.sin_port);
    return socket;
}

inline FileDescriptor connection_to(int port) // without one when nobody listens
{
    FileDescriptor socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    sockaddr_in address = loopback(port);
    // On failure the socket closes with its owner, and the empty result counts as false.
    if (connect(socket.number(), reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
        return {};
    return socket;
}

// Stands between a client and the server at the port, as a network that can fail.
class TcpRelay
{
public:
    explicit TcpRelay(int server)
        : server_(server), listener_(listening_socket(&port_)), thread_([this] { run(); })
    {
    }
    ~TcpRelay()
    {
        // The thread sees this after its current round, so the join may wait for a poll or for a
        // delay that was set.
        wants_end_ = true;
        thread_.join();
    }

    int port() const { return port_; }
    int used_connections() const { return used_; } // so far; others were only opened
    void cut() { state_ = State::cut; }            // every connection, and each new one
    void cut_once() { cuts_once_ = true; }         // every connection, but no new one
    void mend() { state_ = State::open; }
    // Cuts once, before the server can answer the last of so many things that clients send from now on.
    void cut_behind(int sent) { left_ = sent; }
    void swallow() { state_ = State::swallowing; }       // connections stay, but nothing passes any more
    void slow_down(double seconds) { delay_ = seconds; } // for whatever passes, one after another
    void fall_silent() { state_ = State::silent; } // cuts; new connections come about, but nothing comes back

private:
    enum class State
    {
        open,
        cut,
        silent,
        swallowing,
    };
    // Both ends of one client's way to the server. Erasing it closes both.
    struct Connection
    {
        FileDescriptor client, server;
        bool is_used = false;
    };

    void run()
    {
        while (!wants_end_) {
            // Nothing is read, accepted or closed here. What clients send waits in the system's
            // buffers and passes after mend(). The sleep keeps the loop from spinning.
            if (state_ == State::swallowing) {
                tarvik_sleep(0.01);
                continue;
            }
            // While the state isn't open the exchange isn't evaluated, so a cut_once() made then
            // remains pending until after mend().
            if (state_ != State::open || cuts_once_.exchange(false))
                connections_.clear();
            // Place 0 is the listener, then come client and server of each connection in the order
            // of the list. The loop below counts along in the same order.
            std::vector<pollfd> waiting{{listener_.number(), POLLIN, 0}};
            for (const Connection& connection : connections_) {
                waiting.push_back({connection.client.number(), POLLIN, 0});
                waiting.push_back({connection.server.number(), POLLIN, 0});
            }
            // The limit of 20 milliseconds lets the thread notice changed flags when there is no
            // traffic.
            poll(waiting.data(), waiting.size(), 20);
            std::size_t next = 1;
            std::erase_if(connections_, [&](Connection& connection) {
                auto& [client, server, is_used] = connection;
                // Both places are taken before any return; otherwise the following connections
                // would read the wrong ones.
                bool from_client = waiting[next++].revents != 0, from_server = waiting[next++].revents != 0;
                // The count goes down after the data has passed, so the server gets the last piece
                // but its answer finds no connection. After cut_behind(2) the second piece makes
                // it 0. A piece is one read, not one message. Without a call it runs below 0 and
                // doesn't cut.
                if (from_client && (!pass_on(client, server) || --left_ == 0))
                    return true;
                // The exchange returns the old value, so a connection counts once, however much it
                // sends.
                if (from_client && !std::exchange(is_used, true))
                    ++used_;
                return from_server && !pass_on(server, client);
            });
            // Comes after the loop over the connections, since a new one has no place in the
            // polled list yet.
            if (waiting[0].revents)
                accept_client();
        }
    }

    void accept_client()
    {
        FileDescriptor client(accept4(listener_.number(), nullptr, nullptr, SOCK_CLOEXEC));
        // The client stays connected, with no server behind it, until the relay itself ends.
        if (state_ == State::silent)
            silent_.push_back(std::move(client));
        if (state_ != State::open)
            return;
        // If the server can't be reached, the client's socket closes on return and the client sees
        // its connection end.
        if (FileDescriptor server = connection_to(server_))
            connections_.push_back({std::move(client), std::move(server)});
    }

    bool pass_on(const FileDescriptor& from, const FileDescriptor& to) const
    {
        char data[65536];
        ssize_t size = read(from.number(), data, sizeof data);
        // The only thread sleeps here, so all connections wait: with 0.1 seconds, two pieces take
        // at least 0.2, whichever way they go.
        if (const double delay = delay_; delay > 0)
            tarvik_sleep(delay);
        // One send() may take just a part. MSG_NOSIGNAL turns a closed receiver into an error,
        // where SIGPIPE could end the whole test. After an end or error of read() the loop doesn't
        // run and the result is false.
        for (ssize_t sent = 0; sent < size;) {
            ssize_t part =
                send(to.number(), data + sent, static_cast<std::size_t>(size - sent), MSG_NOSIGNAL);
            if (part <= 0)
                return false;
            sent += part;
        }
        return size > 0;
    }

    const int server_;
    // Must stand before listener_, whose initialiser writes the chosen port here; the other way
    // round, the 0 would overwrite it.
    int port_ = 0;
    FileDescriptor listener_;
    std::list<Connection> connections_;
    std::list<FileDescriptor> silent_;
    std::atomic<State> state_ = State::open;
    std::atomic<int> left_ = 0, used_ = 0;
    std::atomic<double> delay_ = 0;
    std::atomic<bool> cuts_once_ = false;
    std::atomic<bool> wants_end_ = false;
    // Last, so that everything run() uses exists before the thread starts.
    std::thread thread_;
};

}
