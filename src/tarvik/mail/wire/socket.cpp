/*
 * Opens a TCP connection with libcurl and then reads and writes its socket directly. The
 * constructor makes libcurl stop once the connection stands, takes the socket out of it, and keeps
 * the handle because that owns the socket. `receive` and `send` try the system call first and go
 * to `wait_for` when the socket is not ready, so a timeout counts from the last progress.
 * Connecting and waiting both call `tarvik_sleep(0)` regularly, so that an interrupt can end them
 * as an exception.
 */
#include "tarvik/mail/wire/socket.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/mail/errors.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <curl/curl.h>
#include <exception>
#include <fcntl.h>
#include <fmt/format.h>
#include <poll.h>
#include <sys/socket.h>

namespace tarvik {

namespace {

// Or every program that the runtime starts would hold the connection open.
int close_in_children(void*, curl_socket_t socket, curlsocktype)
{
    fcntl(socket, F_SETFD, FD_CLOEXEC);
    return CURL_SOCKOPT_OK;
}

// Is asked several times a second; the library must not be left by an exception.
int look_for_interrupt(void* interrupt, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    // libcurl is C code, so the exception is parked in the constructor's variable and the 1 makes
    // libcurl give up; the constructor throws it again.
    try {
        tarvik_sleep(0);
        return 0;
    } catch (...) {
        *static_cast<std::exception_ptr*>(interrupt) = std::current_exception();
        return 1;
    }
}

[[noreturn]] void throw_unreachable(CURLcode code, const ServerAddress& server, const char* reason)
{
    // libcurl may leave the buffer empty, and then the general text for the code stands in.
    std::string message = fmt::format("No connection to '{}', port {}: {}.", server.host, server.port,
                                      *reason ? reason : curl_easy_strerror(code));
    if (code == CURLE_OPERATION_TIMEDOUT)
        throw MailTimeoutError(message);
    if (code == CURLE_COULDNT_RESOLVE_HOST)
        throw MailServerNotFoundError(message);
    if (code == CURLE_COULDNT_CONNECT)
        throw MailServerRefusedError(message);
    throw MailConnectionError(message);
}

}

// libcurl looks up the name and tries all its addresses, within one limit for both.
struct ClientSocket::Handle
{
    std::unique_ptr<CURL, void (*)(CURL*)> easy{curl_easy_init(), curl_easy_cleanup};
    std::unique_ptr<CURLU, void (*)(CURLU*)> url{curl_url(), curl_url_cleanup};
};

ClientSocket::ClientSocket(const ServerAddress& server) : server_(server), handle_(std::make_unique<Handle>())
{
    [[maybe_unused]] static const CURLcode STARTED = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURLU* url = handle_->url.get();
    // The scheme just makes the URL complete: with CURLOPT_CONNECT_ONLY no HTTP request is sent.
    curl_url_set(url, CURLUPART_SCHEME, "http", 0);
    // Zero and negative ports are turned away here, those that are too large by libcurl: 70000
    // passes the first test and fails the second.
    if (server.port <= 0 ||
        curl_url_set(url, CURLUPART_PORT, std::to_string(server.port).c_str(), 0) != CURLUE_OK)
        throw ValueError(fmt::format("{} is no port of a mail server.", server.port));
    // A colon cannot stand in a host name, so it marks an IPv6 address, which a URL wants in
    // brackets: "::1" becomes "[::1]".
    bool is_number = server.host.find(':') != std::string::npos;
    if (curl_url_set(url, CURLUPART_HOST, (is_number ? "[" + server.host + "]" : server.host).c_str(), 0) !=
        CURLUE_OK)
        throw ValueError(fmt::format("'{}' is no name of a mail server.", server.host));

    // The handle gets the addresses of these two locals, so they must outlive the transfer and be
    // detached from it before the constructor returns.
    char reason[CURL_ERROR_SIZE] = "";
    std::exception_ptr interrupt;
    // The options are variadic in C, so each value must have the exact type that libcurl reads,
    // hence 1L and the cast to long. The empty proxy also overrules proxies named in the
    // environment, and a timeout of 120 becomes 120000 ms.
    auto set = [easy = handle_->easy.get()](CURLoption option, auto value) {
        curl_easy_setopt(easy, option, value);
    };
    set(CURLOPT_CURLU, url);
    set(CURLOPT_CONNECT_ONLY, 1L);
    set(CURLOPT_PROXY, "");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(server.timeout * 1000));
    set(CURLOPT_SOCKOPTFUNCTION, &close_in_children);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &look_for_interrupt);
    set(CURLOPT_XFERINFODATA, &interrupt);
    CURLcode code = curl_easy_perform(handle_->easy.get());
    // Comes before the look at the code: an interrupted transfer also ends with an error code and
    // would be reported as a failed connection.
    if (interrupt)
        std::rethrow_exception(interrupt);
    if (code != CURLE_OK)
        throw_unreachable(code, server, reason);
    curl_easy_getinfo(handle_->easy.get(), CURLINFO_ACTIVESOCKET, &socket_);
    set(CURLOPT_ERRORBUFFER, nullptr); // this and what the progress notes live no longer
    set(CURLOPT_NOPROGRESS, 1L);
}

// Defined here because Handle is an incomplete type in the header, and unique_ptr needs the whole
// type to delete it.
ClientSocket::~ClientSocket() = default;

// The size must not be zero, because recv then gives 0 as well, which counts here as the end of
// the connection.
std::size_t ClientSocket::receive(char* data, std::size_t size)
{
    for (;;) {
        ssize_t count = recv(socket_, data, size, MSG_DONTWAIT);
        if (count > 0)
            return static_cast<std::size_t>(count);
        if (count == 0)
            throw MailDisconnectedError(fmt::format("'{}' closed the connection.", server_.host));
        if (errno != EINTR && errno != EAGAIN)
            fail("receive");
        wait_for(POLLIN, "answer");
    }
}

void ClientSocket::send(std::string_view data)
{
    while (!data.empty()) {
        // The system may take just a part, and the rest goes into the next round. Without
        // MSG_NOSIGNAL, a connection closed by the other side would raise SIGPIPE, which ends the
        // process by default, instead of giving EPIPE.
        ssize_t count = ::send(socket_, data.data(), data.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (count >= 0)
            data.remove_prefix(static_cast<std::size_t>(count));
        else if (errno != EINTR && errno != EAGAIN)
            fail("send");
        else
            wait_for(POLLOUT, "take what it was sent");
    }
}

void ClientSocket::wait_for(short event, const char* what) const
{
    for (double end = monotonic_time() + server_.timeout;;) {
        double left = end - monotonic_time();
        if (left <= 0)
            throw MailTimeoutError(
                fmt::format("'{}' did not {} for {} s.", server_.host, what, server_.timeout));
        pollfd waiting{socket_, event, 0};
        // Waits in slices of about a second, so that an interrupt is noticed soon. With 0.4 s left
        // it polls for 401 ms; the added millisecond keeps a tiny rest from becoming a poll that
        // does not wait. An error on the socket also ends the wait, and the next recv or send
        // reports it.
        if (poll(&waiting, 1, static_cast<int>(std::min(left, 1.0) * 1000) + 1) > 0)
            return;
        tarvik_sleep(0);
    }
}

// Reads errno, so nothing that may change it can come between the failed call and this one.
void ClientSocket::fail(const char* what) const
{
    std::string message =
        fmt::format("The connection to '{}' broke ({}: {}).", server_.host, what, std::strerror(errno));
    if (errno == ECONNRESET || errno == EPIPE)
        throw MailDisconnectedError(message);
    throw MailConnectionError(message);
}

}
