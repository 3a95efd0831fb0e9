#pragma once

#include "tarvik/ipc/file_descriptor.h"
#include "tarvik/record/value.h"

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
    explicit Channel(FileDescriptor socket) : socket_(std::move(socket)) {}

    // Any thread may send. ConnectionError when the other side is gone.
    void send(const Value& content, const std::vector<int>& descriptors = {});
    // Waits for a whole message; nothing when the other side has ended the connection. One thread at a time.
    std::optional<Message> receive();

    void end();            // the other side receives what was sent, and then the end
    bool is_ended() const; // by the other side, even if messages are left
    int descriptor() const { return socket_.number(); }

private:
    bool receive(std::string& bytes, std::vector<FileDescriptor>* descriptors = nullptr);

    const FileDescriptor socket_;
    std::mutex sending_;
};

std::pair<FileDescriptor, FileDescriptor> connected_sockets(int type);

}
