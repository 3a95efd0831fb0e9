#include "tarvik/ipc/helper_program.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/host.h"
#include "tarvik/ipc/child_process.h"
#include "tarvik/logging/context.h"
#include "tarvik/record/record.h"

#include <atomic>
#include <csignal>
#include <fcntl.h>
#include <iostream>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr auto TIME_TO_END = std::chrono::seconds(10); // for an orphan, before it is killed
constexpr std::size_t MAX_FAILURE_TEXT = 1 << 16;

class HelperHost : public Host
{
public:
    explicit HelperHost(ParentProcess& parent) : parent_(parent) {}
    std::string process_name() const override { return parent_.start()["process_name"].as_text(); }
    void report_trouble(const std::string& text) const override { parent_.report_trouble(text); }

    // Ends what works long, once: what has to be done at the end may take its time.
    void sleep(double seconds) const override
    {
        if (seconds == 0 && parent_.wants_end() && !is_interrupted_.exchange(true))
            throw RuntimeError("The robot is closing.");
        Host::sleep(seconds);
    }

private:
    ParentProcess& parent_;
    mutable std::atomic<bool> is_interrupted_ = false;
};

// Tells the parent every second that this process runs, whatever keeps its other threads busy.
//
// An orphan whose work does not let go would stay for ever, with all that it started. (The system's own
// signal for orphans comes when the parent's thread ends, which is too early.)
void stay_with_parent(const ParentProcess& process)
{
    std::thread([&process, parent = static_cast<pid_t>(process.start()["parent"].as_integer())] {
        FileDescriptor end(static_cast<int>(syscall(SYS_pidfd_open, parent, 0)));
        int number = end.number();
        if (end && getppid() == parent)
            while (!wait_readable({&number, 1}, 1))
                process.give_sign_of_life();
        shutdown(HELPER_SOCKET, SHUT_RD);
        std::this_thread::sleep_for(TIME_TO_END);
        kill(0, SIGKILL);
    }).detach();
}

int run(ParentProcess& parent, const std::map<std::string, HelperMode>& modes)
{
    const Value& start = parent.start();
    stay_with_parent(parent);
    set_host(std::make_unique<HelperHost>(parent));
    std::optional<LoggingContext> log;
    try {
        if (start["log_folder"].is_text())
            log.emplace(std::make_shared<TarvikConfig>(
                            from_value<TarvikConfig>(ValueMap{{"logger", start["logging"]}})),
                        start["log_folder"].as_text());
        modes.at(start["mode"].as_text())(parent);
        return 0;
    } catch (const std::exception& error) {
        get_logger("core").exception("Stopped with exception", error);
        parent.report_failure(error);
        return 1;
    }
}

}

ParentProcess::ParentProcess(FileDescriptor socket) : channel_(std::move(socket))
{
    auto start = channel_.receive();
    if (!start)
        throw ConnectionError("The parent process is gone.");
    start_ = *std::move(start);
    sign_of_life_ = SharedEvent(std::move(start_.descriptors.at(SIGN_OF_LIFE)));
}

std::optional<Command> ParentProcess::next_command(std::optional<double> seconds, const SharedEvent& or_event)
{
    std::array watched{channel_.descriptor(), or_event.descriptor()};
    if (!wait_readable(watched, seconds) || !is_readable(channel_.descriptor()))
        return std::nullopt;
    auto message = channel_.receive();
    if (!message)
        return std::nullopt;
    ValueList& content = message->content.as_list();
    return Command{content[0].as_bool(), content[1].as_text(), std::move(content[2].as_list()),
                   std::move(message->descriptors)};
}

void ParentProcess::answer(const Command& command, const Value& result)
{
    if (command.wants_answer)
        channel_.send(ValueList{result});
}

void ParentProcess::answer(const Command& command, const std::exception& error)
{
    if (command.wants_answer)
        channel_.send(ValueList{error_type_of(error).name, error.what()});
}

void ParentProcess::report_failure(const std::exception& error)
{
    FileDescriptor& failure = start_.descriptors.at(FAILURE);
    if (!failure)
        return;
    std::string text = exception_text(error).substr(0, MAX_FAILURE_TEXT);
    send(failure.number(), text.data(), text.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    failure.close();
}

void ParentProcess::report_trouble(const std::string& text)
{
    if (text == trouble_)
        return;
    trouble_ = text;
    std::string message = text + " "; // an empty one would look like the end
    send(start_.descriptors.at(TROUBLES).number(), message.data(), message.size(),
         MSG_NOSIGNAL | MSG_DONTWAIT);
}

int run_helper(const std::map<std::string, HelperMode>& modes)
{
    if (fcntl(HELPER_SOCKET, F_SETFD, FD_CLOEXEC) != 0) {
        std::cerr << "This program is a part of tarvik, which starts it by itself.\n";
        return 2;
    }
    std::signal(SIGPIPE, SIG_IGN); // the robot works on when nobody reads its console any more
    try {
        static ParentProcess parent{FileDescriptor(HELPER_SOCKET)}; // threads use it until the very end
        return run(parent, modes);
    } catch (const ConnectionError&) {
        return 1; // the parent ended before it said what to do
    }
}

}
