/*
 * Closes descriptors, waits on several at once, and turns failed system calls into OSError with
 * the text for errno.
 */
#include "tarvik/ipc/file_descriptor.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <fmt/format.h>
#include <poll.h>
#include <system_error>
#include <unistd.h>
#include <vector>

namespace tarvik {

void FileDescriptor::close()
{
    // The number is forgotten as it is closed, so a second close() does nothing.
    if (number_ >= 0)
        ::close(std::exchange(number_, -1));
}

int checked(int result, const char* action)
{
    if (result < 0)
        throw OSError(fmt::format("{} failed: {}", action, std::generic_category().message(errno)));
    return result;
}

bool wait_readable(std::span<const int> descriptors, std::optional<double> seconds)
{
    std::vector<pollfd> polled;
    for (int descriptor : descriptors)
        polled.push_back({descriptor, POLLIN, 0});
    double end = seconds ? monotonic_time() + *seconds : 0;
    while (true) {
        double left = seconds ? std::clamp(end - monotonic_time(), 0.0, 1e6) : -1;
        // Rounded up, as 0.0004 s would otherwise become 0 ms and end the wait early; the cap of
        // 1e6 s keeps the milliseconds within an int.
        int milliseconds = seconds ? static_cast<int>(std::ceil(left * 1000)) : -1;
        int ready = poll(polled.data(), polled.size(), milliseconds);
        if (ready >= 0)
            return ready > 0;
        if (errno != EINTR)
            checked(ready, "Waiting for another process");
    }
}

}
