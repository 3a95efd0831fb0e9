/*
 * Implements single notifications with their sub-messages, and the blocks that hold them. `add` on
 * a block picks a title and calls `custom`, which builds the notification through `from_block`,
 * stores it and logs it. Notifications and messages are held by shared pointers, so a change made
 * through one holder shows in the others. Reports are put together from the current contents on
 * each call. A log or title that is not given falls back from the call to the block, and for
 * titles on to the localized default.
 */
#include "tarvik/notifier/notification.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/http/url.h"
#include "tarvik/report/run_report.h"
#include "tarvik/run/localization.h"
#include "tarvik/text/capital.h"
#include "tarvik/text/template.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Draws a label for the Markdown form. The environment names another one.
constexpr const char* BADGE_SERVICE = "https://img.shields.io";
constexpr const char* BADGE_SERVICE_KEY = "TARVIK__BADGE_SERVICE";

std::string badge_address(const std::string& title, NotificationType type)
{
    const char* service = std::getenv(BADGE_SERVICE_KEY);
    // Slashes are put back after the encoding, so a title "A/B" stands in the address with its
    // slash.
    std::string label = replace_all(url_encoded(title), "%2F", "/");
    return fmt::format("{}/badge/{}-{}.svg", service ? service : BADGE_SERVICE, label,
                       Notification::MARKDOWN_BADGE.at(type));
}

// Taken once, when the notification is made, in local time and whole seconds, so two of the same
// type may share their tags.
std::string tags_of(NotificationType type)
{
    return fmt::format("m_type={},timestamp={}", enum_value(type).as_integer(),
                       format_time(DateTime::now_local(), "%d_%m_%Y-%H_%M_%S"));
}

// A text gets a message of its own, while a given message is passed on as the same object. A null
// pointer becomes an empty message, so callers can use the result without a check.
MsgPtr message_of(const MsgOrText& text)
{
    if (auto* plain = std::get_if<std::string>(&text))
        return std::make_shared<Msg>(*plain);
    auto message = std::get<MsgPtr>(text);
    return message ? message : std::make_shared<Msg>();
}

void log_line(const char* class_name, const std::optional<NotifierLog>& log, std::string line)
{
    if (log && !log->disable_logging)
        get_logger(std::string("notifier.") + class_name).log(log->logging_level_int(), std::move(line));
}

// Negative positions count from the end: in a list of 3, -1 means index 2 and -3 index 0, while 3
// and -4 throw. An empty list has no valid position.
template <class List>
auto at_position(List& list, int position)
{
    auto size = static_cast<int>(list.size());
    if (position < -size || position >= size)
        throw IndexError(fmt::format("There is no position {} in a list of {}.", position, size));
    return list.begin() + (position < 0 ? size + position : position);
}

}

// Both tables are read with `at`, which throws for an absent key, so a new notification type needs
// an entry in each.
const std::map<NotificationType, std::pair<std::string, std::string>> Notification::HTML_BADGE{
    {NotificationType::INACTIVE, {"badge-inactive", "#808080"}},
    {NotificationType::SUCCESS, {"badge-success", "#5cb85c"}},
    {NotificationType::INFO, {"badge-info", "#5bc0de"}},
    {NotificationType::WARNING, {"badge-warning", "#f0ad4e"}},
    {NotificationType::ERROR, {"badge-error", "#d9534f"}},
};
const std::map<NotificationType, std::string> Notification::MARKDOWN_BADGE{
    {NotificationType::INACTIVE, "inactive"}, {NotificationType::SUCCESS, "brightgreen"},
    {NotificationType::INFO, "9cf"},          {NotificationType::WARNING, "yellow"},
    {NotificationType::ERROR, "red"},
};

// The name of the type in lower case makes the key of the translation, such as
// "notification.warning". It is looked up on each call, not kept.
std::string default_title(NotificationType type)
{
    return gettext("notification." + ascii_lower(member_name(type)));
}

const RecordType& NotifierLog::record_type()
{
    static const RecordType type = RecordBuilder<NotifierLog>("NotifierLog", "How notifications are logged.")
                                       .field("logging_level", &NotifierLog::logging_level)
                                       .required()
                                       .field("disable_logging", &NotifierLog::disable_logging)
                                       .immutable();
    return type;
}

// The message must not be null, because it is asked at once whether it is empty. Tags are made
// here, so their time is that of creation.
Notification::Notification(std::string title, MsgPtr message, NotificationType type,
                           std::optional<Style> item_style, std::optional<NotifierLog> log)
    : title_(std::move(title)), message_(std::move(message)), type_(type), item_style_(item_style),
      log_(std::move(log)), tags_(tags_of(type))
{
    if (title_.empty())
        throw ValueError("Title of the notification cannot be empty");
    if (message_->is_empty())
        throw ValueError("Message of the notification cannot be empty");
}

// Tidies what a block was given before the constructor checks it: a title or plain text of nothing
// but spaces is trimmed to nothing and refused there with a ValueError.
NotificationPtr Notification::from_block(const std::string& title, const MsgOrText& text,
                                         NotificationType type, const std::optional<Style>& style,
                                         const std::optional<NotifierLog>& log)
{
    auto* plain = std::get_if<std::string>(&text);
    // Just plain text is trimmed and given a capital; a finished message keeps its wording.
    MsgPtr message = message_of(plain ? with_capital(trim(*plain)) : text);
    // This changes the caller's own message when one was passed in. Names that already have a
    // style keep it.
    message->modify_style(style);
    return std::make_shared<Notification>(capitalized(trim(title)), message, type, style, log);
}

