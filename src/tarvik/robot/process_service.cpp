/*
 * Starts programs and keeps a record of each, by which they are later checked and ended through
 * their process id. start() adds to the record, check() and terminate() search it, and close()
 * ends what is not to be kept alive and hands the processes to a list that outlives the robot.
 * mutex_ guards the record; release_ended() and the private terminate() don't lock it themselves,
 * so their callers must hold it.
 */
#include "tarvik/robot/process_service.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>
#include <ranges>

namespace tarvik {

namespace {

// Programs whose robot has closed. The system keeps the place of an ended one in its list of processes until
// somebody here asks for its end.
class LeftPrograms
{
public:
    // Ended programs are dropped only here, when the next one comes in.
    void add(std::shared_ptr<const ChildProcess> program)
    {
        std::scoped_lock lock(mutex_);
        std::erase_if(programs_, [](const auto& left) { return !left->is_running(); });
        programs_.push_back(std::move(program));
    }

private:
    std::mutex mutex_;
    std::vector<std::shared_ptr<const ChildProcess>> programs_;
};

}

std::string text_form(const std::vector<MaybeSecret>& arguments)
{
    std::vector<std::string> texts;
    std::ranges::transform(arguments, std::back_inserter(texts), &MaybeSecret::text_form);
    return "[" + join(texts, ", ") + "]";
}

int ProcessService::start(const std::string& program, const std::vector<MaybeSecret>& arguments,
                          bool keep_alive)
{
    logger().debug(fmt::format("Starting process: '{}' with args: '{}'", program, text_form(arguments)));
    std::vector<std::string> plain;
    // The program gets the plain arguments, while this text, which goes into logs and errors,
    // shows a secret only in its masked form: tool --user Secret('********').
    std::string command = program;
    for (const MaybeSecret& argument : arguments) {
        plain.push_back(argument.plain_text());
        command += " " + (argument.is_secret() ? argument.text_form() : argument.plain_text());
    }
    // Started before anything is recorded, so a program that cannot start leaves no entry.
    auto process = std::make_shared<ChildProcess>(ProgramStart{program, std::move(plain)});
    int id = process->id();
    std::scoped_lock lock(mutex_);
    release_ended();
    started_.push_back({std::move(command), id, std::move(process), keep_alive});
    return id;
}

// An ended process takes an open file here and its place in the system's list, until somebody asks for its
// end.
void ProcessService::release_ended()
{
    // Only the process is let go. The entry stays, so terminate() still knows the id and doesn't
    // throw a KeyError for it.
    for (Started& started : started_)
        if (started.process && !started.process->is_running())
            started.process.reset();
}

// An unknown id and a program that is still running both pass without an error.
void ProcessService::check(int process)
{
    std::scoped_lock lock(mutex_);
    for (const Started& started : started_)
        if (started.id == process && started.process && !started.process->is_running() &&
            !started.process->has_succeeded())
            throw RuntimeError(
                fmt::format("The program '{}' has failed: {}. What it wrote stands on the console.",
                            started.command, started.process->ending()));
}

// With the ids 812, 900 and 812 in the record, 812 means the last entry.
void ProcessService::terminate(int process)
{
    std::scoped_lock lock(mutex_);
    // The system gives the number of an ended process to a new one.
    for (const Started& started : started_ | std::views::reverse)
        if (started.id == process)
            return terminate(started);
    throw KeyError(fmt::format("No process with the id {} was started by this robot.", process));
}

void ProcessService::terminate(const Started& started) const
{
    if (!started.process || !started.process->is_running())
        return logger().debug(
            fmt::format("Process: '{}' with id: '{}' already terminated.", started.command, started.id));
    logger().debug(fmt::format("Terminating: '{}' with id: '{}'", started.command, started.id));
    started.process->terminate();
}

void ProcessService::close()
{
    // One list for all robots of this program, as it must live on after each of them.
    static LeftPrograms left;
    std::scoped_lock lock(mutex_);
    for (const Started& started : started_) {
        if (!started.keep_alive)
            terminate(started);
        // Also for those just terminated: that call doesn't wait, so they may still be running.
        if (started.process)
            left.add(started.process);
    }
}

}
