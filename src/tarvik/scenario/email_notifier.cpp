/*
 * Renders the notifications gathered by the base class into an HTML page and mails it. Sending
 * settles recipients and subject, has the page rendered, hands the mail to the client and only
 * then writes the log forms. Figures of past runs are added on request, from the statistics kept
 * for the configured log folder; when they cannot be computed, the page shows a message in their
 * place. Events go through the same sending as direct calls.
 */
#include "tarvik/scenario/email_notifier.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/version.h"
#include "tarvik/config/load.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/report/run_report.h"
#include "tarvik/run/localization.h"
#include "tarvik/run/metrics_names.h"
#include "tarvik/run/scenario_run.h"
#include "tarvik/run/time_span.h"
#include "tarvik/text/template.h"

#include <cmath>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr int METRICS_LAST_DAYS = 14;
constexpr const char* MOMENT = "%d.%m.%Y %H:%M";

std::string hours_and_minutes(Duration span)
{
    // Rounds down to whole minutes, and hours do not roll over into days: 25 h 30 min 50 s is 1530
    // minutes and reads "25h 30m".
    auto minutes = std::chrono::floor<std::chrono::minutes>(span).count();
    return fmt::format("{}h {}m", minutes / 60, minutes % 60);
}

// Notifications are passed on as finished HTML. A block without notifications still appears, with
// an empty list.
ValueList blocks_for_template(const BaseNotifier& notifier)
{
    ValueList blocks;
    for (const auto& block : notifier.blocks()) {
        ValueList notifications;
        for (const auto& notification : block->notifications())
            notifications.push_back(ValueMap{{"html", notification->html()}});
        blocks.push_back(ValueMap{{"title", block->title}, {"notifications", notifications}});
    }
    return blocks;
}

// An event brings its recipients as an untyped value. What the codec finds wrong is gathered and
// thrown as one ValidationError, so a partly read list does not get out.
Mailboxes mailboxes_in(const Value& recipients)
{
    Mailboxes mailboxes;
    Problems problems;
    codec<Mailboxes>().read(recipients, static_cast<void*>(&mailboxes), problems);
    if (!problems.empty())
        throw ValidationError("recipients", problems.take());
    return mailboxes;
}

HTMLReportMetrics report_metrics(const ScenarioRunStats& stats, const EmailMetricsConfig& config)
{
    // The configured texts are written over the built-in ones, so a configuration needs to give
    // only those that differ.
    Mapping<std::string> names = MetricsNamesTranslation::items();
    for (const auto& [name, text] : config.translations)
        names[name] = text;
    const std::set<std::string> included(config.displayed_metrics.begin(), config.displayed_metrics.end());
    // The rate is a share of one and becomes a percentage with two places: 2 good runs of 3 give
    // 0.66667, times 1e4 is 6666.7, rounded 6667, divided by 100 is 66.67.
    return {std::round(stats.success_rate() * 1e4) / 100, static_cast<int>(stats.runs.size()),
            format_timedelta(stats.duration()),
            merge_and_translate_sub_metrics(stats.metrics(), included, names)};
}

// The page gets `sub_metrics` as a list of rows with a name and a value; the other figures stay
// under the names of their members.
ValueMap values_for_template(const HTMLReportMetrics& metrics)
{
    ValueMap values = to_value(metrics).as_map();
    ValueList rows;
    for (const auto& [name, value] : values["sub_metrics"].as_map())
        rows.push_back(ValueMap{{"name", name}, {"value", value}});
    values["sub_metrics"] = rows;
    return values;
}

}

TARVIK_PLAIN_RECORD(HTMLReportMetrics, metrics_success_rate_value, metrics_total_runs_value,
                    metrics_total_duration_value, sub_metrics)

const RecordType& EmailMetricsConfig::record_type()
{
    static const RecordType type =
        RecordBuilder<EmailMetricsConfig>("EmailMetricsConfig",
                                          "Asks for the figures of this script's last runs in the report.")
            .field("displayed_metrics", &EmailMetricsConfig::displayed_metrics)
            .required()
            .field("translations", &EmailMetricsConfig::translations)
            .doc("names to the texts that are shown");
    return type;
}

