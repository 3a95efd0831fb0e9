#pragma once

#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/shared_event.h"

#include <functional>
#include <map>

namespace tarvik {

struct Command
{
    bool wants_answer = false;
    std::string name;
    ValueList arguments;
    std::vector<FileDescriptor> shared;
};

// The other side of a Helper, in the helper process.
class ParentProcess
{
public:
    explicit ParentProcess(FileDescriptor socket); // waits for the start message

    const Value& start() const { return start_.content; }
    const Value& settings() const { return start()["settings"]; }
    FileDescriptor take_shared(std::size_t index) { return std::move(start_.descriptors.at(index + OWN)); }

    bool wants_end() const { return channel_.is_ended(); } // it asked for the end of this process, or is gone
    // Waits so long (nothing = without limit), or until the event is set.
    std::optional<Command> next_command(std::optional<double> seconds, const SharedEvent& or_event);
    void answer(const Command& command, const Value& result);
    void answer(const Command& command, const std::exception& error);

    // Ends the parent's waits with this reason. The first reason counts.
    void report_failure(const std::exception& error);
    void report_trouble(const std::string& text); // why nothing goes on; empty = it does
    void give_sign_of_life() const { sign_of_life_.set(); }

private:
    enum Shared : std::size_t // what every helper gets before its own
    {
        FAILURE,
        TROUBLES,
        SIGN_OF_LIFE,
        OWN
    };

    Channel channel_;
    Message start_;
    SharedEvent sign_of_life_;
    std::string trouble_;
};

using HelperMode = std::function<void(ParentProcess& parent)>;

// The whole life of a helper process; the result is its exit status.
int run_helper(const std::map<std::string, HelperMode>& modes);

}
