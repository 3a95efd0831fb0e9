#pragma once

#include "python/border/interpreter_lock.h"
#include "tarvik/base/errors.h"

#include <cxxabi.h>
#include <memory>
#include <pybind11/pybind11.h>
#include <type_traits>

namespace py = pybind11;

// How the runtime calls what scripts gave it: functions, services, handlers of logs.
//
// The rule of the border: whoever may wait, log or take a lock of the runtime does it without the
// interpreter's lock, and whoever calls a script takes that lock. Otherwise two threads wait for each other.
namespace tarvik::python {

inline py::call_guard<LockGivenUp> unlocked()
{
    return {};
}

template <class Action>
auto without_lock(Action action)
{
    LockGivenUp given_up;
    return action();
}

// An object of a script that the runtime keeps. It may be let go of in any thread.
class Kept
{
public:
    explicit Kept(py::object object);
    py::object get() const { return *object_; } // under the interpreter's lock
    PyObject* address() const { return object_->ptr(); }

private:
    std::shared_ptr<py::object> object_;
};

// What passes through the runtime is a ScriptError or, for an interrupt or exit of the script, an
// Interruption. Python gets the very exception back.
[[noreturn]] void pass_on(py::error_already_set& raised);
py::object exception_object(std::exception_ptr error); // what a script would catch
std::string script_trace(py::handle exception);        // as Python prints it at the end of a script
std::string
script_message(py::handle exception); // as str() gives it; that of a group names its errors, with notes
void translate_script_errors();

// Calls into a script. The result must not be a Python object. When there are no scripts any more, nothing
// happens, or an error is thrown where a result is expected.
template <class Call>
auto in_script(Call&& call) -> decltype(call())
{
    LockTaken lock;
    if (!lock) {
        if constexpr (std::is_void_v<decltype(call())>)
            return;
        else
            throw RuntimeError("The script cannot be asked: Python has ended.");
    }
    try {
        return call();
    } catch (py::error_already_set& raised) {
        pass_on(raised);
    } catch (abi::__forced_unwind&) {
        stay_until_the_process_ends();
    }
}

}
