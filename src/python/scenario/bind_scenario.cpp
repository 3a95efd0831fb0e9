#include "bind.h"

#include "python/border/scripts.h"

#include "tarvik/scenario/base_scenario.h"

namespace tarvik::python {

namespace {

// What the runtime handles, the script handles too: a hook that fails over it gets it as its context.
class HandledByScript
{
public:
    explicit HandledByScript(std::exception_ptr handled)
        : former_(py::reinterpret_steal<py::object>(PyErr_GetHandledException()))
    {
        if (handled)
            PyErr_SetHandledException(exception_object(handled).ptr());
    }
    ~HandledByScript() { PyErr_SetHandledException(former_.ptr()); }
    HandledByScript(const HandledByScript&) = delete;
    HandledByScript& operator=(const HandledByScript&) = delete;

private:
    py::object former_;
};

// The compiled half of a scenario that a script has written. Its hooks are those of the script.
class ScriptsScenario final : public BaseScenario
{
public:
    ScriptsScenario(std::string class_name, const ScenarioOptions& options)
        : BaseScenario(std::move(class_name), {}, options)
    {
    }

private:
    py::object self() const { return py::cast(static_cast<const BaseScenario*>(this)); }

    void call(const char* hook) const
    {
        std::exception_ptr handled = std::current_exception();
        in_script([&] {
            HandledByScript scope(handled);
            self().attr(hook)();
        });
    }

    void before_run() override { call("_before_run"); }
    void run() override { call("_run"); }
    void after_run() override { call("_after_run"); }
    void on_error(std::exception_ptr failure) override
    {
        in_script([&] {
            HandledByScript scope(failure);
            self().attr("_on_error")(exception_object(failure));
        });
    }
    ValueMap config() const override
    {
        return in_script([&] { return service_sections(self().attr("config").attr("raw_data")); });
    }
    // The context keeps the script's half alive as well.
    void enter_context() override { call("_enter_context"); }
    void leave_context() override { call("_leave_context"); }
};

}

void bind_scenario(py::module_& module)
{
    auto make = [](std::string class_name, bool logging_enabled,
                   std::shared_ptr<GlobalContext> global_context, std::optional<std::string> scenario_name) {
        return without_lock([&] {
            return std::make_shared<ScriptsScenario>(
                std::move(class_name),
                ScenarioOptions{logging_enabled, std::move(global_context), std::move(scenario_name)});
        });
    };
    using Recipients = std::vector<std::string>;
    using Files = std::optional<std::vector<std::filesystem::path>>;
    // Not as a kind of RunningScenario: to the context it is a scenario of a script.
    py::class_<BaseScenario, std::shared_ptr<BaseScenario>>(module, "BaseScenario")
        .def(py::init(make), py::arg("class_name"), py::arg("logging_enabled"), py::arg("global_context"),
             py::arg("scenario_name"))
        .def("start", &BaseScenario::start, unlocked(), "Runs the scenario.")
        .def("close", &BaseScenario::close, unlocked(),
             "Writes the statistics of the run and closes all that the scenario has made.")
        .def("robot", &BaseScenario::robot, py::arg("robot_name"), unlocked(),
             "The robot that the configuration describes under this name.")
        .def("email_client", &BaseScenario::email_client, unlocked(),
             "Reads and sends mail with the accounts of the configuration.")
        .def(
            "set_email_extractor_params",
            [](BaseScenario& scenario, const std::optional<py::iterable>& conditions) {
                scenario.set_email_extractor_params(conditions_in(conditions));
            },
            py::arg("attachment_conditions"),
            "What mails must be like. To be called before the extractor is used.")
        .def("email_extractor", &BaseScenario::email_extractor, unlocked(),
             "Takes mail in, from the folders of the configuration.")
        .def("email_notifier", &BaseScenario::email_notifier, unlocked(), "Deprecated: use report_builder.")
        .def("report_builder", &BaseScenario::report_builder, py::arg("email_notifier_configuration") = false,
             unlocked(), "The report of this run, with the settings of the configuration.")
        .def(
            "send_report_via_email_client",
            [](BaseScenario& scenario, const Mailboxes& recipients, const Files& attachments,
               bool send_if_empty) {
                return scenario.send_report_via_email_client(
                    recipients, attachments.value_or(std::vector<std::filesystem::path>()), send_if_empty);
            },
            py::arg("recipients"), py::arg("attachments") = py::none(), py::arg("send_if_empty") = false,
            unlocked(), "Mails the report and returns its HTML.")
        .def("send_report_via_tarvik_service", &BaseScenario::send_report_via_tarvik_service,
             py::arg("recipients") = Recipients(), py::arg("send_if_empty") = false,
             py::arg("only_generate") = false, unlocked(),
             "Has the cloud API write the report and send it. Without recipients it chooses them itself.")
        .def_property_readonly("error_handler", &BaseScenario::error_handler,
                               py::return_value_policy::reference_internal)
        .def_property_readonly("steps_run_handler", &BaseScenario::steps_run_handler)
        .def_property_readonly("steps_tree", &BaseScenario::steps_tree, "All steps so far, one a line.")
        .def_property_readonly("global_context", &BaseScenario::global_context)
        .def_property_readonly("tmp_folder", &BaseScenario::tmp_folder,
                               py::return_value_policy::reference_internal,
                               "Makes temporary folders that live as long as the global context.");
}

}