// Unlike the main message, a sub-message may be empty. It takes the item style of the notification
// and, unless a log is given, its log too. Returns the notification itself, so calls can be
// chained.
Notification& Notification::add_sub_msg(const MsgOrText& text, const std::optional<NotifierLog>& log)
{
    MsgPtr message = message_of(text);
    message->modify_style(item_style_);
    sub_messages_.push_back(message);
    log_line("Notification", log ? log : log_, "  - " + message->message());
    return *this;
}

void Notification::remove_sub_msg(int position)
{
    sub_messages_.erase(at_position(sub_messages_, position));
}

// The separator stands before each sub-message, so without any the text comes back unchanged. The
// pointer to a method of Msg lets the three forms share this loop.
std::string Notification::with_sub_messages(std::string text, const std::string& separator,
                                            std::string (Msg::*form)() const) const
{
    for (const MsgPtr& message : sub_messages_)
        text += separator + ((*message).*form)();
    return text;
}

std::string Notification::plain_text() const
{
    // This form also goes into the log of the block and decides the order within a type. A
    // sub-message follows on a line of its own, as in "Error - Load failed" and then "  - Step 3".
    return with_sub_messages(title_ + " - " + message_->message(), "\n  - ", &Msg::message);
}

std::string Notification::html() const
{
    // Loaded at the first call and kept for the life of the program, so later changes to the
    // template have no effect. If loading throws, the next call tries again.
    static const Template item(load_html_template(resource_folder() / "templates/notifier/item.tmpl.html"));
    const auto& [badge_type, badge_color] = HTML_BADGE.at(type_);
    std::string line = item.render({{"badge_type", badge_type},
                                    {"badge_color", badge_color},
                                    {"title", title_},
                                    {"message", message_->message_html()}});
    return with_sub_messages(std::move(line), "<br>&emsp;- ", &Msg::message_html);
}

std::string Notification::markdown() const
{
    // An image whose alternative text is the title, so the title can still be read where the badge
    // does not load.
    std::string line =
        fmt::format("![{}]({}) {}", title_, badge_address(title_, type_), message_->message_markdown());
    return with_sub_messages(std::move(line), "\n\t- ", &Msg::message_markdown);
}

bool Notification::operator<(const Notification& other) const
{
    // Types come in the order of their enum values, so moving a value changes sorted reports. The
    // text, sub-messages included, decides between two of the same type.
    return type_ == other.type_ ? plain_text() < other.plain_text() : type_ < other.type_;
}

NotificationBlock::NotificationBlock(std::string blk_id, std::string title, bool sort_notifications,
                                     std::optional<Style> item_style, std::optional<NotifierLog> log,
                                     NotificationTitles titles)
    : blk_id(std::move(blk_id)), title(std::move(title)), sort_notifications(sort_notifications),
      item_style(item_style), log_(std::move(log)), titles_(std::move(titles))
{
}

// The pointer must not be null, since the reports follow it without a check. Adding one directly,
// unlike `custom`, logs nothing and applies no style of the block.
NotificationPtr NotificationBlock::add_notification(NotificationPtr notification)
{
    return notifications_.emplace_back(std::move(notification));
}

NotificationPtr NotificationBlock::get_notification(int position) const
{
    return *at_position(notifications_, position);
}

void NotificationBlock::remove_notification(const NotificationPtr& notification)
{
    // Compares pointers, not contents: another notification with the same text is not found. If
    // the same one was added twice, the first entry goes.
    auto found = std::ranges::find(notifications_, notification);
    if (found == notifications_.end())
        throw ValueError("The notification is not in this block.");
    notifications_.erase(found);
}

void NotificationBlock::remove_notification_by_index(int position)
{
    notifications_.erase(at_position(notifications_, position));
}

// Gives a copy, and sorts that copy alone. Positions for `get_notification` and
// `remove_notification_by_index` therefore follow the order of adding, even in a sorted block.
std::vector<NotificationPtr> NotificationBlock::notifications() const
{
    auto all = notifications_;
    if (sort_notifications)
        std::ranges::stable_sort(all, [](const auto& a, const auto& b) { return *a < *b; });
    return all;
}

std::string NotificationBlock::joined(std::string heading, std::string (Notification::*form)() const) const
{
    std::vector<std::string> texts;
    for (const auto& notification : notifications())
        texts.push_back(((*notification).*form)());
    // A block without a title, such as the default one, gets no heading line.
    return (title.empty() ? "" : heading + title + "\n") + join(texts, "\n");
}

std::string NotificationBlock::plain_text() const
{
    return joined("", &Notification::plain_text);
}

std::string NotificationBlock::markdown() const
{
    return joined("### ", &Notification::markdown);
}

// When the title or the message is refused, the exception comes before anything is stored or
// logged. The notification keeps the log used here, so its later sub-messages are logged the same
// way.
NotificationPtr NotificationBlock::custom(const std::string& title, const MsgOrText& text,
                                          NotificationType type, const std::optional<NotifierLog>& log)
{
    const auto& used_log = log ? log : log_;
    auto added = add_notification(Notification::from_block(title, text, type, item_style, used_log));
    log_line("NotificationBlock", used_log, added->plain_text());
    return added;
}

NotificationPtr NotificationBlock::add(NotificationType type, const MsgOrText& text,
                                       const std::optional<NotifierLog>& log)
{
    auto own = titles_.find(type);
    // A title that is present but empty counts as none; without this test the constructor of the
    // notification would throw.
    bool has_own = own != titles_.end() && !own->second.empty();
    return custom(has_own ? own->second : default_title(type), text, type, log);
}

}
