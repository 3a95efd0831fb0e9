/*
 * Runs a callback on a thread of its own once SIGTERM or SIGINT arrives or, if asked to watch it,
 * standard input ends. The pipe carries the signal to that thread, so it is made before the
 * handlers and the thread. It is shared by the whole process, so only one StopSignal may exist at
 * a time.
 */
#include "local_cloud/stop_signal.h"

#include <csignal>
#include <poll.h>
#include <unistd.h>

namespace tarvik::local_cloud {
namespace {

int wake_up[2]; // a pipe: all that a signal handler may do is write to it

void on_signal(int)
{
    [[maybe_unused]] auto written = write(wake_up[1], "s", 1);
}

void wait(bool watch_input)
{
    pollfd sources[]{{.fd = wake_up[0], .events = POLLIN}, {.fd = STDIN_FILENO, .events = POLLIN}};
    while (true) {
        if (poll(sources, watch_input ? 2 : 1, -1) < 0)
            continue; // interrupted by the signal itself
        if (sources[0].revents != 0)
            return;
        char ignored[256];
        if (watch_input && sources[1].revents != 0 && read(STDIN_FILENO, ignored, sizeof ignored) <= 0)
            return;
    }
}

}

StopSignal::StopSignal(bool watch_input, std::function<void()> stop)
{
    if (pipe(wake_up) != 0)
        std::abort();
    std::signal(SIGTERM, on_signal);
    std::signal(SIGINT, on_signal);
    watcher_ = std::thread([watch_input, stop = std::move(stop)] {
        wait(watch_input);
        stop();
    });
}

StopSignal::~StopSignal()
{
    // Wakes the watcher as a signal would, so the join can end; this runs the callback too.
    on_signal(0);
    watcher_.join();
    std::signal(SIGTERM, SIG_DFL);
    std::signal(SIGINT, SIG_DFL);
    close(wake_up[0]);
    close(wake_up[1]);
}

}
