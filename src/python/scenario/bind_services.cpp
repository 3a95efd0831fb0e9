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
    py::class_<ServiceBuilder>(module, "ServiceBuilder",
                               "Makes what a scenario works with out of its whole configuration, a dict.")
        .def_static("robot", robot, py::arg("name"), py::arg("data"),
                    py::arg("rdp_local_folder") = py::none(), py::arg("global_context") = py::none())
        .def_static("report_builder", report_builder, py::arg("data"),
                    py::arg("email_notifier_configuration") = false);
    module.attr("RDP_AUTO_FOLDER_VALUE") = RDP_AUTO_FOLDER_VALUE;
}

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
