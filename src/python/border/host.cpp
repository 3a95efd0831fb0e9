#include "python/border/host.h"

#include "python/border/scripts.h"
#include "tarvik/base/host.h"

#include <pybind11/stl.h>

namespace tarvik::python {

namespace {

// Answers with the functions of tarvik/_host.py.
class PythonHost final : public Host
{
public:
    std::string script_name() const override { return ask("script_name"); }
    std::string process_name() const override { return ask("process_name"); }
    std::string interpreter_version() const override { return ask("interpreter_version"); }
    std::string orchestrator_version() const override { return ask("orchestrator_version"); }
    std::string flow_run_id() const override { return ask("flow_run_id"); }
    std::string flow_run_name() const override { return ask("flow_run_name"); }

    void warn(WarningKind kind, const std::string& message) const override
    {
        in_script([&] { function("warn")(message, kind == WarningKind::deprecation); });
    }

    void at_exit(std::function<void()> action) const override
    {
        in_script([&] {
            py::module_::import("atexit").attr("register")(py::cpp_function(std::move(action), unlocked()));
        });
    }

    void sleep(double seconds) const override
    {
        if (interpreter_ended() || !PyGILState_GetThisThreadState()) // no thread of a script
            return Host::sleep(seconds);
        in_script([&] {
            if (PyErr_CheckSignals() != 0) // a Ctrl-C from before the wait
                throw py::error_already_set();
            function("sleep")(seconds);
        });
    }

    void check_interrupt() const override
    {
        in_script([] {
            if (PyErr_CheckSignals() != 0)
                throw py::error_already_set();
        });
    }

    void log_opened(const std::map<std::string, int>& levels) const override
    {
        in_script([&] { function("log_opened")(levels); });
    }

private:
    static py::object function(const char* name) { return py::module_::import("tarvik._host").attr(name); }
    static std::string ask(const char* name)
    {
        return in_script([&] { return py::cast<std::string>(function(name)()); });
    }
};

}

void install_host()
{
    set_host(std::make_unique<PythonHost>());
}

}
