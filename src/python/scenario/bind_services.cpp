#include "bind.h"

#include "python/border/scripts.h"

#include "tarvik/notifier/base_notifier.h"
#include "tarvik/scenario/error_handler.h"
#include "tarvik/scenario/run_stats.h"
#include "tarvik/scenario/service_builder.h"

namespace tarvik::python {

namespace {

void bind_error_handler(py::module_& module)
{
    auto collect = [](const ErrorHandler& handler, const py::object& exception) {
        std::string trace = exception.is_none() ? "" : script_trace(exception);
        without_lock([&] { handler.collect(trace); });
    };
    py::class_<ErrorHandler>(module, "ErrorHandler", "Keeps the last moments before a failure.")
        .def(py::init<std::shared_ptr<LoggingContext>>(), py::arg("logging_context"))
        .def_property_readonly("main_folder", &ErrorHandler::main_folder, "Holds a folder for each failure.")
        .def("collect", collect, py::arg("exception") = py::none(),
             "Writes the newest lines and pictures of the log, and the trace of the exception, into a "
             "folder.");
}

void bind_run_stats(py::module_& module)
{
    module.def(
        "collect_notification_metrics",
        [](const std::shared_ptr<BaseNotifier>& notifier, const std::shared_ptr<ReportBuilder>& builder) {
            return collect_notification_metrics(notifier.get(), builder.get());
        },
        py::arg("email_notifier"), py::arg("report_builder"),
        "How many lines of each kind the report has; the notifier counts before the builder.");
    module.def(
        "save_scenario_stats",
        [](const std::filesystem::path& stats_folder,
           const std::shared_ptr<StepsRunHandler>& steps_run_handler,
           const std::shared_ptr<ScenarioInfo>& scenario_info) {
            save_scenario_stats(stats_folder, *steps_run_handler, *scenario_info);
        },
        py::arg("stats_folder"), py::arg("steps_run_handler").none(false),
        py::arg("scenario_info").none(false), unlocked(), "Writes steps.json and metrics.json.");
    module.def(
        "post_scenario_metrics",
        [](const std::shared_ptr<ScenarioInfo>& scenario_info,
           const NotificationMetrics& notification_metrics, CloudClient& cloud_client,
           const std::string& scenario_name) {
            post_scenario_metrics(*scenario_info, notification_metrics, cloud_client, scenario_name);
        },
        py::arg("scenario_info").none(false), py::arg("notification_metrics"), py::arg("cloud_client"),
        py::arg("scenario_name"), unlocked(), "Tells the cloud API what the run used.");
}

template <class Config>
Value record_of(const Config& config)
{
    return codec<Config>().write(static_cast<const void*>(&config), {.objects = true});
}

void bind_service_builder(py::module_& module)
{
    auto robot = [](const std::string& name, const py::dict& data,
                    const std::optional<std::filesystem::path>& rdp_local_folder,
                    const std::shared_ptr<GlobalContext>& global_context) {
        ValueMap sections = service_sections(data);
        return without_lock(
            [&] { return ServiceBuilder::robot(name, sections, rdp_local_folder, global_context); });
    };
    auto report_builder = [](const py::dict& data, bool email_notifier_configuration) {
        return ServiceBuilder::report_builder(service_sections(data), email_notifier_configuration);
    };
    auto email_client = [](const py::dict& data, const std::shared_ptr<GlobalContext>& global_context) {
        ValueMap sections = service_sections(data);
        return without_lock([&] { return ServiceBuilder::email_client(sections, global_context); });
    };
    auto email_action_config = [](const py::dict& data, const std::string& protocol) {
        if (protocol != "imap" && protocol != "smtp")
            throw ValueError("The protocol is \"imap\" or \"smtp\", not '" + protocol + "'.");
        ValueMap sections = service_sections(data);
        return protocol == "imap" ? record_of(ServiceBuilder::imap_config(sections))
                                  : record_of(ServiceBuilder::smtp_config(sections));
    };
    auto email_extractor = [](const py::dict& data, const std::shared_ptr<EmailClient>& email_client,
                              const std::optional<py::iterable>& attachment_conditions) {
        ValueMap sections = service_sections(data);
        mail::Conditions conditions = conditions_in(attachment_conditions);
        return without_lock(
            [&] { return ServiceBuilder::email_extractor(sections, email_client, conditions); });
    };
    auto email_notifier = [](const py::dict& data, const std::shared_ptr<EmailClient>& email_client) {
        ValueMap sections = service_sections(data);
        return without_lock([&] { return ServiceBuilder::email_notifier(sections, email_client); });
    };
    py::class_<ServiceBuilder>(module, "ServiceBuilder",
                               "Makes what a scenario works with out of its whole configuration, a dict.")
        .def_static("robot", robot, py::arg("name"), py::arg("data"),
                    py::arg("rdp_local_folder") = py::none(), py::arg("global_context") = py::none())
        .def_static("email_client", email_client, py::arg("data"), py::arg("global_context") = py::none())
        .def_static("email_action_config", email_action_config, py::arg("data"), py::arg("protocol") = "imap",
                    "The account for the actions of tarvik.actions.email; the protocol may be \"smtp\".")
        .def_static("email_extractor", email_extractor, py::arg("data"), py::arg("email_client").none(false),
                    py::arg("attachment_conditions") = py::none())
        .def_static("email_notifier", email_notifier, py::arg("data"), py::arg("email_client"))
        .def_static("report_builder", report_builder, py::arg("data"),
                    py::arg("email_notifier_configuration") = false);
    module.attr("RDP_AUTO_FOLDER_VALUE") = RDP_AUTO_FOLDER_VALUE;
}

}

mail::Conditions conditions_in(const std::optional<py::iterable>& given)
{
    mail::Conditions conditions;
    if (!given)
        return conditions;
    // An OR of one stands for a condition that a script has written.
    py::object any = py::module_::import("tarvik._mail").attr("OrCondition");
    for (py::handle condition : *given) {
        py::object compiled = py::reinterpret_borrow<py::object>(condition);
        if (!py::isinstance<mail::BaseCondition>(condition))
            compiled = any(condition, py::arg("callback") = py::getattr(condition, "_callback", py::none()));
        conditions.push_back(py::cast<std::shared_ptr<mail::BaseCondition>>(compiled));
    }
    return conditions;
}

ValueMap service_sections(const py::dict& data)
{
    ValueMap sections;
    for (const char* name : {"robot", "email", "report_builder"})
        if (data.contains(name))
            sections[name] = from_python(data[name]);
    return sections;
}

void bind_services(py::module_& module)
{
    bind_error_handler(module);
    bind_run_stats(module);
    bind_service_builder(module);
}

}
