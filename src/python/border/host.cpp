#include "python/border/host.h"

#include "python/border/scripts.h"
#include "tarvik/base/host.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <pybind11/stl.h>

namespace tarvik::python {

namespace {

// Answers with the functions of tarvik/_host.py; after the end of Python, the host before it answers again.
class PythonHost final : public Host
{
public:
    explicit PythonHost(const Host& former) : former_(former) {}

    std::string script_name() const override { return ask("script_name", &Host::script_name); }
    std::string process_name() const override { return ask("process_name", &Host::process_name); }
    std::string interpreter_version() const override
    {
        return ask("interpreter_version", &Host::interpreter_version);
    }
    std::string orchestrator_version() const override
    {
        return ask("orchestrator_version", &Host::orchestrator_version);
    }
    std::string flow_run_id() const override { return ask("flow_run_id", &Host::flow_run_id); }
    std::string flow_run_name() const override { return ask("flow_run_name", &Host::flow_run_name); }

    void warn(WarningKind kind, const std::string& message) const override
    {
        if (interpreter_ended())
            return former_.warn(kind, message);
        in_script([&] { function("warn")(message, kind == WarningKind::deprecation); });
    }

    void at_exit(std::function<void()> action) const override
    {
        if (interpreter_ended())
            return former_.at_exit(std::move(action));
        in_script([&] {
            py::module_::import("atexit").attr("register")(py::cpp_function(std::move(action), unlocked()));
        });
    }

    void sleep(double seconds) const override
    {
        const bool of_a_script = !interpreter_ended() && PyGILState_GetThisThreadState();
        if (!of_a_script)
            return former_.sleep(seconds);
        const auto end = Clock::now() + std::chrono::duration<double>(seconds);
        raise_interrupt(); // a Ctrl-C from before the wait
        if (in_script([&] { return py::cast<bool>(function("sleep")(seconds)); }))
            return;
        while (Clock::now() < end) {
            nap(end - Clock::now());
            raise_interrupt();
        }
    }

    std::exception_ptr handled_exception() const override
    {
        try {
            in_script([] {
                if (auto handled = py::reinterpret_steal<py::object>(PyErr_GetHandledException())) {
                    PyErr_SetObject(py::type::handle_of(handled).ptr(), handled.ptr());
                    throw py::error_already_set();
                }
            });
        } catch (...) {
            return std::current_exception();
        }
        return former_.handled_exception();
    }

    void log_opened(const std::map<std::string, int>& levels) const override
    {
        in_script([&] { function("log_opened")(levels); });
    }

private:
    using Clock = std::chrono::steady_clock;

    static py::object function(const char* name) { return py::module_::import("tarvik._host").attr(name); }

    std::string ask(const char* name, std::string (Host::*answer)() const) const
    {
        if (interpreter_ended())
            return (former_.*answer)();
        return in_script([&] { return py::cast<std::string>(function(name)()); });
    }

    static void raise_interrupt()
    {
        in_script([] {
            if (PyErr_CheckSignals() != 0)
                throw py::error_already_set();
        });
    }

    // A signal ends it early. One that comes just before it does not, hence the limit.
    static void nap(std::chrono::duration<double> left)
    {
        const std::chrono::duration<double> limit(1);
        const auto time = std::chrono::duration_cast<std::chrono::nanoseconds>(std::min(left, limit));
        const timespec span{time.count() / 1'000'000'000, time.count() % 1'000'000'000};
        nanosleep(&span, nullptr);
    }

    const Host& former_;
};

}

void install_host()
{
    static auto* former = new std::unique_ptr<Host>; // for as long as the process lives
    *former = set_host(std::make_unique<PythonHost>(host()));
}

}
