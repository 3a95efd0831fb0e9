#pragma once

#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace tarvik {

enum class WarningKind
{
    user,
    deprecation,
};

// What only the program around the runtime knows. C++ programs keep these defaults; `import tarvik`
// installs a host that answers from the Python interpreter.
class Host
{
public:
    virtual ~Host() = default;

    virtual std::string script_name() const;         // file name of the running script or program
    virtual std::string process_name() const;        // "MainProcess", or what the parent called this child
    virtual std::string interpreter_version() const; // "3.11.2 (main, ...) [GCC ...]"; empty without one
    virtual void warn(WarningKind kind, const std::string& message) const; // default: standard error
    virtual void at_exit(std::function<void()> action) const;              // last registered runs first

    // What the code that is calling has caught and deals with; null = nothing.
    virtual std::exception_ptr handled_exception() const { return std::current_exception(); }

    // Of threads that have no sleep of their own. Throws when the user wants the process to stop.
    virtual void sleep(double seconds) const;
    // Why nothing goes on here, for whoever waits for this process; empty = all goes well.
    virtual void report_trouble(const std::string&) const {}
    // A log was opened with these levels by logger name: loggers that live beside the runtime's own follow
    // them.
    virtual void log_opened(const std::map<std::string, int>&) const {}

    // The identity an orchestrator gave this run; empty outside one.
    virtual std::string orchestrator_version() const { return {}; }
    virtual std::string flow_run_id() const { return {}; }
    virtual std::string flow_run_name() const { return {}; }
};

Host& host();
std::unique_ptr<Host> set_host(std::unique_ptr<Host> host); // gives the former one

void warn(const std::string& message);
void warn_deprecated(const std::string& message);

}
