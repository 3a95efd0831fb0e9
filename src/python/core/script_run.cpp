/*
 * Lets objects written in Python serve where the runtime expects its own services, scenarios and
 * step exceptions. service_of and scenario_of wrap a script's object in an adapter whose calls run
 * through in_script; scenario_object unwraps it again, and exception_of reduces a raised exception
 * to plain data. The adapters take the object's repr when they are built, so text_form needs no
 * Python.
 */
#include "script_run.h"

#include "bind.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik::python {

namespace {

// Printed at once, because the runtime asks for the text while it holds locks.
std::string printed_form(py::handle object)
{
    return py::cast<std::string>(py::repr(object));
}

// What a script wants to have closed with the context.
class ScriptService final : public ClosableService
{
public:
    // Members are initialised in the order of their declaration, so text_ must stay declared
    // before service_: the repr is read from the object before it is moved away. ScriptScenario
    // depends on the same order.
    explicit ScriptService(py::object service) : text_(printed_form(service)), service_(std::move(service)) {}

    void close() override
    {
        in_script([&] {
            // close is looked up only now, so an object without it is accepted at first and fails
            // when the context closes it.
            py::object close = py::getattr(service_.get(), "close", py::none());
            if (close.is_none())
                throw NotImplementedError(text_ + " has no close method");
            close();
        });
    }
    std::string text_form() const override { return text_; }
    // Compares the Python objects and not the wrappers: two ScriptServices made from one object
    // count as the same. A service of another C++ class gives false.
    bool is_same(const ClosableService& other) const override
    {
        auto* script = dynamic_cast<const ScriptService*>(&other);
        return script && script->service_.address() == service_.address();
    }

private:
    std::string text_;
    Kept service_;
};

class ScriptScenario final : public RunningScenario
{
public:
    explicit ScriptScenario(py::object scenario)
        : text_(printed_form(scenario)), scenario_(std::move(scenario))
    {
    }

    py::object object() const { return scenario_.get(); }

    // Reads the attribute afresh on each call, so a handler that the script replaces is seen the
    // next time.
    std::shared_ptr<StepsRunHandler> steps_run_handler() const override
    {
        return in_script([&] {
            return py::cast<std::shared_ptr<StepsRunHandler>>(scenario_.get().attr("steps_run_handler"));
        });
    }
    void close() override
    {
        in_script([&] { scenario_.get().attr("close")(); });
    }
    std::string text_form() const override { return text_; }

private:
    std::string text_;
    Kept scenario_;
};

}

std::shared_ptr<ClosableService> service_of(py::object object)
{
    return std::make_shared<ScriptService>(std::move(object));
}

// A scenario of C++ has a class of its own.
py::object scenario_object(const std::shared_ptr<RunningScenario>& scenario)
{
    // A wrapper gives back the very object that scenario_of received; other scenarios are
    // converted by their bound class.
    auto script = std::dynamic_pointer_cast<ScriptScenario>(scenario);
    return script ? script->object() : py::cast(scenario);
}

std::shared_ptr<RunningScenario> scenario_of(py::object object)
{
    // A scenario whose class derives from the bound RunningScenario is used directly; wrapping it
    // would hide its C++ type.
    if (py::isinstance<RunningScenario>(object))
        return py::cast<std::shared_ptr<RunningScenario>>(object);
    return std::make_shared<ScriptScenario>(std::move(object));
}

// None means that nothing was raised and gives an empty optional. Otherwise ValueError("no row")
// yields the name "ValueError", without its module, and a false warning flag.
std::optional<StepRunException> exception_of(py::object raised)
{
    if (raised.is_none())
        return {};
    // The check is isinstance, so subclasses of StepWarningException count as warnings too.
    py::object warning = py::module_::import("tarvik.core.utils.exceptions").attr("StepWarningException");
    return StepRunException{script_message(raised),
                            py::cast<std::string>(py::type::of(raised).attr("__name__")),
                            py::isinstance(raised, warning)};
}

}
