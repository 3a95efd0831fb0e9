#pragma once

#include "tarvik/mail/conditions.h"
#include "tarvik/mail/email_client.h"
#include "tarvik/run/temporary_file_storage.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

namespace tarvik {

TARVIK_ERROR(NoEmailToExtract, public virtual TarvikException);

using EmailDir = std::variant<FolderPath, std::vector<std::string>>; // the names below the client's root

struct ExtractorSettings
{
    EmailDir source_dir, processed_dir;
    EmailDir unprocessed_dir; // empty = what is not valid stays where it is
    mail::Conditions attachment_conditions;
    int max_valid_emails = 0; // 0 = all
    std::optional<int> max_fetch_emails = 50;
};

struct ExtractedMail
{
    std::shared_ptr<IMAPMessage> message;
    std::vector<std::filesystem::path> files; // its attachments, until the extractor is closed
};

// Takes mail in: hands out what fulfils all conditions, with the attachments as files, and puts the rest
// aside.
class EmailExtractor
{
public:
    EmailExtractor(std::shared_ptr<EmailClient> client, const ExtractorSettings& settings);

    std::string transform_email_dir_to_str(const EmailDir& dir) const;

    // Newest first. With `auto_move` invalid mails go to the unprocessed folder; `is_seen` = only those that
    // were read, or were not. The extractor must live as long as the sequence.
    LazySequence<ExtractedMail> extract_all(bool auto_move = true, std::optional<bool> is_seen = {});
    ExtractedMail extract_one(bool auto_move = true); // throws NoEmailToExtract

    void move_to_processed(const std::shared_ptr<IMAPMessage>& message) { move(message, processed_dir_); }
    void move_to_unprocessed(const std::shared_ptr<IMAPMessage>& message);
    void close() { files_.close(); }

    std::shared_ptr<IMAPQuery> email_query; // where the mails come from, in place of the source folder

private:
    std::string checked_folder(const char* name, const EmailDir& dir) const;
    bool is_valid(const std::shared_ptr<IMAPMessage>& message) const;
    void move(const std::shared_ptr<IMAPMessage>& message, const std::string& folder);

    const std::shared_ptr<EmailClient> client_;
    const std::string source_dir_, processed_dir_, unprocessed_dir_;
    const mail::Conditions conditions_;
    const int max_valid_emails_;
    const std::optional<int> max_fetch_emails_;
    Logger& logger_;
    TemporaryFileStorage files_;
};

}
