#pragma once

#include <pybind11/pybind11.h>

namespace py = pybind11;

// Python ends while threads may still be at work. Whoever takes its lock then is torn out of the middle of
// its work, or crashes, and takes the exit code of the process along. So when the script has ended:
// - scripts that the runtime has called may return, and scripts in other threads that use the runtime are
// ended
//   as by sys.exit(); Python waits for both, but not for ever;
// - who wants to call a script after that is turned away, and who comes back to one stays where it is;
// - the process ends without destroying anything under the feet of such a thread.
namespace tarvik::python {

// Gives the lock up for as long as it lives, so that other scripts run while this one works or waits.
class LockGivenUp
{
public:
    LockGivenUp();
    ~LockGivenUp();
    LockGivenUp(const LockGivenUp&) = delete;
    LockGivenUp& operator=(const LockGivenUp&) = delete;

private:
    PyThreadState* thread_;
};

// Holds the lock for a call into a script. False when there are no scripts any more.
class LockTaken
{
public:
    LockTaken();
    ~LockTaken();
    LockTaken(const LockTaken&) = delete;
    LockTaken& operator=(const LockTaken&) = delete;

    explicit operator bool() const { return is_taken_; }

private:
    bool is_taken_;
    PyGILState_STATE former_{};
};

void watch_interpreter();
bool interpreter_ended(); // what comes now only closes what is open

// Where a thread goes that Python ends in the middle of a script: further up, nothing is prepared for that.
[[noreturn]] void stay_until_the_process_ends();

// For a thread of the runtime that calls scripts and may still run when the process ends.
class StillAtWork
{
public:
    StillAtWork();
    ~StillAtWork();
    StillAtWork(const StillAtWork&) : StillAtWork() {}
    StillAtWork& operator=(const StillAtWork&) = default;
};

}
