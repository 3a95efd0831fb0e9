/*
 * Gathers what a connection sends, without blocking, until a whole request is there, and then lets
 * the library read it as a stream. RequestStream reads from the gathered text and only writes to
 * the socket. When it is destroyed, the bytes that were read are removed, and what remains is the
 * beginning of the next request.
 */
#include "http_server/request_stream.h"

#include "tarvik/base/text.h"

#include <cerrno>
#include <cstdlib>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>

namespace tarvik {

namespace {

constexpr std::size_t MAX_HEADER = 16'384; // bytes
constexpr std::string_view HEADER_END = "\r\n\r\n";

std::size_t body_length(std::string_view header)
{
    // The line break belongs to the name, so a header that merely ends in content-length does not
    // match.
    constexpr std::string_view NAME = "\r\ncontent-length:";
    std::string lower = ascii_lower(std::string(header));
    auto place = lower.find(NAME);
    // strtoull skips the blanks after the colon and gives 0 when no number follows.
    return place == lower.npos ? 0 : std::strtoull(lower.c_str() + place + NAME.size(), nullptr, 10);
}

// Works for either end of the connection, depending on `get`. On failure ip and port keep the
// values they had.
void tell_address(int (*get)(int, sockaddr*, socklen_t*), int socket, std::string& ip, int& port)
{
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    char host[NI_MAXHOST], service[NI_MAXSERV];
    if (get(socket, plain, &size) == 0 && getnameinfo(plain, size, host, sizeof host, service, sizeof service,
                                                      NI_NUMERICHOST | NI_NUMERICSERV) == 0) {
        ip = host;
        port = std::atoi(service);
    }
}

}

std::string own_address(int socket)
{
    std::string ip;
    int port = 0;
    tell_address(getsockname, socket, ip, port);
    return ip;
}

bool Connection::receive(std::size_t max_body)
{
    // The header is looked for before the first recv too, since a former read may have brought the
    // next request along.
    for (read_header(max_body); !is_complete(); read_header(max_body)) {
        if (wanted_ == 0 && received.size() > MAX_HEADER)
            return false;
        char bytes[65'536];
        ssize_t count = recv(socket.number(), bytes, sizeof bytes, MSG_DONTWAIT);
        // Nothing more has come for now, so the connection stays open and is polled again.
        if (count < 0 && (errno == EAGAIN || errno == EINTR))
            return true;
        // Zero means that the other side has closed.
        if (count <= 0)
            return false;
        received.append(bytes, static_cast<std::size_t>(count));
    }
    return true;
}

void Connection::read_header(std::size_t max_body)
{
    if (wanted_ > 0)
        return;
    auto end = received.find(HEADER_END);
    if (end == received.npos)
        return;
    // A header of 100 bytes with a body of 20 makes 120. If the body is longer than allowed it
    // stays 100, so the request counts as complete at once. Comparing before adding also keeps a
    // huge length from overflowing the sum.
    wanted_ = end + HEADER_END.size();
    if (std::size_t length = body_length(std::string_view(received).substr(0, end)); length <= max_body)
        wanted_ += length;
}

void Connection::forget(std::size_t bytes)
{
    received.erase(0, bytes);
    // Makes read_header look for a new header in what is left.
    wanted_ = 0;
}

bool RequestStream::is_writable() const
{
    pollfd polled{socket(), POLLOUT, 0};
    return poll(&polled, 1, static_cast<int>(seconds_for_a_write_ * 1000)) > 0;
}

ssize_t RequestStream::read(char* to, std::size_t size)
{
    std::size_t count = connection_.received.copy(to, size, read_);
    read_ += count;
    // Reading beyond the gathered bytes is a failure that lasts: later reads give -1 too, and
    // answer then ends the connection.
    has_failed_ |= count == 0;
    return has_failed_ ? -1 : static_cast<ssize_t>(count);
}

ssize_t RequestStream::write(const char* from, std::size_t size)
{
    // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE and could end the
    // process. Fewer bytes than asked may be sent, and the count says so.
    ssize_t count = is_writable() ? send(socket(), from, size, MSG_NOSIGNAL) : -1;
    has_failed_ |= count < 0;
    return count;
}

void RequestStream::get_remote_ip_and_port(std::string& ip, int& port) const
{
    tell_address(getpeername, socket(), ip, port);
}

void RequestStream::get_local_ip_and_port(std::string& ip, int& port) const
{
    tell_address(getsockname, socket(), ip, port);
}

}
