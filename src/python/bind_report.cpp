/*
 * Binds the records of a run's report and adds to them what plain fields cannot give, namely
 * computed properties and a method that appends messages.
 */
#include "bind.h"

#include "tarvik/report/records.h"

namespace tarvik::python {

void bind_report(py::module_& module)
{
    bind_enumerations<LogStatus>(module);
    auto add_sub_message = [](std::shared_ptr<LogEntry> entry,
                              const std::variant<std::string, std::vector<std::string>>& message) {
        // Both forms a script may pass end here, and the matching C++ overload is chosen by type.
        // Returning the entry lets calls be chained.
        std::visit([&](const auto& text) { entry->add_sub_message(text); }, message);
        return entry;
    };
    RecordClass<LogEntry> entry(module);
    entry.property("html_message", &LogEntry::html_message)
        .property("html_sub_messages", &LogEntry::html_sub_messages);
    py::object type = entry.object();
    type.attr("add_sub_message") =
        py::cpp_function(add_sub_message, py::name("add_sub_message"), py::is_method(type),
                         py::arg("message"), "Adds one message, or a list of them, below this one.");
    RecordClass<ReportSection>(module).property("is_empty", &ReportSection::is_empty);
    bind_records<PerformanceSubMetric, PerformanceMetrics, NotificationMetrics>(module);
}

}
