#include "tarvik/mail/conditions.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::mail {

using Message = std::shared_ptr<IMAPMessage>;

bool OrCondition::holds(const Attachments& attachments, const Message& message) const
{
    return std::ranges::any_of(conditions_,
                               [&](const auto& condition) { return condition->holds(attachments, message); });
}

bool HasAttachmentsCondition::holds(const Attachments& attachments, const Message&) const
{
    return attachments.empty() == do_not_contain_;
}

FileExtensionCondition::FileExtensionCondition(const std::string& file_extension, Callback callback)
    : BaseCondition(std::move(callback)), file_extension_(ascii_lower(file_extension))
{
    file_extension_.erase(0, std::min(file_extension_.find_first_not_of('.'), file_extension_.size()));
}

bool FileExtensionCondition::holds(const Attachments& attachments, const Message&) const
{
    return std::ranges::any_of(attachments, [&](const auto& file) {
        return ascii_lower(file->filename).ends_with(file_extension_);
    });
}

bool FilenameCondition::holds(const Attachments& attachments, const Message&) const
{
    return std::ranges::any_of(attachments,
                               [&](const auto& file) { return regex_.find(file->filename).has_value(); });
}

ReplaceFilenameCondition::ReplaceFilenameCondition(std::vector<std::string> from_char,
                                                   std::vector<std::string> to_char)
    : from_char_(std::move(from_char)), to_char_(std::move(to_char))
{
    if (from_char_.size() != to_char_.size())
        throw RuntimeError(fmt::format("Input arguments have different length, from_char={}, to_char={}",
                                       from_char_.size(), to_char_.size()));
}

bool ReplaceFilenameCondition::holds(const Attachments& attachments, const Message&) const
{
    for (const auto& file : attachments)
        for (std::size_t i = 0; i < from_char_.size(); ++i)
            file->filename = replace_all(file->filename, from_char_[i], to_char_[i]);
    return true;
}

bool EmailDatetimeCondition::holds(const Attachments&, const Message& message) const
{
    if (timezone_ && !is_time_zone(*timezone_))
        throw ValueError(fmt::format("'{}' is no time zone.", *timezone_));
    return message->datetime && DateTime::now_utc() - *message->datetime <= delta_time_;
}

bool EmailSubjectCondition::holds(const Attachments&, const Message& message) const
{
    return regex_.find(message->subject).has_value();
}

}
