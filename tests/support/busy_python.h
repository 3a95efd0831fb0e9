#pragma once

#include "editor/core/python/reference.h"

#include <gtest/gtest.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <unistd.h>

namespace tarvik::editor {

// A script that keeps the interpreter's lock, as one does that searches for a pattern. It gives up when
// somebody has waited for it, which fails the test.
class BusyPython
{
public:
    BusyPython()
    {
        if (pipe(ends_) != 0)
            throw std::runtime_error("no pipe");
        const PyRef read = PyRef::imported("ctypes", "PyDLL").call({PyRef()}).attribute("read");
        const PyRef place = PyRef::imported("ctypes", "create_string_buffer").call({Value(1)});
        read.call({Value(-1), place, Value(0)}); // looks everything up
        script_ = std::thread([read, place, end = ends_[0]] { read.call({Value(end), place, Value(1)}); });
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        guard_ = std::thread([this] { watch(); });
    }
    ~BusyPython()
    {
        doing("");
        guard_.join();
        script_.join();
        close(ends_[0]);
        close(ends_[1]);
    }

    void doing(const std::string& what) // nothing more, when that is empty
    {
        {
            std::lock_guard lock(mutex_);
            doing_ = what;
            ++steps_;
        }
        changed_.notify_all();
    }

private:
    void watch()
    {
        std::unique_lock lock(mutex_);
        for (int step = steps_; !doing_.empty() || step == 0; step = steps_)
            if (!changed_.wait_for(lock, std::chrono::seconds(10), [&] { return steps_ != step; })) {
                ADD_FAILURE() << "This waits for Python: " << doing_;
                break;
            }
        EXPECT_EQ(write(ends_[1], "x", 1), 1);
    }

    int ends_[2] = {};
    std::mutex mutex_;
    std::condition_variable changed_;
    std::string doing_;
    int steps_ = 0;
    std::thread script_, guard_;
};

}
