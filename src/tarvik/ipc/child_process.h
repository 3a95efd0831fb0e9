#pragma once

#include "tarvik/ipc/file_descriptor.h"

#include <filesystem>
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
    std::filesystem::path folder;       // that it starts in; empty = this process's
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
    bool has_succeeded() const; // it has ended, with exit status 0

private:
    int id_ = 0;
    bool is_helper_;
    FileDescriptor end_;
    mutable std::mutex mutex_; // guards the ending
    mutable std::string ending_;
    mutable bool has_succeeded_ = false;
};

// Runs a program to its end. Throws RuntimeError, with the whole command, where it does not succeed.
void run_program(const ProgramStart& start);
void check_success(const ChildProcess& ended, const ProgramStart& start); // the same afterwards

}
