/*
 * Gives Python the builder that collects messages during a run and the records that a finished
 * report consists of. A script makes a builder, opens a section in a `with` block, adds entries to
 * the active section, and at the end asks for the report or its HTML with the end time and
 * optional performance data. Entries are added inside without_lock, on arguments that are already
 * C++ values. The calls that make the report first read a Python object, so they go through
 * performance_of.
 */
#include "bind.h"

#include "python/border/scripts.h"

#include "tarvik/report/report_builder.h"
#include "tarvik/run/scenario_run.h"

namespace tarvik::python {

namespace {

using SubMessages = std::optional<ReportBuilder::Messages>;
using EntryMethod = std::shared_ptr<LogEntry> (ReportBuilder::*)(const std::string&,
                                                                 const ReportBuilder::Messages&);

// Sorts the performance data of a report into one of three cases: None gives an empty value, a
// PerformanceMetrics is copied, and anything else must be a ScenarioRunStats, which is shared with
// the script. An object of another type makes the last cast throw, so the error comes before any
// report is built.
ReportBuilder::Performance performance_of(const py::object& data)
{
    if (data.is_none())
        return {};
    // The caster is used directly because load answers with false where py::cast would throw. Its
    // second argument forbids implicit conversions, so only a real PerformanceMetrics is taken
    // here and statistics go on to the next case.
    if (py::detail::make_caster<PerformanceMetrics>().load(data, false))
        return py::cast<PerformanceMetrics>(data);
    return std::shared_ptr<const ScenarioRunStats>(py::cast<std::shared_ptr<ScenarioRunStats>>(data));
}

void bind_builder(py::module_& module)
{
    // __exit__ accepts the three exception arguments of Python but ignores them, and it returns
    // None. The section is thus left after a failure too, and the exception goes on to the caller.
    py::class_<ReportSectionManager>(module, "ReportSectionManager",
                                     "A section of a report; inside its `with` block the builder adds to it.")
        .def_property_readonly("id", &ReportSectionManager::id)
        .def("__enter__", &ReportSectionManager::enter)
        .def("__exit__", [](ReportSectionManager& section, const py::args&) { section.leave(); });

    // Kept in a variable because the loop at the end of this function adds more methods to the
    // class.
    py::class_<ReportBuilder, std::shared_ptr<ReportBuilder>> builder(
        module, "ReportBuilder", "Collects what a run has to tell people while it runs.");
    builder
        .def(py::init([](std::string title, std::string run_id, DateTime start_time,
                         std::optional<std::map<LogStatus, std::string>> message_titles,
                         const std::optional<std::string>& logging_level,
                         std::optional<std::vector<std::string>> metrics_to_display) {
                 // None for the titles or the metrics becomes an empty container, so the two cases
                 // cannot be told apart afterwards. The logging level is passed on as an optional,
                 // so there a None is kept.
                 return std::make_shared<ReportBuilder>(
                     std::move(title), std::move(run_id), std::move(start_time),
                     message_titles.value_or(std::map<LogStatus, std::string>()), logging_level,
                     metrics_to_display.value_or(std::vector<std::string>()));
             }),
             py::arg("title"), py::arg("run_id"), py::arg("start_time"),
             py::arg("message_titles") = py::none(), py::arg("logging_level") = py::none(),
             py::arg("metrics_to_display") = py::none())
        .def("create_section", &ReportBuilder::create_section, py::arg("title"),
             py::arg("sub_title") = py::none(), py::arg("section_id") = py::none(),
             "Adds a section, to be used in a `with` block.")
        .def("set_active_section", &ReportBuilder::set_active_section, py::arg("section_id"))
        .def(
            "custom",
            [](ReportBuilder& self, const std::string& message, LogStatus status,
               const SubMessages& sub_messages, std::optional<std::string> status_text) {
                // Capturing by reference is fine here, since the lambda runs to its end before the
                // arguments go away. The entry is turned into a Python object only after
                // without_lock has returned.
                return without_lock([&] {
                    return self.custom(message, status, sub_messages.value_or(ReportBuilder::Messages()),
                                       status_text);
                });
            },
            py::arg("message"), py::arg("status"), py::arg("sub_messages") = py::none(),
            py::arg("status_text") = py::none(), "Adds an entry with any status to the active section.")
        .def_property_readonly("metrics", &ReportBuilder::metrics)
        .def_property_readonly("title", &ReportBuilder::title)
        .def_property_readonly("active_section_id", &ReportBuilder::active_section_id)
        .def_property_readonly("last_section", &ReportBuilder::last_section)
        .def_property_readonly("is_empty", &ReportBuilder::is_empty)
        .def(
            "get_run_report",
            [](const ReportBuilder& self, const DateTime& end_time, const py::object& performance_data) {
                // performance_of inspects a Python object, so this call is not wrapped in
                // without_lock as the entry methods are.
                return self.get_run_report(end_time, performance_of(performance_data));
            },
            py::arg("end_time"), py::arg("performance_data") = py::none())
        .def(
            "generate_html_report",
            [](const ReportBuilder& self, const DateTime& end_time, const py::object& performance_data) {
                return self.generate_html_report(end_time, performance_of(performance_data));
            },
            py::arg("end_time"), py::arg("performance_data") = py::none(),
            "The report as a page that stands alone.");

    // The methods that add an entry with a fixed status differ only in name, target and help text.
    // Another one with the same signature needs just a new row; `custom` stands apart because it
    // also takes a status and its text.
    const std::tuple<const char*, EntryMethod, const char*> entries[] = {
        {"inactive", &ReportBuilder::inactive, "Nothing had to be done."},
        {"successful", &ReportBuilder::successful, "Something was done."},
        {"unable_to_process", &ReportBuilder::unable_to_process, "Something was left for people to do."},
        {"warning", &ReportBuilder::warning, "Something wants a look."},
        {"error", &ReportBuilder::error, "Something failed."},
    };
    // `add` refers to an element of a local array that is gone when bind_builder returns, while
    // the method is called much later. The capture `add = add` therefore stores a copy of the
    // member pointer.
    for (const auto& [name, add, doc] : entries)
        builder.def(
            name,
            [add = add](ReportBuilder& self, const std::string& message, const SubMessages& sub_messages) {
                // No sub-messages and an empty list come to the same thing.
                return without_lock(
                    [&] { return (self.*add)(message, sub_messages.value_or(ReportBuilder::Messages())); });
            },
            py::arg("message"), py::arg("sub_messages") = py::none(), doc);
}

}

void bind_report(py::module_& module)
{
    bind_enumerations<LogStatus>(module);
    // Takes a single string or a list of strings and returns the same entry, so calls can be
    // chained: entry.add_sub_message("a").add_sub_message(["b", "c"]).
    auto add_sub_message = [](std::shared_ptr<LogEntry> entry,
                              const std::variant<std::string, std::vector<std::string>>& message) {
        // The generic lambda is compiled once for each alternative, so overload resolution picks
        // the add_sub_message that fits a string or a list.
        std::visit([&](const auto& text) { entry->add_sub_message(text); }, message);
        return entry;
    };
    // Kept in a variable because add_method below needs the Python class object behind it.
    RecordClass<LogEntry> entry(module);
    entry.property("html_message", &LogEntry::html_message)
        .property("html_sub_messages", &LogEntry::html_sub_messages);
    add_method(entry.object(), "add_sub_message", add_sub_message, py::arg("message"),
               "Adds one message, or a list of them, below this one.");
    RecordClass<ReportSection>(module).property("is_empty", &ReportSection::is_empty);
    bind_records<PerformanceSubMetric, PerformanceMetrics, NotificationMetrics>(module);
    bind_enumerations<ReportStatus>(module);
    RecordClass<RunReport>(module)
        .property("duration", &RunReport::duration)
        .property("overall_status", &RunReport::overall_status)
        .property("is_empty", &RunReport::is_empty);
    // Comes after LogStatus, LogEntry and PerformanceMetrics, which the builder's methods take or
    // return.
    bind_builder(module);
    // Renders a report that already exists, whereas the builder's method of the same name starts
    // from the entries collected so far and an end time.
    module.def("generate_html_report", &generate_html_report, py::arg("report"),
               "The report as a page that stands alone.");
    module.def("load_html_template", &load_html_template, py::arg("file_path"));
    module.def("create_performance_metrics", &create_performance_metrics, py::arg("statistics"),
               py::arg("metric_names"));
}

}
