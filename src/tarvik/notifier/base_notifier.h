#pragma once

#include "tarvik/base/type_name.h"
#include "tarvik/notifier/notification.h"
#include "tarvik/report/records.h"

namespace tarvik {

class RunFailures;

// Collects what a run tells people, in blocks, and writes the reports of it. The thread of the scenario uses
// it. How a report reaches people is the matter of each kind of notifier.
class BaseNotifier
{
public:
    static constexpr const char* DEFAULT_BLOCK_NAME = "default";
    using BlockPtr = std::shared_ptr<NotificationBlock>;

    explicit BaseNotifier(std::string report_title, const std::string& logging_level = {},
                          NotificationTitles titles = {});
    virtual ~BaseNotifier() = default;

    std::string report_title;

    // What this run fails at is an error of its report, in a block of its own.
    void tell_failures_of(std::shared_ptr<const RunFailures> run) { failures_ = std::move(run); }

    std::vector<BlockPtr> blocks() const; // those with notifications
    const BlockPtr& default_block() const { return blocks_.front(); }
    const BlockPtr& last_block() const { return blocks_.back(); }
    BlockPtr get_block(const std::string& blk_id) const; // throws ValueError for an unknown one
    // Gives the block that has this id already, where there is one.
    BlockPtr add_block(BlockPtr block);
    BlockPtr create_block(const std::string& title, const std::string& blk_id = {},
                          bool sort_notifications = false, const std::optional<Style>& item_style = {},
                          const std::optional<NotifierLog>& log = {}, const NotificationTitles& titles = {});

    // As the notifier was given it; throws KeyError without one.
    std::string get_notification_title(NotificationType type) const;

    NotificationMetrics metrics() const;
    std::string report_plain_text() const;
    std::string report_markdown() const;
    void log_plain_text() const;
    void log_prefect_markdown_text() const; // on the page that an orchestrator shows for this run

protected:
    virtual std::string class_name() const { return type_name(typeid(*this)); }
    Logger& logger() const { return get_logger("modules.notifier." + class_name()); }

private:
    std::string joined(const char* separator, std::string (NotificationBlock::*form)() const) const;

    const std::optional<NotifierLog> log_;
    const NotificationTitles titles_;
    std::shared_ptr<const RunFailures> failures_;
    std::vector<BlockPtr> blocks_; // the default block first
};

// Asks a notifier for something. Nobody reads the two fields.
struct BaseEvent
{
    std::string scope;
    bool propagate = false;

    static const RecordType& record_type();
};

struct SendMessageEvent : BaseEvent
{
    Value recipients; // as in send_report
    bool logging_info = true;
    bool prefect_artifact = true;
    std::optional<std::string> email_subject;
    std::optional<std::vector<std::string>> email_attachments; // paths

    static const RecordType& record_type();
};

}
