#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace tarvik {

struct ServerAddress
{
    std::string host;
    int port = 0;
    double timeout = 120; // seconds until the connection stands, and later without a byte in either direction
};

// A connection to a server. It fails with a MailConnectionError of the kind that fits.
class ClientSocket
{
public:
    explicit ClientSocket(const ServerAddress& server);
    ~ClientSocket();
    ClientSocket(const ClientSocket&) = delete;
    ClientSocket& operator=(const ClientSocket&) = delete;

    const ServerAddress& server() const { return server_; }
    std::size_t receive(char* data, std::size_t size); // waits for at least one byte
    void send(std::string_view data);

private:
    void wait_for(short event, const char* what) const;
    [[noreturn]] void fail(const char* what) const;

    struct Handle;
    const ServerAddress server_;
    std::unique_ptr<Handle> handle_; // keeps the socket open
    int socket_ = -1;
};

}
