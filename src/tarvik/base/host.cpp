/*
 * Holds the current Host, the default behaviour of one, and the list of actions to run when the
 * process ends. Callers reach the host through host(), and set_host swaps it. at_exit first
 * arranges for run_exit_actions to be called and then stores the action. The list and the host are
 * never destroyed, so they can still be used during static destruction.
 */
#include "tarvik/base/host.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <mutex>
#include <thread>
#include <unistd.h>
#include <utility>
#include <vector>

namespace tarvik {

namespace {

std::mutex exit_mutex;

std::vector<std::function<void()>>& exit_actions()
{
    static auto* actions = new std::vector<std::function<void()>>; // outlives static destruction
    return *actions;
}

void run_exit_actions()
{
    // Each action leaves the list before it runs, and runs without the lock. So it may register
    // another, which this loop then picks up, and a second call of this function repeats nothing.
    for (;;) {
        std::function<void()> action;
        {
            std::lock_guard lock(exit_mutex);
            if (exit_actions().empty())
                return;
            action = std::move(exit_actions().back());
            exit_actions().pop_back();
        }
        try {
            action();
        } catch (const std::exception& error) {
            // A failing action does not keep the remaining ones from running.
            std::cerr << "Error while the process ends: " << error.what() << std::endl;
        }
    }
}

// The main thread's own objects go first when a process exits, static ones later. The actions need those.
struct MainThreadEnd
{
    ~MainThreadEnd() { run_exit_actions(); }
};

void run_at_exit()
{
    // On Linux the thread id equals the process id only in the main thread. In another thread the
    // thread_local object would run the actions as soon as that thread ends.
    if (::gettid() == ::getpid()) {
        static thread_local MainThreadEnd end;
        (void)end;
    }
    // The static makes this register once. After a normal end of the main thread it usually finds
    // the list already empty.
    static const int registered = std::atexit(run_exit_actions); // when another thread ends the process
    (void)registered;
}

std::unique_ptr<Host>& current()
{
    static auto* host = new std::unique_ptr<Host>(std::make_unique<Host>());
    return *host;
}

}

std::string Host::script_name() const
{
    std::error_code error;
    // On Linux this link leads to the running program's file. If it cannot be read, the path and
    // so the name are empty.
    return std::filesystem::read_symlink("/proc/self/exe", error).filename().string();
}

std::string Host::process_name() const
{
    return "MainProcess";
}

std::string Host::interpreter_version() const
{
    return {};
}

void Host::warn(WarningKind kind, const std::string& message) const
{
    std::cerr << (kind == WarningKind::deprecation ? "DeprecationWarning: " : "Warning: ") << message
              << std::endl;
}

void Host::at_exit(std::function<void()> action) const
{
    run_at_exit();
    std::lock_guard lock(exit_mutex);
    exit_actions().push_back(std::move(action));
}

void Host::sleep(double seconds) const
{
    if (seconds > 0)
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

Host& host()
{
    return *current();
}

// The new host must not be null, since host() dereferences it. References from host() last only as
// long as the returned former host is kept.
std::unique_ptr<Host> set_host(std::unique_ptr<Host> host)
{
    return std::exchange(current(), std::move(host));
}

void warn(const std::string& message)
{
    host().warn(WarningKind::user, message);
}

void warn_deprecated(const std::string& message)
{
    host().warn(WarningKind::deprecation, message);
}

}
