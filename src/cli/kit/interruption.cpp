/*
 * Turns SIGINT and SIGTERM into a flag that long work polls through is_interrupted() or pause().
 * Guards may nest: they share one count, and only the outermost sets the handlers and puts the
 * default ones back.
 */
#include "cli/kit/interruption.h"

#include "cli/kit/console.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <thread>

namespace tarvik::cli {

namespace {

std::atomic<bool> has_asked = false;
std::atomic<int> living = 0;

}

Interruptible::Interruptible()
{
    if (living++ > 0)
        return;
    has_asked = false;
    struct sigaction action
    {
    };
    action.sa_handler = [](int) { has_asked = true; };
    // The default action returns once the handler has run, so a second signal of the same kind
    // ends the process.
    action.sa_flags = int(SA_RESETHAND);
    for (int signal : {SIGINT, SIGTERM})
        sigaction(signal, &action, nullptr);
}

Interruptible::~Interruptible()
{
    if (--living > 0)
        return;
    for (int signal : {SIGINT, SIGTERM})
        std::signal(signal, SIG_DFL);
}

bool is_interrupted()
{
    return has_asked;
}

void pause(double seconds)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    do {
        if (is_interrupted())
            throw Aborted();
        if (seconds > 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
    } while (Clock::now() < end);
}

}
