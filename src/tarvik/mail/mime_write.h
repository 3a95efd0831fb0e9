#pragma once

#include "tarvik/mail/mailbox.h"
#include "tarvik/mail/records.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace tarvik {

// A mail on its way out: the text both plain and as HTML, then the attachments.
struct OutgoingMail
{
    struct File
    {
        std::string name;
        Bytes content;
    };

    std::string subject;
    std::string from; // this and the next two are ready headers, with encoded names
    std::string to, cc;
    std::string bcc;              // only for a service that has no envelope, and takes the header out
    std::optional<DateTime> date; // the server adds one where it is missing
    std::string plain, html;
    std::vector<File> attachments;

    std::string mime() const; // the form in which it travels
};

using AttachmentSource = std::variant<std::filesystem::path, std::shared_ptr<EmailAttachment>>;

TARVIK_ARGUMENT_CODEC(AttachmentSource, "a path or an EmailAttachment");

struct MailText
{
    Mailboxes recipients;
    std::string subject;
    std::string message; // plain text, or HTML as the flag says
    std::string from_fullname;
    std::vector<AttachmentSource> attachments;
    Mailboxes cc, bcc;
    std::shared_ptr<EmailMessage> reply_msg; // quoted below the message
    bool message_as_html = false;
    std::optional<DateTime> datetime_sent;
};

std::pair<OutgoingMail, EmailRecipients> create_mime_email(const MailText& text);

// The mail as an attachment of another one. It is written anew: from the sender its bare address, no blind
// copies.
EmailAttachment as_file_attachment(const EmailMessage& mail, const std::string& attachment_name);
EmailAttachment as_file_attachment(const EmailMessage& mail, const std::string& attachment_name,
                                   const std::string& content_id);

}
