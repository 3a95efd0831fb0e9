#include "tarvik/mail/extractor.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/mail/attachment_files.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

const bool REGISTERED = register_errors<NoEmailToExtract>();

std::shared_ptr<EmailClient> with_imap(std::shared_ptr<EmailClient> client)
{
    if (!client || !client->imap_is_initialized())
        throw RuntimeError("Client's IMAP is not set up, call EmailClient.setup_imap_*(...)");
    return client;
}

}

EmailExtractor::EmailExtractor(std::shared_ptr<EmailClient> client, const ExtractorSettings& settings)
    : client_(with_imap(std::move(client))), source_dir_(checked_folder("Source", settings.source_dir)),
      processed_dir_(checked_folder("Processed", settings.processed_dir)),
      unprocessed_dir_(transform_email_dir_to_str(settings.unprocessed_dir).empty()
                           ? ""
                           : checked_folder("Unprocessed", settings.unprocessed_dir)),
      conditions_(settings.attachment_conditions), max_valid_emails_(settings.max_valid_emails),
      max_fetch_emails_(settings.max_fetch_emails), logger_(get_logger("modules.email.EmailExtractor"))
{
}

std::string EmailExtractor::transform_email_dir_to_str(const EmailDir& dir) const
{
    if (auto* path = std::get_if<FolderPath>(&dir))
        return path->text();
    const auto& parts = std::get<std::vector<std::string>>(dir);
    return parts.empty() ? "" : (client_->root() / parts).path();
}

std::string EmailExtractor::checked_folder(const char* name, const EmailDir& dir) const
{
    std::string folder = transform_email_dir_to_str(dir);
    if (!client_->folder_exists(folder))
        throw FileNotFoundError(fmt::format("{} dir '{}' do not exist", name, folder));
    return folder;
}

LazySequence<ExtractedMail> EmailExtractor::extract_all(bool auto_move, std::optional<bool> is_seen)
{
    auto mails = std::make_shared<LazySequence<IMAPMessage>>(
        email_query ? client_->execute_query(email_query)
                    : client_->all(FolderPath(source_dir_), max_fetch_emails_, is_seen));
    return LazySequence<ExtractedMail>([=, this, valid = 0]() mutable -> std::optional<ExtractedMail> {
        if (max_valid_emails_ > 0 && valid == max_valid_emails_)
            return {};
        while (auto next = mails->next()) {
            auto message = std::make_shared<IMAPMessage>(std::move(*next));
            if (is_valid(message)) {
                ++valid;
                return ExtractedMail{message,
                                     save_attachments(message->file_attachments, files_.unique_folder())};
            }
            if (auto_move)
                move_to_unprocessed(message);
        }
        return {};
    });
}

ExtractedMail EmailExtractor::extract_one(bool auto_move)
{
    auto mail = extract_all(auto_move).next();
    if (!mail)
        throw NoEmailToExtract("No valid email to extract");
    return *mail;
}

bool EmailExtractor::is_valid(const std::shared_ptr<IMAPMessage>& message) const
{
    for (const auto& condition : conditions_) {
        if (condition->holds(message->file_attachments, message))
            continue;
        if (condition->callback())
            condition->callback()->call(message, logger_);
        return false;
    }
    return true;
}

void EmailExtractor::move_to_unprocessed(const std::shared_ptr<IMAPMessage>& message)
{
    if (!unprocessed_dir_.empty())
        move(message, unprocessed_dir_);
}

void EmailExtractor::move(const std::shared_ptr<IMAPMessage>& message, const std::string& folder)
{
    client_->set_current_folder(source_dir_);
    message->client = client_;
    message->move(folder);
    logger_.debug(fmt::format("Email '{}' moved into '{}'", printed(*message), folder));
}

}
