#pragma once

#include <optional>
#include <span>
#include <utility>

namespace tarvik {

// Owns an open file, socket or other descriptor of the system.
class FileDescriptor
{
public:
    FileDescriptor() = default;
    explicit FileDescriptor(int number) : number_(number) {}
    ~FileDescriptor() { close(); }
    FileDescriptor(FileDescriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
    FileDescriptor& operator=(FileDescriptor&& other) noexcept
    {
        std::swap(number_, other.number_);
        return *this;
    }

    int number() const { return number_; }
    explicit operator bool() const { return number_ >= 0; }
    void close();

private:
    int number_ = -1;
};

// The result of a system call; OSError with the system's reason when it failed.
int checked(int result, const char* action);

// Waits until one of them can be read or was hung up, at most so many seconds, without limit for nothing.
bool wait_readable(std::span<const int> descriptors, std::optional<double> seconds);
inline bool is_readable(int descriptor)
{
    return wait_readable({&descriptor, 1}, 0);
}

}
