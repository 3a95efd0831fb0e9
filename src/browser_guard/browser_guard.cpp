// Browsers and their drivers do what they are told by whoever reaches their port, and every user of a machine
// reaches all ports on it. They ask the system for the next connection through `accept`; this module, which
// the robot has loaded into them, takes its place and drops what comes from other users.

#include <arpa/inet.h>
#include <cerrno>
#include <cstdio>
#include <initializer_list>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

struct Ports
{
    unsigned theirs = 0, ours = 0;
};

// Whether the address is one within this machine.
bool read_port(const sockaddr_storage& address, unsigned& port)
{
    if (address.ss_family == AF_INET) {
        auto& own = reinterpret_cast<const sockaddr_in&>(address);
        port = ntohs(own.sin_port);
        return ntohl(own.sin_addr.s_addr) >> 24 == IN_LOOPBACKNET;
    }
    auto& own = reinterpret_cast<const sockaddr_in6&>(address);
    port = ntohs(own.sin6_port);
    return address.ss_family == AF_INET6 &&
           (IN6_IS_ADDR_LOOPBACK(&own.sin6_addr) ||
            (IN6_IS_ADDR_V4MAPPED(&own.sin6_addr) && own.sin6_addr.s6_addr[12] == IN_LOOPBACKNET));
}

enum class Owner
{
    allowed,
    other,
    missing,
    unknown // nobody may read the table
};

// Looks into the system's table of connections. One whose other end was closed belongs to nobody there.
Owner find_owner(const char* table, const Ports& ports)
{
    std::FILE* file = std::fopen(table, "re");
    if (!file)
        return Owner::unknown;
    Owner owner = Owner::missing;
    char line[512];
    while (owner == Owner::missing && std::fgets(line, sizeof line, file)) {
        unsigned from = 0, to = 0, user = 0;
        unsigned long inode = 0;
        if (std::sscanf(line, " %*d: %*[0-9A-Fa-f]:%x %*[0-9A-Fa-f]:%x %*x %*x:%*x %*x:%*x %*x %u %*d %lu",
                        &from, &to, &user, &inode) == 4 &&
            from == ports.theirs && to == ports.ours)
            owner = inode != 0 && (user == geteuid() || user == 0) ? Owner::allowed : Owner::other;
    }
    std::fclose(file);
    return owner;
}

bool may_talk(const Ports& ports)
{
    constexpr int TRIES = 3; // a busy table may be read with gaps
    for (int i = 0; i < TRIES; ++i)
        for (const char* table : {"/proc/net/tcp", "/proc/net/tcp6"})
            if (const Owner owner = find_owner(table, ports); owner != Owner::missing)
                return owner != Owner::other;
    return false;
}

bool is_welcome(int connection)
{
    sockaddr_storage theirs{}, ours{};
    socklen_t size = sizeof theirs, own_size = sizeof ours;
    if (getsockname(connection, reinterpret_cast<sockaddr*>(&ours), &own_size) != 0 ||
        (ours.ss_family != AF_INET && ours.ss_family != AF_INET6))
        return true;
    if (getpeername(connection, reinterpret_cast<sockaddr*>(&theirs), &size) != 0)
        return false; // gone already, but what it has sent would still be read
    Ports ports;
    return !read_port(theirs, ports.theirs) || !read_port(ours, ports.ours) || may_talk(ports);
}

int next_connection(int socket, sockaddr* address, socklen_t* size, int flags)
{
    const int connection = static_cast<int>(syscall(SYS_accept4, socket, address, size, flags));
    if (connection < 0)
        return connection;
    const int error = errno;
    const bool is_dropped = !is_welcome(connection);
    if (is_dropped)
        close(connection);
    errno = is_dropped ? ECONNABORTED : error; // servers wait for the next one then
    return is_dropped ? -1 : connection;
}

}

extern "C" __attribute__((visibility("default"))) int accept(int socket, sockaddr* address, socklen_t* size)
{
    return next_connection(socket, address, size, 0);
}

extern "C" __attribute__((visibility("default"))) int accept4(int socket, sockaddr* address, socklen_t* size,
                                                              int flags)
{
    return next_connection(socket, address, size, flags);
}
