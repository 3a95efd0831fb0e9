/*
 * Puts the runtime's step tree, step calls and running context into the Python module. A script
 * describes a step as a BaseStep; a StepCall or a StepsRunHandler then works with its StepRun, and
 * get_run_context shows where the running scenario stands. Python exceptions given to finish,
 * end_step or fail first go through exception_of, so the runtime receives a plain StepRunException
 * and no Python object. Tree nodes that the handler and the context return leave through shared(),
 * while deepest_error_sub_step returns a copy.
 */
#include "bind.h"
#include "script_run.h"

#include "tarvik/logging/logger.h"
#include "tarvik/run/run_context.h"
#include "tarvik/run/step.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik::python {

namespace {

void bind_step_runs(py::module_& module)
{
    bind_enumerations<StepRunState>(module);
    RecordClass<StepRunException>(module).def(
        "__str__", [](StepRunException& exception) { return text_form(exception); });
    RecordClass<StepRun> run(module);
    // Only id, name, description and start time are set here; the other fields keep their
    // defaults. The new run hangs below no parent until add_sub_step puts it there.
    run.def_static(
           "start",
           [](const BaseStep& step, const std::string& new_id) {
               return StepRun{.id = new_id,
                              .name = step.name(),
                              .description = step.description(),
                              .start_datetime = DateTime::now_local()};
           },
           py::arg("step"), py::arg("new_id"), "A run of the step that begins now.")
        .def(
            "add_sub_step",
            [](StepRun& run, std::shared_ptr<StepRun> step) { run.sub_steps.push_back(std::move(step)); },
            py::arg("step").none(false))
        .def(
            "deepest_error_sub_step",
            [](StepRun& run) {
                // The runtime answers with a plain pointer, null when there is no such step.
                // std::optional(*step) copies the run, so what a script sets on the result does
                // not reach the node in the tree.
                const StepRun* step = run.deepest_error_sub_step();
                return step ? std::optional(*step) : std::nullopt;
            },
            "The step that began the trouble, or None.")
        .def("log_message", &StepRun::log_message)
        .def("tree", &StepRun::tree, "The run with all runs below it, one a line.");
    // self is taken as a Python object and returned as such, so a chained call goes on with the
    // very object it began with, not with a second wrapper. Left out, exception is None, and
    // exception_of turns that into an empty optional.
    add_method(
        run.object(), "finish",
        [](py::object self, py::object exception) {
            py::cast<std::shared_ptr<StepRun>>(self)->finish(exception_of(std::move(exception)));
            return self;
        },
        "Ends the run, with what ended it. Gives the run.", py::arg("exception") = py::none());

    // none(false) makes pybind11 refuse None with a TypeError. Without it None would arrive as a
    // null pointer and *parent would read through it. The same holds for step in add_sub_step and
    // end_step.
    module.def(
        "generate_children_id", [](std::shared_ptr<StepRun> parent) { return generate_children_id(*parent); },
        py::arg("parent_step_run").none(false), "The id of a run's next sub-step.");
}

// tarvik/core/utils/steps/base.py makes the steps of scripts from these two.
void bind_step_calls(py::module_& module)
{
    // Equality and hash have to agree for sets and dict keys: the hash comes from the id alone, so
    // steps that compare equal must have equal ids. The shift by one bit halves the unsigned hash,
    // which then fits a signed number of the same width.
    py::class_<BaseStep>(module, "BaseStep")
        .def(py::init(
            [](std::string name, std::optional<std::string> description, std::optional<StepMetric> metric) {
                // The inner braces build the constructor's single argument from the three values,
                // so their order here must follow the order of its members.
                return BaseStep({std::move(name), std::move(description), std::move(metric)});
            }))
        .def_property_readonly("id", &BaseStep::id, "Eight hexadecimal characters, from the name.")
        .def_property_readonly("name", &BaseStep::name)
        .def_property_readonly("description", &BaseStep::description)
        .def_property_readonly("metric", &BaseStep::metric)
        .def(
            "__eq__", [](const BaseStep& a, const BaseStep& b) { return a == b; }, py::is_operator())
        .def("__hash__", [](const BaseStep& step) { return std::hash<std::string>()(step.id()) >> 1; });
    // keep_alive<1, 2> ties the step (argument 2) to the new call (argument 1): Python cannot free
    // the BaseStep while the StepCall lives, even if the script dropped its own name for it.
    py::class_<StepCall>(module, "StepCall")
        .def(py::init<const BaseStep&>(), py::keep_alive<1, 2>(), unlocked())
        .def_property_readonly("run", &StepCall::run)
        .def("finish", &StepCall::finish, unlocked())
        .def("fail", [](StepCall& call, py::object raised) {
            // exception_of imports a module and reads the type of the exception, which needs the
            // interpreter lock. It therefore has to finish before without_lock begins; inside it
            // only the converted C++ value is used.
            auto exception = exception_of(std::move(raised));
            without_lock([&] { call.fail(*exception); });
        });
}

void bind_handler(py::module_& module)
{
    // Kept apart as a lambda because the arguments need work first: the step is dereferenced, and
    // the Python exception becomes an optional StepRunException, empty for None. A step_metric of
    // None arrives as an empty optional.
    auto end_step = [](StepsRunHandler& handler, std::shared_ptr<StepRun> step, py::object exception,
                       const std::optional<StepMetric>& step_metric) {
        handler.end_step(*step, exception_of(std::move(exception)), step_metric);
    };
    // The shared_ptr holder lets Python and C++ own one handler together. ScriptScenario in
    // script_run.cpp relies on it when it casts a scenario's steps_run_handler attribute to such a
    // pointer.
    py::class_<StepsRunHandler, std::shared_ptr<StepsRunHandler>>(
        module, "StepsRunHandler", "The steps of one scenario run: a tree below one root.")
        .def(py::init([](std::shared_ptr<MetricsStorage> metrics) {
                 // With None the handler gets a fresh MetricsStorage of its own, so its
                 // constructor is not handed a null pointer.
                 return std::make_shared<StepsRunHandler>(metrics ? metrics
                                                                  : std::make_shared<MetricsStorage>());
             }),
             py::arg("metrics_storage") = py::none())
        .def_property_readonly("root_step",
                               [](const StepsRunHandler& handler) { return shared(handler.root_step()); })
        .def_property_readonly(
            "current_step", [](const StepsRunHandler& handler) { return shared(handler.current_step()); },
            "The innermost open step; the root when none is open.")
        .def_property_readonly("tree", &StepsRunHandler::tree, "All steps so far, one a line.")
        .def("start_step", &StepsRunHandler::start_step, py::arg("step"))
        .def("end_step", end_step, py::arg("step").none(false), py::arg("exception") = py::none(),
             py::arg("step_metric") = py::none())
        .def(
            "finish",
            [](StepsRunHandler& handler, py::object exception) {
                handler.finish(exception_of(std::move(exception)));
            },
            py::arg("exception") = py::none(), "Closes the root when the scenario ends, with what ended it.");
}

void bind_run_context(py::module_& module)
{
    // The scenario passes through scenario_object, so one written in Python comes back as the
    // script's own object and not as its C++ wrapper.
    py::class_<RunContext>(module, "RunContext", "The running scenario and its innermost open step.")
        .def_property_readonly("scenario",
                               [](const RunContext& context) { return scenario_object(context.scenario()); })
        .def_property_readonly("step", [](const RunContext& context) { return shared(context.step()); })
        .def_property_readonly(
            "error_step", [](const RunContext& context) { return shared(context.error_step()); },
            "The deepest step that failed, or None.")
        .def_property_readonly("logger", [](const RunContext& context) {
            // Only the logger's name crosses over. The script gets what the Python get_logger
            // returns for that name, not a binding of the C++ logger.
            return py::module_::import("tarvik.core.utils.logging")
                .attr("get_logger")(context.logger().name());
        });
    module.def("get_run_context", &get_run_context, unlocked(),
               "The running scenario and its innermost open step. Only steps of a running scenario may ask.");
}

}

void bind_steps(py::module_& module)
{
    // StepRun.start takes a BaseStep, so that class is bound first: pybind11 writes a signature
    // when the method is defined and would show the raw C++ name of a class it does not know yet.
    bind_step_calls(module);
    bind_step_runs(module);
    bind_handler(module);
    bind_run_context(module);
}

}
