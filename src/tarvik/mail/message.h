#pragma once

#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/mailbox.h"
#include "tarvik/mail/mime_write.h"
#include "tarvik/mail/records.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

class EmailClient;

// A mail that knows the client it came from, and so can move, answer and delete itself.
struct IMAPMessage : EmailMessage
{
    IMAPMessage() = default;
    explicit IMAPMessage(EmailMessage mail, std::shared_ptr<EmailClient> client = {})
        : EmailMessage(std::move(mail)), client(std::move(client))
    {
    }

    std::shared_ptr<EmailClient> client;
    const std::shared_ptr<EmailClient>& connector() const; // throws RuntimeError without one

    void move(const FolderPath& folder) const;
    void copy(const FolderPath& folder) const;
    void set_seen(bool seen) const;
    void remove() const;

    // To the sender and, unless told otherwise, to everybody whom the mail was written to.
    void reply(const std::string& message, const std::string& subject = {}, bool to_all = true,
               std::vector<AttachmentSource> attachments = {}, Mailboxes cc = {}, Mailboxes bcc = {}) const;
    void forward(Mailboxes recipients, const std::string& message = {},
                 const std::string& subject = {}) const;

    static const RecordType& record_type();
};

// A mail, or only its id. Then the folder must be told beside it.
struct MailReference
{
    std::string id, path;
    std::string text_form; // for the error when no folder is known

    MailReference() = default;
    MailReference(const IMAPMessage& mail);
    MailReference(std::string id) : id(id), text_form(std::move(id)) {}
    MailReference(const char* id) : MailReference(std::string(id)) {}

    FolderPath
    folder_or(const std::optional<FolderPath>& working_dir) const; // throws RuntimeError without any
};

}
