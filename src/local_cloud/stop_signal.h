#pragma once

#include <functional>
#include <thread>

namespace tarvik::local_cloud {

// Calls a function, from a thread of its own, when the process is asked to end: by SIGTERM or SIGINT, or by
// the end of its standard input. One at a time.
class StopSignal
{
public:
    StopSignal(bool watch_input, std::function<void()> stop);
    ~StopSignal();

private:
    std::thread watcher_;
};

}
