#pragma once

#include "tarvik/ipc/file_descriptor.h"

#include <httplib.h>
#include <string>

namespace tarvik {

std::string own_address(int socket); // 127.0.0.1, ::1...

// What somebody sends, until it is a whole request.
class Connection
{
public:
    explicit Connection(FileDescriptor opened) : socket(std::move(opened)) {}

    FileDescriptor socket;
    std::string received; // and not answered yet
    double deadline = 0;  // for the whole request

    // Takes what has come. False when the connection has ended or sends a header without end. A body that is
    // longer than allowed is not waited for: the library refuses it.
    bool receive(std::size_t max_body);
    bool is_complete() const { return wanted_ > 0 && received.size() >= wanted_; }
    void forget(std::size_t bytes);

private:
    void read_header(std::size_t max_body);

    std::size_t wanted_ = 0; // the size of the request; 0 = its header is not complete
};

// One request as the library reads it, and its answer.
class RequestStream final : public httplib::Stream
{
public:
    RequestStream(Connection& connection, double seconds_for_a_write)
        : connection_(connection), seconds_for_a_write_(seconds_for_a_write)
    {
    }
    ~RequestStream() override { connection_.forget(read_); }
    RequestStream(const RequestStream&) = delete;
    RequestStream& operator=(const RequestStream&) = delete;

    bool has_failed() const { return has_failed_; } // so what comes next is no request

    bool is_readable() const override { return true; }
    bool is_writable() const override;
    ssize_t read(char* to, std::size_t size) override;
    ssize_t write(const char* from, std::size_t size) override;
    void get_remote_ip_and_port(std::string& ip, int& port) const override;
    void get_local_ip_and_port(std::string& ip, int& port) const override;
    socket_t socket() const override { return connection_.socket.number(); }

private:
    Connection& connection_;
    const double seconds_for_a_write_;
    std::size_t read_ = 0;
    bool has_failed_ = false;
};

}
