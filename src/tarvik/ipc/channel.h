#pragma once

#include "tarvik/ipc/file_descriptor.h"
#include "tarvik/record/value.h"

#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct Message
{
    Value content;
    std::vector<FileDescriptor> descriptors; // open files and memory that the sender shares
};

// One end of a connection between two processes of a run.
class Channel
{
public:
    // `while_waiting` is called several times a second while the other side is to take or to finish a
    // message. It throws when that is not to be expected any more; the connection is of no use then.
    explicit Channel(FileDescriptor socket, std::function<void()> while_waiting = {})
        : socket_(std::move(socket)), while_waiting_(std::move(while_waiting))
    {
    }

    // Any thread may send. ConnectionError when the other side is gone.
    void send(const Value& content, const std::vector<int>& descriptors = {});
    // Waits for a whole message; nothing when the other side has ended the connection. One thread at a time.
    std::optional<Message> receive();

    void end();            // the other side receives what was sent, and then the end
    bool is_ended() const; // by the other side, even if messages are left
    int descriptor() const { return socket_.number(); }

private:
    bool receive(std::string& bytes, std::vector<FileDescriptor>* descriptors = nullptr);
    void wait_for(short event) const;

    const FileDescriptor socket_;
    const std::function<void()> while_waiting_;
    std::mutex sending_;
};

std::pair<FileDescriptor, FileDescriptor> connected_sockets(int type);

}
