#include "python/border/interpreter_lock.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <set>
#include <thread>
#include <unistd.h>
#include <vector>

namespace tarvik::python {

namespace {

enum class Phase
{
    running,
    ending,
    gone,
};

std::atomic<Phase> phase = Phase::running;
std::thread::id last_thread;  // the one that ends Python; set before the phase changes
std::atomic<int> callers = 0; // threads that are inside scripts which the runtime called
std::atomic<int> at_work = 0; // threads that are, or may be, inside the runtime
thread_local int depth = 0;   // of this thread's calls into scripts

bool is_last_thread()
{
    return phase != Phase::running && std::this_thread::get_id() == last_thread;
}

// A thread that has come from a script into the runtime.
class Visitor
{
public:
    Visitor() : thread_(PyThread_get_thread_ident())
    {
        std::lock_guard lock(all().mutex);
        all().visitors.insert(this);
    }
    ~Visitor()
    {
        std::lock_guard lock(all().mutex);
        all().visitors.erase(this);
    }

    std::atomic<bool> is_inside = false;

    // Python's own way would unwind them wherever they wait for its lock, and their objects with them.
    static void end_scripts_of_others()
    {
        for (unsigned long thread : others_outside())
            PyThreadState_SetAsyncExc(thread, PyExc_SystemExit);
    }
    static std::vector<unsigned long> others_outside()
    {
        std::vector<unsigned long> threads;
        std::lock_guard lock(all().mutex);
        for (const Visitor* visitor : all().visitors)
            if (!visitor->is_inside && visitor->thread_ != PyThread_get_thread_ident())
                threads.push_back(visitor->thread_);
        return threads;
    }

private:
    struct All
    {
        std::mutex mutex;
        std::set<Visitor*> visitors;
    };
    static All& all()
    {
        static auto* all = new All; // threads may outlive static objects
        return *all;
    }

    const unsigned long thread_;
};

thread_local Visitor visitor;

bool may_call_scripts()
{
    const bool is_of_a_script = phase != Phase::gone && PyGILState_GetThisThreadState();
    return phase == Phase::running || (is_of_a_script && (!_Py_IsFinalizing() || is_last_thread()));
}

// In short naps, so that it takes longer on a busy machine, where the others need longer too.
void let_others_run(int naps, const std::function<bool()>& is_done)
{
    LockGivenUp others_may_run;
    for (int i = 0; i < naps && !is_done(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// Static objects are destroyed after this. A thread that still uses them would crash.
void leave_without_destroying(int exit_code, void*)
{
    if (at_work == 0)
        return;
    std::fflush(nullptr);
    _exit(exit_code);
}

void end_scripts()
{
    last_thread = std::this_thread::get_id();
    phase = Phase::ending;
    let_others_run(5000, [] { return callers == 0; });
    Visitor::end_scripts_of_others();
    let_others_run(50, [] { return Visitor::others_outside().empty(); });
    Py_AtExit([] { phase = Phase::gone; });
    on_exit(&leave_without_destroying, nullptr); // registered last, so it runs before anything is destroyed
}

}

LockGivenUp::LockGivenUp()
{
    visitor.is_inside = true;
    ++at_work;
    thread_ = PyEval_SaveThread();
}

LockGivenUp::~LockGivenUp()
{
    if (phase == Phase::gone)
        stay_until_the_process_ends();
    try {
        PyEval_RestoreThread(thread_);
    } catch (...) { // Python has ended meanwhile, and ends the thread by unwinding it
        stay_until_the_process_ends();
    }
    --at_work;
    visitor.is_inside = false;
}

LockTaken::LockTaken()
{
    if (depth == 0)
        ++callers; // before it asks, so that the end of Python either sees it or turns it away
    is_taken_ = depth > 0 || may_call_scripts();
    if (!is_taken_) {
        --callers;
        return;
    }
    ++depth;
    try {
        former_ = PyGILState_Ensure();
    } catch (...) {
        stay_until_the_process_ends();
    }
}

LockTaken::~LockTaken()
{
    if (!is_taken_)
        return;
    PyGILState_Release(former_);
    if (--depth == 0)
        --callers;
}

void watch_interpreter()
{
    // Registered first, so it runs behind everything that is closed at the end.
    py::module_::import("atexit").attr("register")(py::cpp_function(&end_scripts));
}

bool interpreter_ended()
{
    return phase != Phase::running;
}

void stay_until_the_process_ends()
{
    ++at_work;
    for (;;)
        pause();
}

StillAtWork::StillAtWork()
{
    ++at_work;
}

StillAtWork::~StillAtWork()
{
    --at_work;
}

}
