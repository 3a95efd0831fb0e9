/*
 * Binds a socket to port 0, for which the system picks a free port, and asks back which one that
 * was. The socket stays open but never listens, which leaves listening to the server.
 */
#include "tarvik/ipc/free_port.h"

#include <netinet/in.h>
#include <sys/socket.h>

namespace tarvik {

FreePort::FreePort()
    : socket_(checked(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), "Looking for a free port"))
{
    int yes = 1;
    sockaddr_in address{.sin_family = AF_INET};
    socklen_t size = sizeof address;
    auto* any_kind = reinterpret_cast<sockaddr*>(&address);
    checked(setsockopt(socket_.number(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes),
            "Looking for a free port");
    checked(bind(socket_.number(), any_kind, size), "Looking for a free port");
    checked(getsockname(socket_.number(), any_kind, &size), "Looking for a free port");
    number_ = ntohs(address.sin_port);
}

}
