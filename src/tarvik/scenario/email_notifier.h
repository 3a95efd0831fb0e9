#pragma once

#include "tarvik/config/tarvik_config.h"
#include "tarvik/mail/email_client.h"
#include "tarvik/notifier/base_notifier.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

namespace tarvik {

// Asks for the figures of this script's last runs in the report.
struct EmailMetricsConfig
{
    std::vector<std::string> displayed_metrics;
    Mapping<std::string> translations; // names to the texts that are shown

    static const RecordType& record_type();
};

using MetricValue = std::variant<std::int64_t, double>;

struct HTMLReportMetrics
{
    double metrics_success_rate_value = 0; // per cent
    int metrics_total_runs_value = 0;
    std::string metrics_total_duration_value;
    Mapping<MetricValue> sub_metrics;

    static const RecordType& record_type();
};

// The chosen numbers under the names that people read, in the order of the storage.
Mapping<MetricValue> merge_and_translate_sub_metrics(const MetricsStorage& metrics,
                                                     const std::set<std::string>& included,
                                                     const Mapping<std::string>& translations);

struct ReportMail
{
    Mailboxes recipients = {}; // empty = those of the notifier
    bool logging_info = true;
    bool prefect_artifact = true;
    std::optional<std::string> email_subject = {}; // empty = the title of the report
    std::optional<std::vector<std::string>> email_attachments = {};
    std::optional<EmailMetricsConfig> email_metrics = {};
};

// Sends the notifications of a run as a mail. New scenarios use a ReportBuilder instead.
class EmailNotifier final : public BaseNotifier
{
public:
    // Throws RuntimeError for a client that cannot send.
    explicit EmailNotifier(std::shared_ptr<EmailClient> client = {}, std::string report_title = {},
                           Mailboxes recipients = {}, const std::string& logging_level = {},
                           NotificationTitles notification_titles = {});

    std::shared_ptr<EmailClient> client;

    std::string report_html(const std::optional<EmailMetricsConfig>& email_metrics = {}) const;
    void send_report(const ReportMail& mail = {}) const;
    void handle_event(const SendMessageEvent& event) const;

private:
    ValueMap metrics_of_last_runs(const EmailMetricsConfig& config, const DateTime& now) const;

    const Mailboxes recipients_;
    const TarvikConfig tarvik_config_;
    const DateTime start_time_;
};

}
