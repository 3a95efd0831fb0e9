/*
 * Carries values and open file descriptors between processes over a Unix socket. A message is its
 * length followed by its encoded content, and the descriptors travel with its first bytes. `send`
 * and `receive` never block in the socket call itself: they go through `wait_for`, which lets a
 * callback run meanwhile. The end of the connection is an empty result for the receiver, and other
 * failures are thrown as ConnectionError.
 */
#include "tarvik/ipc/channel.h"

#include "tarvik/base/errors.h"
#include "tarvik/ipc/wire.h"

#include <cerrno>
#include <cstring>
#include <poll.h>
#include <sys/socket.h>
#include <system_error>

namespace tarvik {

namespace {

// The room in a Packet's control buffer, and so the limit for one message.
constexpr std::size_t MAX_DESCRIPTORS = 16;

// `header` points to `part` in the same object, so a copy would still refer to the original.
struct Packet // what sendmsg and recvmsg want
{
    Packet(char* bytes, std::size_t size) : part{bytes, size}
    {
        header.msg_iov = &part;
        header.msg_iovlen = 1;
    }

    iovec part;
    msghdr header{};
    alignas(cmsghdr) char control[CMSG_SPACE(MAX_DESCRIPTORS * sizeof(int))] = {};
};

void attach(Packet& packet, const std::vector<int>& descriptors)
{
    std::size_t size = descriptors.size() * sizeof(int);
    packet.header.msg_control = packet.control;
    packet.header.msg_controllen = CMSG_SPACE(size);
    cmsghdr* control = CMSG_FIRSTHDR(&packet.header);
    control->cmsg_level = SOL_SOCKET;
    control->cmsg_type = SCM_RIGHTS;
    control->cmsg_len = CMSG_LEN(size);
    std::memcpy(CMSG_DATA(control), descriptors.data(), size);
}

void detach(Packet& packet, std::vector<FileDescriptor>& descriptors)
{
    for (cmsghdr* control = CMSG_FIRSTHDR(&packet.header); control;
         control = CMSG_NXTHDR(&packet.header, control))
        if (control->cmsg_level == SOL_SOCKET && control->cmsg_type == SCM_RIGHTS)
            for (std::size_t at = 0; at < control->cmsg_len - CMSG_LEN(0); at += sizeof(int)) {
                int descriptor;
                // Copied by bytes, as the data need not be aligned for an int.
                std::memcpy(&descriptor, CMSG_DATA(control) + at, sizeof descriptor);
                // The received number is owned from here on and gets closed with its
                // FileDescriptor.
                descriptors.emplace_back(descriptor);
            }
}

[[noreturn]] void lost()
{
    throw ConnectionError("The connection to another process is lost: " +
                          std::generic_category().message(errno));
}

}

std::pair<FileDescriptor, FileDescriptor> connected_sockets(int type)
{
    int ends[2];
    checked(socketpair(AF_UNIX, type | SOCK_CLOEXEC, 0, ends), "Connecting two processes");
    return {FileDescriptor(ends[0]), FileDescriptor(ends[1])};
}

void Channel::send(const Value& content, const std::vector<int>& descriptors)
{
    // Leaves room for the length in front, which counts the content alone. It is in the machine's
    // own format, as both ends run on the same one.
    std::string bytes(sizeof(std::size_t), '\0');
    bytes += to_wire(content);
    std::size_t size = bytes.size() - sizeof size;
    std::memcpy(bytes.data(), &size, sizeof size);

    // Held for the whole message, because a partial write would otherwise let another thread's
    // bytes in between.
    std::lock_guard lock(sending_);
    for (std::size_t sent = 0; sent < bytes.size();) {
        Packet packet(bytes.data() + sent, bytes.size() - sent);
        // Only until the first bytes are through; attaching them again would deliver the
        // descriptors twice.
        if (sent == 0 && !descriptors.empty())
            attach(packet, descriptors);
        // MSG_NOSIGNAL turns a closed peer into an error instead of a SIGPIPE that could end the
        // process.
        ssize_t count = sendmsg(socket_.number(), &packet.header, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count >= 0)
            sent += static_cast<std::size_t>(count);
        else if (errno == EAGAIN)
            wait_for(POLLOUT);
        else if (errno != EINTR)
            lost();
    }
}

std::optional<Message> Channel::receive()
{
    std::string head(sizeof(std::size_t), '\0');
    Message message;
    if (!receive(head, &message.descriptors))
        return std::nullopt;
    std::size_t size;
    std::memcpy(&size, head.data(), sizeof size);
    std::string bytes(size, '\0');
    // An end in the middle of a message is reported like one between messages, and descriptors
    // already received are closed with `message`.
    if (!receive(bytes))
        return std::nullopt;
    message.content = from_wire(bytes);
    return message;
}

bool Channel::receive(std::string& bytes, std::vector<FileDescriptor>* descriptors)
{
    for (std::size_t received = 0; received < bytes.size();) {
        Packet packet(bytes.data() + received, bytes.size() - received);
        packet.header.msg_control = packet.control;
        packet.header.msg_controllen = sizeof packet.control;
        ssize_t count = recvmsg(socket_.number(), &packet.header, MSG_CMSG_CLOEXEC | MSG_DONTWAIT);
        // Zero bytes mean that the peer has closed its side; a reset counts as the same.
        if (count == 0 || (count < 0 && errno == ECONNRESET))
            return false;
        if (count > 0) {
            received += static_cast<std::size_t>(count);
            if (descriptors)
                detach(packet, *descriptors);
        } else if (errno == EAGAIN) {
            wait_for(POLLIN);
        } else if (errno != EINTR) {
            lost();
        }
    }
    return true;
}

void Channel::wait_for(short event) const
{
    constexpr int SLICE = 100; // milliseconds
    pollfd polled{socket_.number(), event, 0};
    // Only a timeout gives 0, and without a callback there is none. Errors and signals just
    // return, and the caller's next attempt finds out the state. During `send` the callback runs
    // with `sending_` locked.
    if (poll(&polled, 1, while_waiting_ ? SLICE : -1) == 0)
        while_waiting_();
}

void Channel::end()
{
    // Closes only the sending direction; messages from the peer can still be received.
    shutdown(socket_.number(), SHUT_WR);
}

bool Channel::is_ended() const
{
    pollfd polled{socket_.number(), POLLRDHUP, 0};
    // Asks without waiting. It can be true while messages that have arrived are still unread.
    return poll(&polled, 1, 0) > 0;
}

}
