#pragma once

#include "tarvik/logging/logger.h"
#include "tarvik/mail/message.h"
#include "tarvik/text/regex.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// What a mail must be like to be extracted. Scripts write conditions and callbacks of their own.
namespace tarvik::mail {

// Is told of each mail that a condition rejects.
class BaseCallbackStrategy
{
public:
    virtual ~BaseCallbackStrategy() = default;
    virtual void call(const std::shared_ptr<IMAPMessage>& message, Logger& logger) = 0;
};
using Callback = std::shared_ptr<BaseCallbackStrategy>;

class BaseCondition
{
public:
    explicit BaseCondition(Callback callback = {}) : callback_(std::move(callback)) {}
    virtual ~BaseCondition() = default;

    virtual bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const = 0;
    const Callback& callback() const { return callback_; }

private:
    const Callback callback_;
};
using Conditions = std::vector<std::shared_ptr<BaseCondition>>;

// One of them is enough. Their own callbacks stay silent.
class OrCondition final : public BaseCondition
{
public:
    explicit OrCondition(Conditions conditions, Callback callback = {})
        : BaseCondition(std::move(callback)), conditions_(std::move(conditions))
    {
    }
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const Conditions conditions_;
};

class HasAttachmentsCondition final : public BaseCondition
{
public:
    explicit HasAttachmentsCondition(bool do_not_contain = false, Callback callback = {})
        : BaseCondition(std::move(callback)), do_not_contain_(do_not_contain)
    {
    }
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const bool do_not_contain_;
};

// Of one attachment at least.
class FileExtensionCondition final : public BaseCondition
{
public:
    explicit FileExtensionCondition(const std::string& file_extension, Callback callback = {});
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    std::string file_extension_;
};

// The pattern may stand anywhere in the name of one attachment.
class FilenameCondition final : public BaseCondition
{
public:
    explicit FilenameCondition(const std::string& regex, Callback callback = {})
        : BaseCondition(std::move(callback)), regex_(regex)
    {
    }
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const Regex regex_;
};

// Always holds. It renames the attachments for the conditions behind it, and for the files that are saved.
class ReplaceFilenameCondition final : public BaseCondition
{
public:
    ReplaceFilenameCondition(std::vector<std::string> from_char, std::vector<std::string> to_char);
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const std::vector<std::string> from_char_, to_char_;
};

// The mail is at most so old.
class EmailDatetimeCondition final : public BaseCondition
{
public:
    explicit EmailDatetimeCondition(Duration delta_time, std::optional<std::string> timezone = {},
                                    Callback callback = {})
        : BaseCondition(std::move(callback)), delta_time_(delta_time), timezone_(std::move(timezone))
    {
    }
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const Duration delta_time_;
    const std::optional<std::string> timezone_;
};

class EmailSubjectCondition final : public BaseCondition
{
public:
    explicit EmailSubjectCondition(const std::string& regex, Callback callback = {})
        : BaseCondition(std::move(callback)), regex_(regex)
    {
    }
    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override;

private:
    const Regex regex_;
};

}
