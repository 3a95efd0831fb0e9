#pragma once

#include "tarvik/logging/logger.h"
#include "tarvik/notifier/message.h"

#include <map>
#include <memory>
#include <variant>
#include <vector>

namespace tarvik {

// The numbers are those of the titles in a scenario's configuration.
#define TARVIK_NOTIFICATION_TYPES(X)                                                                         \
    X(INACTIVE, 0)                                                                                           \
    X(SUCCESS, 10)                                                                                           \
    X(INFO, 20) /* something could not be processed */                                                       \
    X(WARNING, 30)                                                                                           \
    X(ERROR, 40)
TARVIK_ENUMERATION(NotificationType, TARVIK_NOTIFICATION_TYPES)

std::string default_title(NotificationType type); // in the language of the process

using NotificationTitles = std::map<NotificationType, std::string>;

// Whether and how notifications go to the log as well.
struct NotifierLog
{
    std::string logging_level; // an unknown one fails when something is logged
    bool disable_logging = false;

    int logging_level_int() const { return level_number(logging_level); }

    static const RecordType& record_type();
};

using MsgPtr = std::shared_ptr<Msg>; // shared with who wrote it
using MsgOrText = std::variant<std::string, MsgPtr>;

// One line of a report with the lines below it: "Error - Order 'A-1' is late"
class Notification
{
public:
    static const std::map<NotificationType, std::pair<std::string, std::string>>
        HTML_BADGE;                                                      // class and colour
    static const std::map<NotificationType, std::string> MARKDOWN_BADGE; // a word for the colour

    // Throws ValueError for an empty title or message.
    Notification(std::string title, MsgPtr message, NotificationType type,
                 std::optional<Style> item_style = {}, std::optional<NotifierLog> log = {});

    // Tidies title and text, and gives the style to the message.
    static std::shared_ptr<Notification> from_block(const std::string& title, const MsgOrText& text,
                                                    NotificationType type, const std::optional<Style>& style,
                                                    const std::optional<NotifierLog>& log);

    Notification& add_sub_msg(const MsgOrText& text, const std::optional<NotifierLog>& log = {});
    void remove_sub_msg(int position); // a negative one counts from the end

    NotificationType notification_type() const { return type_; }
    void set_notification_type(NotificationType type) { type_ = type; }

    std::string plain_text() const;
    std::string html() const;
    std::string markdown() const;
    const std::string& tags() const { return tags_; }

    bool operator<(const Notification& other) const; // by type, then by text

private:
    std::string with_sub_messages(std::string text, const std::string& separator,
                                  std::string (Msg::*form)() const) const;

    const std::string title_;
    const MsgPtr message_;
    NotificationType type_;
    const std::optional<Style> item_style_;
    const std::optional<NotifierLog> log_;
    const std::string tags_;
    std::vector<MsgPtr> sub_messages_;
};

using NotificationPtr = std::shared_ptr<Notification>;

// A titled part of a report.
class NotificationBlock
{
public:
    NotificationBlock(std::string blk_id, std::string title, bool sort_notifications = false,
                      std::optional<Style> item_style = {}, std::optional<NotifierLog> log = {},
                      NotificationTitles titles = {});

    const std::string blk_id;
    const std::string title; // empty = no heading
    const bool sort_notifications;
    std::optional<Style> item_style; // of the items in messages that are added from now on

    NotificationPtr add_notification(NotificationPtr notification);
    NotificationPtr get_notification(int position) const; // in the order they came; negative = from the end
    void remove_notification(const NotificationPtr& notification);
    void remove_notification_by_index(int position);
    std::size_t num_notifications() const { return notifications_.size(); }
    std::vector<NotificationPtr> notifications() const; // sorted, where the block is

    std::string plain_text() const;
    std::string markdown() const;

    NotificationPtr custom(const std::string& title, const MsgOrText& text,
                           NotificationType type = NotificationType::INFO,
                           const std::optional<NotifierLog>& log = {});
    // With the title of that type.
    NotificationPtr add(NotificationType type, const MsgOrText& text,
                        const std::optional<NotifierLog>& log = {});

private:
    std::string joined(std::string heading, std::string (Notification::*form)() const) const;

    const std::optional<NotifierLog> log_;
    const NotificationTitles titles_;
    std::vector<NotificationPtr> notifications_;
};

}
