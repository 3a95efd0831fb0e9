#pragma once

#include "tarvik/ipc/file_descriptor.h"

#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

constexpr int HELPER_SOCKET = 3; // how a helper process speaks with its parent

struct ProgramStart
{
    std::string program; // without a folder: looked for where the system looks
    std::vector<std::string> arguments;
    std::string title; // in the system's list of processes; empty = the program
    // Becomes the HELPER_SOCKET of a helper process. Such a process gets a group of its own, so that nothing
    // it started outlives its violent end.
    int helper_socket = -1;
    std::vector<std::string> variables; // "NAME=value", added to this process's environment
    bool is_silent = false;             // what it prints is dropped
    bool leads_group = false;           // it and what it starts can be killed together
};

// A program that was started here, without a shell.
class ChildProcess
{
public:
    explicit ChildProcess(const ProgramStart& start); // throws FileNotFoundError, OSError

    int id() const { return id_; }
    bool wait(std::optional<double> seconds) const; // for its end; whether it came
    bool is_running() const { return !wait(0); }
    int end_descriptor() const { return end_.number(); } // can be read once the process has ended

    void terminate() const; // asks politely
    void kill() const;

    std::string ending() const; // "it ended with exit status 1"; empty while it runs

private:
    int id_ = 0;
    bool is_helper_;
    FileDescriptor end_;
    mutable std::mutex mutex_; // guards the ending
    mutable std::string ending_;
};

}
