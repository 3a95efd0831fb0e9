#include "tarvik/ipc/free_port.h"

#include "tarvik/ipc/file_descriptor.h"

#include <netinet/in.h>
#include <sys/socket.h>

namespace tarvik {

int free_port()
{
    FileDescriptor socket(
        checked(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), "Looking for a free port"));
    sockaddr_in address{.sin_family = AF_INET};
    socklen_t size = sizeof address;
    auto* any_kind = reinterpret_cast<sockaddr*>(&address);
    checked(bind(socket.number(), any_kind, size), "Looking for a free port");
    checked(getsockname(socket.number(), any_kind, &size), "Looking for a free port");
    return ntohs(address.sin_port);
}

}
