#pragma once

#include "tarvik/report/run_report.h"

#include <map>
#include <memory>
#include <mutex>
#include <variant>

namespace tarvik {

class ReportSectionManager;
class RunFailures;

// Collects what a run has to tell people while it runs. Sections and entries are only added; an entry that
// was handed out stays part of the report. Any thread may add; the active section is the same for all.
class ReportBuilder : public std::enable_shared_from_this<ReportBuilder>
{
public:
    static constexpr const char* DEFAULT_SECTION = "__report_default_section";
    using Messages = std::vector<std::string>;
    using Performance =
        std::variant<std::monostate, PerformanceMetrics, std::shared_ptr<const ScenarioRunStats>>;

    // With a logging level ("info") every entry goes to the log as well. Throws ValueError for an unknown
    // one.
    ReportBuilder(std::string title, std::string run_id, DateTime start_time,
                  std::map<LogStatus, std::string> message_titles = {},
                  const std::optional<std::string>& logging_level = {},
                  std::vector<std::string> metrics_to_display = {});

    // What this run fails at is an error of its report.
    void tell_failures_of(std::shared_ptr<const RunFailures> run);

    // The section does not become the active one by itself. Its id is the title, unless one is given.
    ReportSectionManager create_section(const std::string& title, std::optional<std::string> sub_title = {},
                                        std::optional<std::string> section_id = {});
    void set_active_section(const std::string& section_id);

    std::shared_ptr<LogEntry> custom(const std::string& message, LogStatus status,
                                     const Messages& sub_messages = {},
                                     std::optional<std::string> status_text = {});
    std::shared_ptr<LogEntry> inactive(const std::string& message, const Messages& sub_messages = {});
    std::shared_ptr<LogEntry> successful(const std::string& message, const Messages& sub_messages = {});
    std::shared_ptr<LogEntry> unable_to_process(const std::string& message,
                                                const Messages& sub_messages = {});
    std::shared_ptr<LogEntry> warning(const std::string& message, const Messages& sub_messages = {});
    std::shared_ptr<LogEntry> error(const std::string& message, const Messages& sub_messages = {});

    NotificationMetrics metrics() const;
    const std::string& title() const { return title_; }
    std::string active_section_id() const;
    ReportSectionManager last_section();
    bool is_empty() const;

    RunReport get_run_report(const DateTime& end_time, const Performance& performance_data = {}) const;
    std::string generate_html_report(const DateTime& end_time,
                                     const Performance& performance_data = {}) const;

private:
    struct Section
    {
        std::string id;
        ReportSection content;
    };

    Section* find_section(const std::string& id); // the caller holds the mutex
    std::vector<Section> sections_so_far() const;
    std::shared_ptr<LogEntry> new_entry(const std::string& message, LogStatus status) const;

    const std::string title_, run_id_;
    const DateTime start_time_;
    const std::map<LogStatus, std::string> message_titles_;
    const std::optional<int> logging_level_;
    const std::vector<std::string> metrics_to_display_;

    std::shared_ptr<const RunFailures> failures_;

    mutable std::mutex mutex_;
    std::vector<Section> sections_;
    std::string active_section_id_ = DEFAULT_SECTION;
};

// Between `enter` and `leave` the builder adds to this section.
class ReportSectionManager
{
public:
    ReportSectionManager(std::shared_ptr<ReportBuilder> builder, std::string id);

    const std::string& id() const { return id_; }
    const std::shared_ptr<ReportBuilder>& enter();
    void leave();

private:
    std::shared_ptr<ReportBuilder> builder_;
    std::string id_, former_id_;
};

}
