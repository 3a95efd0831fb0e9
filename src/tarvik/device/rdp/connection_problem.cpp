/*
 * Turns a failed FreeRDP connection into a message and a hint whether another try may succeed. The
 * causes are tested in a fixed order: a missing address, an error about the user, the network, the
 * kind of encryption, a hang-up during the logon, and last FreeRDP's own words. The network is
 * tested by a fresh TCP connection, whose errno value network_problem translates into text. The
 * first cause that fits wins, so moving a test changes which message appears.
 */
#include "tarvik/device/rdp/connection_problem.h"

#include "tarvik/ipc/file_descriptor.h"

#include <algorithm>
#include <cerrno>
#include <fmt/format.h>
#include <freerdp/error.h>
#include <freerdp/freerdp.h>
#include <memory>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>

namespace tarvik {

namespace {

constexpr int PATIENCE = 1000;            // milliseconds
// A bit within SelectedProtocol, so it is tested with & and not by equality.
constexpr UINT32 USER_BEFORE_SESSION = 2; // the negotiated protocol asks for the user first (CredSSP)

bool is_about_credentials(UINT32 error)
{
    constexpr UINT32 ERRORS[] = {
        FREERDP_ERROR_AUTHENTICATION_FAILED,
        FREERDP_ERROR_INSUFFICIENT_PRIVILEGES,
        FREERDP_ERROR_CONNECT_PASSWORD_EXPIRED,
        FREERDP_ERROR_CONNECT_PASSWORD_MUST_CHANGE,
        FREERDP_ERROR_CONNECT_PASSWORD_CERTAINLY_EXPIRED,
        FREERDP_ERROR_CONNECT_ACCOUNT_DISABLED,
        FREERDP_ERROR_CONNECT_CLIENT_REVOKED,
        FREERDP_ERROR_CONNECT_LOGON_FAILURE,
        FREERDP_ERROR_CONNECT_WRONG_PASSWORD,
        FREERDP_ERROR_CONNECT_ACCESS_DENIED,
        FREERDP_ERROR_CONNECT_ACCOUNT_RESTRICTION,
        FREERDP_ERROR_CONNECT_ACCOUNT_LOCKED_OUT,
        FREERDP_ERROR_CONNECT_ACCOUNT_EXPIRED,
        FREERDP_ERROR_CONNECT_LOGON_TYPE_NOT_GRANTED,
        FREERDP_ERROR_CONNECT_NO_OR_MISSING_CREDENTIALS,
    };
    return std::ranges::find(ERRORS, error) != std::end(ERRORS);
}

// FreeRDP forgets the system's reason, so it is asked for again: 0 when the server can be reached.
int reason_of_network(const char* host, UINT32 port)
{
    addrinfo* found = nullptr;
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM;
    // The resolver has error codes of its own, not errno values. Each failure becomes ENOENT,
    // which network_problem reads as an unknown host.
    if (getaddrinfo(host, std::to_string(port).c_str(), &hints, &found) != 0)
        return ENOENT;
    std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> address(found, freeaddrinfo);
    // Non-blocking, so that connect returns at once and poll can limit the wait to PATIENCE. Only
    // the first address found is tried.
    FileDescriptor connection(
        socket(address->ai_family, address->ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (connect(connection.number(), address->ai_addr, address->ai_addrlen) == 0)
        return 0;
    // EINPROGRESS is the normal answer of a non-blocking connect; other values are already the
    // reason.
    if (errno != EINPROGRESS)
        return errno;
    pollfd waiting{.fd = connection.number(), .events = POLLOUT, .revents = 0};
    if (poll(&waiting, 1, PATIENCE) <= 0)
        return ETIMEDOUT;
    int reason = 0;
    socklen_t size = sizeof reason;
    // A writable socket only says that the attempt has ended. SO_ERROR tells how: 0 for a
    // connection, or for example ECONNREFUSED.
    getsockopt(connection.number(), SOL_SOCKET, SO_ERROR, &reason, &size);
    return reason;
}

// Empty when the port accepts a connection, so that the caller looks for the cause elsewhere.
std::string network_problem(const char* host, UINT32 port)
{
    switch (reason_of_network(host, port)) {
    case 0:
        return "";
    case ENOENT:
        return fmt::format("Host not found: {}", host);
    case ECONNREFUSED:
        return fmt::format("{}:{} refused the connection. Is the remote desktop switched on there?", host,
                           port);
    case ETIMEDOUT:
        return fmt::format("The connection to {}:{} timed out", host, port);
    default:
        return fmt::format("{}:{} is unreachable from here", host, port);
    }
}

}

ConnectionProblem connection_problem(rdp_freerdp& instance)
{
    const char* host = instance.settings->ServerHostname;
    if (!host || !*host)
        return {"The address of the remote desktop is missing"};
    UINT32 error = freerdp_get_last_error(instance.context);
    // Comes before the network probe, because an error about the user already explains the
    // failure. may_pass stays false here: the same username and password would be refused again.
    if (is_about_credentials(error))
        return {fmt::format("{} does not accept the username and password: {}", host,
                            freerdp_get_last_error_string(error))};
    // Behind a gateway the server need not be reachable from this machine, so a direct probe would
    // prove nothing.
    if (!instance.settings->GatewayEnabled)
        if (std::string problem = network_problem(host, instance.settings->ServerPort); !problem.empty())
            return {problem, true};
    // The advice to allow the older encryption makes sense only while it is off, as apply_options
    // leaves it by default.
    if (error == FREERDP_ERROR_SECURITY_NEGO_CONNECT_FAILED && !instance.settings->RdpSecurity)
        return {
            fmt::format(
                "{} does not offer a connection with a certificate. If it knows only the older encryption "
                "and you trust the way there, give the robot the extra option /sec:rdp.",
                host),
            true};
    // Servers that do not say why they refuse a user just hang up.
    bool has_asked_for_user = instance.settings->SelectedProtocol & USER_BEFORE_SESSION;
    // Both signs are needed: a transport failure without the early logon says nothing about the
    // user and falls through to the general message, with may_pass true.
    if (has_asked_for_user && error == FREERDP_ERROR_CONNECT_TRANSPORT_FAILED)
        return {
            fmt::format("{} ended the connection during the logon. Check the username and password.", host)};
    return {fmt::format("The connection to {} failed: {}", host, freerdp_get_last_error_string(error)), true};
}

}
