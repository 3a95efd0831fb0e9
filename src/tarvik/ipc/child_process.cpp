/*
 * Starts programs with posix_spawnp and watches each one through a pidfd, a descriptor that
 * becomes readable when the process ends. The constructor spawns first and then opens the pidfd
 * for the new number. Whoever asks about the end, by ending() or has_succeeded(), goes through
 * wait(), which collects the exit status once, under the mutex, and keeps it for later callers.
 * Until the status is collected the number cannot pass to another process, and the clean-up of a
 * helper's group relies on this.
 */
#include "tarvik/ipc/child_process.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <string_view>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <system_error>
#include <unistd.h>

namespace tarvik {

namespace {

// The pointers lead into `texts`, which must outlive the list and stay unchanged; the null at the
// end is how the system finds the end.
std::vector<char*> argument_list(std::vector<std::string>& texts)
{
    std::vector<char*> list;
    for (std::string& text : texts)
        list.push_back(text.data());
    list.push_back(nullptr);
    return list;
}

// Each name once: of two, some programs take the first and some the last.
std::vector<std::string> environment_with(const std::vector<std::string>& variables)
{
    std::vector<std::string> all = variables;
    for (char** variable = environ; *variable; ++variable) {
        std::string_view own = *variable;
        // The equals sign belongs to the name, so that a given PATH=... replaces PATH but leaves
        // PATHEXT alone.
        std::string_view name = own.substr(0, own.find('=') + 1);
        if (std::ranges::none_of(variables,
                                 [&](const std::string& given) { return given.starts_with(name); }))
            all.emplace_back(own);
    }
    return all;
}

int spawn(const ProgramStart& start)
{
    std::vector<std::string> texts{start.title.empty() ? start.program : start.title};
    texts.insert(texts.end(), start.arguments.begin(), start.arguments.end());
    std::vector<char*> arguments = argument_list(texts);
    std::vector<std::string> environment_texts = environment_with(start.variables);
    std::vector<char*> environment = argument_list(environment_texts);
    bool is_helper = start.helper_socket >= 0;

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The actions run in the child in this order. The socket has to be at its fixed number before
    // closefrom closes the rest: from 4 up for a helper, from 3 up otherwise.
    if (is_helper) {
        posix_spawn_file_actions_adddup2(&files, start.helper_socket, HELPER_SOCKET);
        posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    }
    if (start.is_silent)
        for (int output : {STDOUT_FILENO, STDERR_FILENO})
            posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
    if (!start.folder.empty())
        posix_spawn_file_actions_addchdir_np(&files, start.folder.c_str());
    posix_spawn_file_actions_addclosefrom_np(&files, is_helper ? HELPER_SOCKET + 1 : STDERR_FILENO + 1);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // With no group number set, SETPGROUP makes the child the leader of a group numbered like
    // itself, which kill(-id_) below relies on.
    posix_spawnattr_setflags(
        &attributes, static_cast<short>(POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF |
                                        (is_helper || start.leads_group ? POSIX_SPAWN_SETPGROUP : 0)));
    sigset_t none, all; // what the host changed in its own treatment of signals is no affair of the child's
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setsigdefault(&attributes, &all);

    int id = 0;
    // posix_spawnp returns the error number instead of setting errno.
    int error =
        posix_spawnp(&id, start.program.c_str(), &files, &attributes, arguments.data(), environment.data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error == 0)
        return id;
    std::string message =
        fmt::format("'{}' cannot be started: {}", start.program, std::generic_category().message(error));
    if (error == ENOENT)
        throw FileNotFoundError(message);
    throw OSError(message);
}

// Can be read once the process has ended.
FileDescriptor watch(int process)
{
    try {
        return FileDescriptor(
            checked(static_cast<int>(syscall(SYS_pidfd_open, process, 0)), "Watching a new process"));
    } catch (const OSError&) {
        kill(process, SIGKILL); // nobody would know of it
        waitpid(process, nullptr, 0);
        throw;
    }
}

std::string describe(const siginfo_t& end)
{
    if (end.si_code == CLD_EXITED)
        return fmt::format("it ended with exit status {}", end.si_status);
    return fmt::format("it was ended by signal {} ({})", end.si_status, strsignal(end.si_status));
}

}

ChildProcess::ChildProcess(const ProgramStart& start)
    : id_(spawn(start)), is_helper_(start.helper_socket >= 0), end_(watch(id_))
{
}

bool ChildProcess::wait(std::optional<double> seconds) const
{
    // No lock is held during the wait, so several threads can wait at once; the first to get the
    // lock collects the end, and the others find ending_ filled.
    int end = end_.number();
    if (!wait_readable({&end, 1}, seconds))
        return false;
    std::lock_guard lock(mutex_);
    if (!ending_.empty())
        return true;
    // The process keeps its number until its end is collected, so the number still means its group here.
    siginfo_t info{};
    if (waitid(P_PID, static_cast<id_t>(id_), &info, WEXITED | WNOWAIT) != 0) {
        ending_ = "it ended"; // the host collects the ends of all processes itself
        return true;
    }
    // A helper that crashed or failed takes its whole group with it; after exit status 0 the group
    // is left alone.
    if (is_helper_ && (info.si_code != CLD_EXITED || info.si_status != 0))
        ::kill(-id_, SIGKILL);
    // Without WNOWAIT this collects the end, and the number is free for a new process from here
    // on.
    waitid(P_PID, static_cast<id_t>(id_), &info, WEXITED);
    ending_ = describe(info);
    has_succeeded_ = info.si_code == CLD_EXITED && info.si_status == 0;
    return true;
}

std::string ChildProcess::ending() const
{
    // is_running() is a wait(0), which fills ending_ before it is read here.
    if (is_running())
        return {};
    std::lock_guard lock(mutex_);
    return ending_;
}

bool ChildProcess::has_succeeded() const
{
    if (is_running())
        return false;
    std::lock_guard lock(mutex_);
    return has_succeeded_;
}

void ChildProcess::terminate() const
{
    // The pidfd means this very process even after its number went to another one, so a late
    // signal reaches nobody else.
    syscall(SYS_pidfd_send_signal, end_.number(), SIGTERM, nullptr, 0);
}

void ChildProcess::kill() const
{
    syscall(SYS_pidfd_send_signal, end_.number(), SIGKILL, nullptr, 0);
}

void run_program(const ProgramStart& start)
{
    const ChildProcess process(start);
    process.wait({});
    check_success(process, start);
}

void check_success(const ChildProcess& ended, const ProgramStart& start)
{
    if (!ended.has_succeeded())
        throw RuntimeError(fmt::format("The command '{} {}' failed: {}.", start.program,
                                       fmt::join(start.arguments, " "), ended.ending()));
}

}
