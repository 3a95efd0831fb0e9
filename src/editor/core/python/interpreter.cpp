/*
 * Keeps Python on a thread of its own, which starts the interpreter, gives up its lock, waits for
 * one piece of work at a time and finally shuts the interpreter down. `in_time` passes work to
 * `run`, which stores it as a task and waits for its future. When the limit passes, a signal goes
 * to that thread, and the handler registered with Python raises a TimeoutError inside the work.
 * `turn_` lets one caller in at a time; `mutex_` guards the task and the flags that both sides
 * use.
 */
#include "editor/core/python/interpreter.h"

#include "editor/core/python/object.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"

#include <condition_variable>
#include <csignal>
#include <future>
#include <mutex>
#include <pybind11/embed.h>
#include <thread>

namespace tarvik::editor {

namespace {

// Each folder goes to the front, so the one added last is searched first.
void add_path(const std::filesystem::path& folder)
{
    if (std::filesystem::exists(folder))
        py::module_::import("sys").attr("path").attr("insert")(0, folder.string());
}

// As Debian's own interpreter would start, whatever comes first on PATH, and without the current folder among
// the places of modules.
void start()
{
    // The application has chosen the locale. Python would change it, and the environment, while others read
    // it.
    PyPreConfig before;
    PyPreConfig_InitPythonConfig(&before);
    before.parse_argv = 0;
    before.configure_locale = 0;
    Py_PreInitialize(&before);

    PyConfig config;
    PyConfig_InitPythonConfig(&config);
    config.install_signal_handlers = 0; // they belong to the application
    config.safe_path = 1;
    config.parse_argv = 0;
    PyStatus status = PyConfig_SetBytesString(&config, &config.program_name, TARVIK_PYTHON);
    if (!PyStatus_Exception(status))
        status = Py_InitializeFromConfig(&config);
    PyConfig_Clear(&config);
    if (PyStatus_Exception(status))
        throw RuntimeError(std::string("Python doesn't start: ") + (status.err_msg ? status.err_msg : ""));
}

}

class Interpreter::OwnThread
{
public:
    OwnThread();
    ~OwnThread();

    void run(std::chrono::milliseconds limit, const std::function<void()>& work);

private:
    void live(std::promise<void> started);
    void wait_for_work();
    void interrupt_work();
    void on_signal();

    const int signal_ = SIGRTMAX; // which nobody else sends
    std::mutex turn_;             // of those who have work
    std::mutex mutex_;
    std::condition_variable changed_;
    // Valid only from the moment `run` stores it until `wait_for_work` takes it.
    std::packaged_task<void()> work_;
    // `is_overdue_` tells the handler that the signal is meant for work that is still running.
    bool is_working_ = false, is_overdue_ = false, ends_ = false;
    std::thread thread_; // last, as it uses the others
};

namespace {

Interpreter::OwnThread* own_thread = nullptr;

}

Interpreter::OwnThread::OwnThread()
{
    std::promise<void> started;
    std::future<void> is_started = started.get_future();
    // The reference to `started` holds, as the constructor doesn't go on before the thread has
    // answered.
    thread_ = std::thread([this, &started] { live(std::move(started)); });
    try {
        is_started.get();
    } catch (...) {
        // A std::thread that is destroyed without being joined would terminate the program.
        thread_.join();
        throw;
    }
}

Interpreter::OwnThread::~OwnThread()
{
    {
        std::lock_guard lock(mutex_);
        ends_ = true;
    }
    changed_.notify_all();
    thread_.join();
}

void Interpreter::OwnThread::live(std::promise<void> started)
{
    try {
        start();
        add_path(python_folder());
        add_path(resource_folder() / "editor" / "python");
        py::module_::import("tarvik");
        // Python accepts handlers only from its main thread, which is this one, as it started the
        // interpreter.
        py::module_::import("signal").attr("signal")(signal_,
                                                     py::cpp_function([this](py::args) { on_signal(); }));
    } catch (...) {
        started.set_exception(std::current_exception());
        return;
    }
    // Gives up the interpreter's lock; otherwise no other thread could use Python while this one
    // waits.
    PyThreadState* state = PyEval_SaveThread();
    started.set_value();
    wait_for_work();
    PyEval_RestoreThread(state);
    py::finalize_interpreter();
}

void Interpreter::OwnThread::wait_for_work()
{
    std::unique_lock lock(mutex_);
    for (;;) {
        // Work that is already stored is still done when the end comes: the loop is left only
        // without any.
        changed_.wait(lock, [this] { return ends_ || work_.valid(); });
        if (!work_.valid())
            return;
        // Leaves `work_` invalid, so that the next round waits instead of running it again.
        std::packaged_task<void()> work = std::move(work_);
        is_working_ = true;
        // While the work runs, `interrupt_work` and the handler need this mutex.
        lock.unlock();
        work();
        lock.lock();
        // A signal that Python handles after this finds nothing overdue and is ignored.
        is_working_ = is_overdue_ = false;
    }
}

// Python calls it between two steps of the work.
void Interpreter::OwnThread::on_signal()
{
    std::lock_guard lock(mutex_);
    if (!is_overdue_) // it ended meanwhile
        return;
    PyErr_SetString(PyExc_TimeoutError, "it takes too long");
    throw py::error_already_set();
}

void Interpreter::OwnThread::interrupt_work()
{
    std::lock_guard lock(mutex_);
    is_overdue_ = is_working_;
    if (is_overdue_)
        pthread_kill(thread_.native_handle(), signal_);
}

void Interpreter::OwnThread::run(std::chrono::milliseconds limit, const std::function<void()>& work)
{
    // Waiting here would be for ever, as this thread would have to do the work itself.
    if (std::this_thread::get_id() == thread_.get_id())
        return work(); // within the limit of the work around it
    std::lock_guard turn(turn_);
    std::packaged_task<void()> task(work);
    std::future<void> done = task.get_future();
    {
        std::lock_guard lock(mutex_);
        work_ = std::move(task);
    }
    changed_.notify_all();
    // Work that catches the first TimeoutError gets another after each further limit: with 300 ms,
    // at about 300, 600 and 900 ms.
    while (done.wait_for(limit) != std::future_status::ready)
        interrupt_work();
    // Rethrows here, on the caller's thread, what the work threw.
    done.get();
}

Interpreter::Interpreter() : thread_(new OwnThread)
{
    own_thread = thread_.get();
}

Interpreter::~Interpreter()
{
    // Comes before `thread_` is destroyed, so that later calls of `in_time` throw instead of using
    // a thread that has ended.
    own_thread = nullptr;
}

void in_time(std::chrono::milliseconds limit, const std::function<void()>& work)
{
    if (!own_thread)
        throw RuntimeError("Python has ended.");
    own_thread->run(limit, work);
}

}
