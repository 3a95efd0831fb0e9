/*
 * Gives Python the counters of a run, its statistics, the figures on orchestrator flows and the
 * translated texts. Counters are added up with + into a new object or with += in place, and
 * storages from many runs can be summed in one call. What ended a step is judged here, on the
 * Python exception, so the C++ counters only receive a yes or no. The counters are bound first,
 * since the functions on statistics use MetricsStorage.
 */
#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/run/localization.h"
#include "tarvik/run/metrics_names.h"
#include "tarvik/run/prefect_flow.h"
#include "tarvik/run/scenario_run.h"

namespace tarvik::python {

namespace {

// A step counts as a success when it ended without an exception or with a StepWarningException; a
// ValueError, for example, makes it a failure. The test is for an instance, so passing the
// exception class itself would count as a failure.
bool is_success(py::object exception)
{
    py::object warning = py::module_::import("tarvik.core.utils.exceptions").attr("StepWarningException");
    return exception.is_none() || py::isinstance(exception, warning);
}

// Adds in place and returns the pointer it was given, as Python expects of __iadd__, whose result
// is assigned back to the name on the left.
template <class T>
std::shared_ptr<T> added(std::shared_ptr<T> total, const T& more)
{
    *total += more;
    return total;
}

void bind_counters(py::module_& module)
{
    bind_enumerations<MetricType, MetricsNames>(module);
    bind_records<StepMetric>(module);
    RecordClass<AdditionalMetrics>(module)
        .property("metric_output", &AdditionalMetrics::metric_output,
                  "The success rate or the count, as the metric's type says.")
        .property("success_rate", &AdditionalMetrics::success_rate)
        .property("failure_rate", &AdditionalMetrics::failure_rate)
        .def("increase_total", &AdditionalMetrics::increase_total)
        .def("increase_success", &AdditionalMetrics::increase_success)
        .def("__add__", &AdditionalMetrics::operator+);
    RecordClass<MetricsStorage>(module)
        .property("output_additional_metrics", &MetricsStorage::output_additional_metrics)
        .def(
            "increment_additional_metric",
            [](MetricsStorage& metrics, const StepMetric& step_metric, py::object exception) {
                // The exception is reduced to a bool before the call, so the storage never deals
                // with Python objects.
                metrics.increment_additional_metric(step_metric, is_success(std::move(exception)));
            },
            py::arg("step_metric"), py::arg("exception") = py::none(),
            "Counts a run of a step, with what ended it.")
        .def("__add__", &MetricsStorage::operator+);
    // Without __iadd__ Python would fall back to __add__ and bind the name to a new object. Anyone
    // else who holds the old total would then miss what was added.
    add_method(module.attr("AdditionalMetrics"), "__iadd__", &added<AdditionalMetrics>);
    add_method(module.attr("MetricsStorage"), "__iadd__", &added<MetricsStorage>);
}

void bind_statistics(py::module_& module)
{
    bind_records<PlatformInfo>(module);
    RecordClass<ScenarioInfo>(module)
        .def("set_end_time", &ScenarioInfo::set_end_time, "To now, once.")
        .def("as_pretty_table", &ScenarioInfo::as_pretty_table);
    RecordClass<ScenarioRun>(module).def_static("load_from_stats_folder",
                                                &ScenarioRun::load_from_stats_folder, py::arg("folder_path"),
                                                "What a run left in its statistics folder.");
    // With a __len__, Python also uses the length as the truth value: `if stats:` is false for
    // statistics without runs, not only for None. Code that means None should test `is None`.
    RecordClass<ScenarioRunStats>(module)
        .property("metrics", &ScenarioRunStats::metrics)
        .def("__len__", [](ScenarioRunStats& stats) { return stats.runs.size(); });
    module.def("calculate_scenario_duration", &calculate_scenario_duration, py::arg("scenario_runs"));
    module.def(
        "cumulate_scenario_metrics",
        [](const std::vector<MetricsStorage>& metrics) {
            // The sum starts from a fresh storage, so an empty list gives an empty storage and not
            // an error, and the storages passed in are left unchanged.
            MetricsStorage sum;
            for (const auto& one : metrics)
                sum += one;
            return sum;
        },
        py::arg("metrics"), "The sum of many storages.");
    module.def("calculate_steps_success_rate", &calculate_steps_success_rate, py::arg("scenario_runs"),
               "The share of top-level steps that did not crash.");
    // The absence of runs is told by None, so a caller has to test the result before reading from
    // it. The same holds for calculate_monthly_metrics.
    module.def("calculate_scenario_metrics", &calculate_scenario_metrics, py::arg("stats_folder"),
               py::arg("script_name"), py::arg("date_from") = py::none(), py::arg("date_to") = py::none(),
               unlocked(), "The runs of a script in a period, or None when there are none.");
    module.def("calculate_monthly_metrics", &calculate_monthly_metrics, py::arg("log_folder"), unlocked(),
               "The runs of this script since the first of the month, or None when there are none.");
}

void bind_flows(py::module_& module)
{
    bind_records<PrefectFlow, PrefectMarkdownReport, PrefectFlowRun>(module);
    module.def("calculate_flows_success_rate", &calculate_flows_success_rate, py::arg("flow_runs"));
    module.def("calculate_flows_duration", &calculate_flows_duration, py::arg("flow_runs"));
}

}

void bind_metrics(py::module_& module)
{
    bind_counters(module);
    bind_statistics(module);
    bind_flows(module);
    module.def("metric_names_translation", [] {
        // A new dict is filled on each call, so a script that changes it does not change the
        // translations themselves.
        py::dict names;
        for (const auto& [name, text] : MetricsNamesTranslation::items())
            names[py::str(name)] = text;
        return names;
    });
    module.def(
        "gettext", &gettext, py::arg("message"),
        "The text for a message id in the language of TARVIK__LOCALE; the id itself when there is none.");
    module.def("speak", &speak, py::arg("language"),
               "Sets the language of `gettext` in this thread and gives the one before.");
    module.attr("LOCALE_KEY") = LOCALE_KEY;
    // These attributes are computed once, when the module is set up. A later call of `speak`
    // leaves them as they are, so they do not tell which language a thread is using.
    module.attr("LOCALE_VALUE") = locale_value();
    module.attr("LOCALE_ROOT") = locale_root();
    module.attr("available_locales") = available_locales();
}

}