Mapping<MetricValue> merge_and_translate_sub_metrics(const MetricsStorage& metrics,
                                                     const std::set<std::string>& included,
                                                     const Mapping<std::string>& translations)
{
    // The additional metrics sit in a nested entry. It is taken out and its figures are set beside
    // the built-in ones, so that `included` can pick both by plain name. An additional metric with
    // the name of a built-in one replaces it.
    ValueMap all = to_value(metrics).as_map();
    all.erase("additional_metrics");
    for (const auto& [name, value] : metrics.output_additional_metrics())
        all.set(name, value);
    Mapping<MetricValue> shown;
    for (const auto& [key, value] : all) {
        const std::string& name = key.as_text();
        if (!included.contains(name))
            continue;
        const std::string* text = translations.find(name);
        // Two names translated to the same text share one entry, and the later value stays.
        // Integers keep their type; other values are read as floating-point numbers.
        shown[text ? *text : name] =
            value.is(Value::Kind::integer) ? MetricValue(value.as_integer()) : MetricValue(value.as_number());
    }
    return shown;
}

EmailNotifier::EmailNotifier(std::shared_ptr<EmailClient> client, std::string report_title,
                             Mailboxes recipients, const std::string& logging_level,
                             NotificationTitles notification_titles)
    : BaseNotifier(std::move(report_title), logging_level, std::move(notification_titles)),
      client(std::move(client)), recipients_(std::move(recipients)), tarvik_config_(load_default_config()),
      start_time_(DateTime::now_local())
{
    // `this->` is needed, as the parameter of the same name has been moved from and is null here.
    // Having no client is accepted, since one can be assigned before sending.
    if (this->client && !this->client->smtp_is_initialized())
        throw RuntimeError("Client's SMTP is not set up, call EmailClient.setup_smtp(...)");
}

// Gives either the figures or `metrics_error_message`. The message stands for a period without
// statistics as well as for an exception, which is also logged.
ValueMap EmailNotifier::metrics_of_last_runs(const EmailMetricsConfig& config, const DateTime& now) const
{
    try {
        auto stats = calculate_scenario_metrics(get_stats_folder(tarvik_config_.logger.log_folder),
                                                get_running_script_name(),
                                                now - std::chrono::days(METRICS_LAST_DAYS), now);
        if (stats)
            return values_for_template(report_metrics(*stats, config));
    } catch (const std::exception& error) { // must not stop the report
        logger().exception("Error while calculating metrics", error);
    }
    return {{"metrics_error_message", gettext("metrics_no_data")}};
}

std::string EmailNotifier::report_html(const std::optional<EmailMetricsConfig>& email_metrics) const
{
    // Loaded once per process, at the first report. If loading throws, the next call tries again.
    static const Template page(load_html_template(resource_folder() / "templates/notifier/report.tmpl.html"));
    // One moment serves as the end of the metrics period, the finish time and the end of the
    // duration, so the page agrees with itself.
    const DateTime now = DateTime::now_local();
    ValueMap values = email_metrics ? metrics_of_last_runs(*email_metrics, now) : ValueMap();
    values["include_metrics"] = email_metrics.has_value();
    values["metrics_last_days"] = METRICS_LAST_DAYS;
    values["report_title"] = report_title;
    values["notify_blocks"] = blocks_for_template(*this);
    values["start_datetime"] = format_time(start_time_, MOMENT);
    values["finish_datetime"] = format_time(now, MOMENT);
    values["duration"] = hours_and_minutes(now - start_time_);
    values["run_id"] = tarvik_run_id();
    values["core_version"] = VERSION;
    return page.render(values, {.translate = [](const std::string& id) { return gettext(id); }});
}

void EmailNotifier::send_report(const ReportMail& mail) const
{
    // The member is public and may have changed since the constructor tested it, so it is looked
    // at again before the page is rendered.
    if (!client)
        throw RuntimeError("Email client is not set on the notifier, pass client= in constructor or assign "
                           "notifier.client before send_report");
    MailText text{.recipients = mail.recipients.empty() ? recipients_ : mail.recipients,
                  .subject = mail.email_subject.value_or(""),
                  .message = report_html(mail.email_metrics),
                  .message_as_html = true};
    // Covers both a missing subject and one given as an empty text.
    if (text.subject.empty())
        text.subject = report_title;
    for (const std::string& file : mail.email_attachments.value_or(std::vector<std::string>()))
        text.attachments.push_back(std::filesystem::path(file));
    // The log forms come after the mail, so when sending throws, neither of them is written.
    client->send_mail(std::move(text));
    if (mail.logging_info)
        log_plain_text();
    if (mail.prefect_artifact)
        log_prefect_markdown_text();
}

void EmailNotifier::handle_event(const SendMessageEvent& event) const
{
    // The values are positional and must follow the order of the members of ReportMail.
    // `email_metrics` is left out, so a report sent by an event has no figures of past runs.
    send_report({mailboxes_in(event.recipients), event.logging_info, event.prefect_artifact,
                 event.email_subject, event.email_attachments});
}

}
