#pragma once

#include "tarvik/config/logging_config.h"
#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/child_process.h"
#include "tarvik/ipc/shared_event.h"

#include <atomic>
#include <filesystem>

namespace tarvik {

struct HelperStart
{
    std::string mode;                                // which part of the helper program runs
    std::string name;                                // "Runner", for messages
    std::string title;                               // in the system's list of processes
    std::string process_name;                        // in logs
    std::optional<std::filesystem::path> log_folder; // of the run, where there is a log
    LoggingConfig logging;
    Value settings;          // anything, secrets too: it goes over the connection
    std::vector<int> shared; // events and memory for the process
};

// A process that runs the helper program tarvik-child, and the connection to it. Its failure or death ends
// every wait here with an error. It sends a sign of life every second; when none came for half a minute it is
// killed.
class Helper
{
public:
    explicit Helper(const HelperStart& start);
    ~Helper();
    Helper(const Helper&) = delete;
    Helper& operator=(const Helper&) = delete;

    // One command, one answer. An error of the helper is thrown here with its type; TimeoutError when the
    // answer does not come in so many seconds. It then belongs to nobody, and the helper may still be at
    // work.
    Value call(std::string_view name, const ValueList& arguments = {}, const std::vector<int>& shared = {},
               std::optional<double> timeout = {});
    void tell(std::string_view name, const ValueList& arguments = {}); // nobody answers

    // Whether the event came in time. ChildProcessRunnerError when the helper has failed or died.
    bool wait(const SharedEvent& event, std::optional<double> timeout) const;
    void check() const;
    std::string failure() const;                              // why it ended by itself, if it could tell
    std::string trouble() const;                              // why it does not get on, if it told
    std::string ending() const { return process_->ending(); } // "it ended with exit status 1", or empty

    // Asks the process to end; whether it did so in time. Otherwise it is killed.
    bool stop(double timeout);

private:
    bool wait_for(int descriptor, std::optional<double> timeout) const;
    void check_signs_of_life() const;
    double silence() const; // seconds since the last sign of life
    void send(const Value& message, const std::vector<int>& shared = {});
    Value take_answer(std::optional<double> timeout = {});

    const std::string name_;
    std::unique_ptr<Channel> channel_;
    FileDescriptor failure_;  // carries one message, the reason why the helper ends; nobody takes it out
    FileDescriptor troubles_; // the last message counts
    SharedEvent sign_of_life_;
    std::unique_ptr<ChildProcess> process_;
    std::mutex calling_;
    int unanswered_ = 0; // calls, also those whose wait was interrupted

    mutable std::mutex watching_; // guards what follows
    mutable std::string trouble_;
    mutable double last_sign_ = 0, last_look_ = 0; // times
    mutable bool is_given_up_ = false;
};

// Tests run a helper program of their own.
void set_helper_program(std::filesystem::path program);

}
