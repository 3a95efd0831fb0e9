/*
 * Gathers the sections and entries of a run and makes the report from them. The adding methods end
 * in custom, which puts the entry into the active section under the mutex, logs it if a level is
 * set and hands the shared entry back. The metrics, the emptiness test and the report all start
 * from sections_so_far, a copy of the list completed with failures that no entry tells yet. A
 * ReportSectionManager makes its section the active one on enter and restores the earlier one on
 * leave.
 */
#include "tarvik/report/report_builder.h"

#include "tarvik/logging/logger.h"
#include "tarvik/run/localization.h"
#include "tarvik/run/run_failures.h"
#include "tarvik/run/scenario_run.h"

#include <algorithm>

namespace tarvik {

namespace {

// Whether the scenario has written it into its report by itself.
bool tells(const ReportSection& section, const StepRunException& failure)
{
    // The message only has to occur within the entry, so a scenario may put words of its own
    // around it.
    return std::ranges::any_of(section.log_entries, [&](const auto& entry) {
        return entry->status == LogStatus::ERROR && entry->message.find(failure.message) != std::string::npos;
    });
}

}

// The default section goes in first and no method removes a section, so the list has a front and a
// back at any time and the initial active id can be found.
ReportBuilder::ReportBuilder(std::string title, std::string run_id, DateTime start_time,
                             std::map<LogStatus, std::string> message_titles,
                             const std::optional<std::string>& logging_level,
                             std::vector<std::string> metrics_to_display)
    : title_(std::move(title)), run_id_(std::move(run_id)), start_time_(std::move(start_time)),
      message_titles_(std::move(message_titles)),
      logging_level_(logging_level ? std::optional(level_number(*logging_level)) : std::nullopt),
      metrics_to_display_(std::move(metrics_to_display)),
      sections_{{DEFAULT_SECTION, {gettext("report.default_section.title"), {}, {}}}}
{
}

ReportBuilder::Section* ReportBuilder::find_section(const std::string& id)
{
    // The pointer leads into the vector and is good only while the mutex is held, as a new section
    // may move the others.
    auto found = std::ranges::find(sections_, id, &Section::id);
    return found == sections_.end() ? nullptr : &*found;
}

void ReportBuilder::tell_failures_of(std::shared_ptr<const RunFailures> run)
{
    // Keeps the shared object, not a copy of its failures, so those that happen later appear in
    // later reports.
    failures_ = std::move(run);
}

std::vector<ReportBuilder::Section> ReportBuilder::sections_so_far() const
{
    // The lock covers only the copying. The copied sections still share their entries with the
    // originals.
    std::vector<Section> sections;
    {
        std::lock_guard lock(mutex_);
        sections = sections_;
    }
    // Failures go into the copy, so repeated calls do not pile them up in the builder. They land
    // in the default section, which is thereby no longer empty and appears in the report.
    if (failures_)
        for (const StepRunException& failure : failures_->so_far())
            if (std::ranges::none_of(sections,
                                     [&](const Section& section) { return tells(section.content, failure); }))
                sections.front().content.log_entries.push_back(
                    new_entry(sentence_of(failure), failure.warning ? LogStatus::WARNING : LogStatus::ERROR));
    return sections;
}

std::shared_ptr<LogEntry> ReportBuilder::new_entry(const std::string& message, LogStatus status) const
{
    auto entry = std::make_shared<LogEntry>();
    // A title given to the constructor for this status goes before the translated default.
    auto own_title = message_titles_.find(status);
    entry->status = status;
    entry->status_text = own_title == message_titles_.end() ? default_title(status) : own_title->second;
    entry->message = message;
    return entry;
}

ReportSectionManager ReportBuilder::create_section(const std::string& title,
                                                   std::optional<std::string> sub_title,
                                                   std::optional<std::string> section_id)
{
    // Two sections with the same title are possible only if one of them gets an id of its own.
    std::string id = section_id.value_or(title);
    auto section = from_value<ReportSection>(ValueMap{{"title", title}}); // checks it
    section.sub_title = std::move(sub_title);
    {
        // Search and insertion share one lock, or two threads could both find the id free and add
        // it twice.
        std::lock_guard lock(mutex_);
        if (find_section(id))
            throw ValueError("Section '" + id + "' already exists");
        sections_.push_back({id, std::move(section)});
    }
    // The lock must be released by now: the manager's constructor asks for the active section,
    // which takes the same mutex. The builder itself has to be owned by a shared_ptr for
    // shared_from_this to work.
    return {shared_from_this(), id};
}

std::string ReportBuilder::active_section_id() const
{
    std::lock_guard lock(mutex_);
    return active_section_id_;
}

void ReportBuilder::set_active_section(const std::string& section_id)
{
    std::lock_guard lock(mutex_);
    // Refusing unknown ids keeps the active id in the list at all times, which is why custom uses
    // the result of find_section without a test.
    if (!find_section(section_id))
        throw ValueError("Section '" + section_id + "' does not exist");
    active_section_id_ = section_id;
}

std::shared_ptr<LogEntry> ReportBuilder::custom(const std::string& message, LogStatus status,
                                                const Messages& sub_messages,
                                                std::optional<std::string> status_text)
{
    // The entry is completed before it joins the section, because other threads can reach it from
    // then on.
    std::shared_ptr<LogEntry> entry = new_entry(message, status);
    if (status_text)
        entry->status_text = std::move(status_text);
    entry->sub_messages = sub_messages;
    std::string section;
    {
        std::lock_guard lock(mutex_);
        // Remembered for the log line, which is written after the lock is released, when another
        // thread may have switched sections. In section "Orders" the message "done" is logged as
        // "[Orders] done".
        section = active_section_id_;
        find_section(section)->content.log_entries.push_back(entry);
    }
    if (logging_level_) {
        std::string line = "[" + section + "] " + message;
        for (const std::string& sub_message : sub_messages)
            line += "\n\t" + sub_message;
        get_logger("core.services.ReportBuilder").log(*logging_level_, line);
    }
    return entry;
}

std::shared_ptr<LogEntry> ReportBuilder::inactive(const std::string& message, const Messages& sub_messages)
{
    return custom(message, LogStatus::INACTIVE, sub_messages);
}

std::shared_ptr<LogEntry> ReportBuilder::successful(const std::string& message, const Messages& sub_messages)
{
    return custom(message, LogStatus::SUCCESS, sub_messages);
}

std::shared_ptr<LogEntry> ReportBuilder::unable_to_process(const std::string& message,
                                                           const Messages& sub_messages)
{
    // Such entries count under info in the metrics.
    return custom(message, LogStatus::INFO, sub_messages);
}

std::shared_ptr<LogEntry> ReportBuilder::warning(const std::string& message, const Messages& sub_messages)
{
    return custom(message, LogStatus::WARNING, sub_messages);
}

std::shared_ptr<LogEntry> ReportBuilder::error(const std::string& message, const Messages& sub_messages)
{
    return custom(message, LogStatus::ERROR, sub_messages);
}

NotificationMetrics ReportBuilder::metrics() const
{
    NotificationMetrics metrics;
    int* counters[] = {&metrics.inactive, &metrics.success, &metrics.info, &metrics.warning, &metrics.error};
    // Starts from the completed copy, so failures that the scenario did not report itself are
    // counted as well.
    for (const Section& section : sections_so_far())
        for (const auto& entry : section.content.log_entries)
            ++*counters[static_cast<int>(entry->status)];
    return metrics;
}

ReportSectionManager ReportBuilder::last_section()
{
    return {shared_from_this(), sections_so_far().back().id};
}

bool ReportBuilder::is_empty() const
{
    // A failure that no entry tells makes the report non-empty even if nothing was added.
    return std::ranges::all_of(sections_so_far(),
                               [](const Section& section) { return section.content.is_empty(); });
}

RunReport ReportBuilder::get_run_report(const DateTime& end_time, const Performance& performance_data) const
{
    RunReport report{title_, run_id_, start_time_, end_time, {}, {}};
    // Finished metrics are taken as they are. Statistics are turned into metrics only if the
    // pointer is set and there are metrics to display; otherwise the report has none.
    if (auto* metrics = std::get_if<PerformanceMetrics>(&performance_data))
        report.performance_metrics = *metrics;
    else if (auto* statistics = std::get_if<std::shared_ptr<const ScenarioRunStats>>(&performance_data);
             statistics && *statistics && !metrics_to_display_.empty())
        report.performance_metrics = create_performance_metrics(**statistics, metrics_to_display_);
    // Only the default section is left out when empty; one that was created on purpose appears
    // even without entries.
    for (const Section& section : sections_so_far())
        if (section.id != DEFAULT_SECTION || !section.content.is_empty())
            report.sections.push_back(section.content);
    // Entries can still be changed through the pointers handed out, so their values also have to
    // pass the rules here.
    return from_value<RunReport>(to_value(report, {.objects = true})); // checks what the caller gave
}

std::string ReportBuilder::generate_html_report(const DateTime& end_time,
                                                const Performance& performance_data) const
{
    // The qualifier is needed because the member of the same name hides the free function.
    return tarvik::generate_html_report(get_run_report(end_time, performance_data));
}

// The section to return to is noted here, not in enter. The builder must be read through the
// member, since the parameter has already been moved from.
ReportSectionManager::ReportSectionManager(std::shared_ptr<ReportBuilder> builder, std::string id)
    : builder_(std::move(builder)), id_(std::move(id)), former_id_(builder_->active_section_id())
{
}

const std::shared_ptr<ReportBuilder>& ReportSectionManager::enter()
{
    builder_->set_active_section(id_);
    return builder_;
}

void ReportSectionManager::leave()
{
    // Only this call switches back; destroying the manager does not. Nested managers are left in
    // reverse order: if B was created while A was active, leaving B restores A, and leaving A
    // restores what was active before.
    builder_->set_active_section(former_id_);
}

}
