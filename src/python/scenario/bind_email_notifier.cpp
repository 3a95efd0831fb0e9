#include "bind.h"

#include "tarvik/scenario/email_notifier.h"

namespace tarvik::python {

namespace {

// Another event is not for this notifier.
bool handle_event(const EmailNotifier& notifier, const py::object& event)
{
    const AnyRecord* record = record_in(event);
    if (!record || !is_a(*record->type, SendMessageEvent::record_type()))
        return false;
    const SendMessageEvent message = *static_cast<const SendMessageEvent*>(record->object.get());
    without_lock([&] { notifier.handle_event(message); });
    return true;
}

}

void bind_email_notifier(py::module_& module)
{
    using Client = std::shared_ptr<EmailClient>;
    using Text = std::optional<std::string>;
    using Names = std::map<std::string, std::string>;
    bind_records<EmailMetricsConfig, HTMLReportMetrics>(module);
    module.def(
        "merge_and_translate_sub_metrics",
        [](const std::shared_ptr<MetricsStorage>& metrics, const std::set<std::string>& metrics_to_include,
           const Names& translations) {
            Mapping<std::string> names;
            for (const auto& [name, text] : translations)
                names[name] = text;
            py::dict shown;
            for (const auto& [name, value] :
                 merge_and_translate_sub_metrics(*metrics, metrics_to_include, names))
                shown[py::str(name)] = value;
            return shown;
        },
        py::arg("metrics").none(false), py::arg("metrics_to_include"), py::arg("translations"),
        "The chosen numbers under the names that people read.");

    auto make = [](const Client& client, std::string report_title, const Mailboxes& recipients,
                   const Text& level, const std::optional<NotificationTitles>& titles) {
        return without_lock([&] {
            return std::make_shared<EmailNotifier>(client, std::move(report_title), recipients,
                                                   level.value_or(""), titles.value_or(NotificationTitles()));
        });
    };
    auto send = [](const EmailNotifier& notifier, const Mailboxes& recipients, bool logging_info,
                   bool prefect_artifact, const Text& subject,
                   const std::optional<std::vector<std::string>>& attachments,
                   const std::optional<EmailMetricsConfig>& metrics) {
        notifier.send_report({recipients, logging_info, prefect_artifact, subject, attachments, metrics});
    };
    py::class_<EmailNotifier, BaseNotifier, std::shared_ptr<EmailNotifier>> type(
        module, "EmailNotifier",
        "Sends the notifications of a run as a mail. New scenarios use a ReportBuilder.");
    type.def(py::init(make), py::arg("client") = py::none(), py::arg("report_title") = "",
             py::arg("recipients") = py::none(), py::arg("logging_level") = py::none(),
             py::arg("notification_titles") = py::none())
        .def_readwrite("client", &EmailNotifier::client)
        .def("report_html", &EmailNotifier::report_html, py::arg("email_metrics") = py::none(), unlocked(),
             "The report as a page.")
        .def("send_report", send, py::arg("recipients") = py::none(), py::arg("logging_info") = true,
             py::arg("prefect_artifact") = true, py::arg("email_subject") = py::none(),
             py::arg("email_attachments") = py::none(), py::arg("email_metrics") = py::none(), unlocked(),
             "Mails the report, and writes it into the log and on the page of the run.");
    // `def` would take the method of the base class, which is written in Python, for an overload.
    add_method(type, "handle_event", &handle_event, py::arg("event"),
               "Sends the report for a SendMessageEvent. Returns whether it was one.");
}

}
