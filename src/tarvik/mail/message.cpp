#include "tarvik/mail/message.h"

#include "tarvik/base/text.h"
#include "tarvik/mail/email_client.h"

namespace tarvik {

// clang-format off
const RecordType& IMAPMessage::record_type()
{
    static const RecordType type = RecordBuilder<IMAPMessage>("IMAPMessage")
        .base<EmailMessage>();
    return type;
}
// clang-format on

const std::shared_ptr<EmailClient>& IMAPMessage::connector() const
{
    if (!client)
        throw RuntimeError("Email connector was not set");
    return client;
}

void IMAPMessage::move(const FolderPath& folder) const
{
    connector()->move_mail(*this, folder);
}

void IMAPMessage::copy(const FolderPath& folder) const
{
    connector()->copy_mail(*this, folder);
}

void IMAPMessage::set_seen(bool seen) const
{
    connector()->mail_set_seen(*this, seen);
}

void IMAPMessage::remove() const
{
    connector()->mail_delete(*this);
}

void IMAPMessage::reply(const std::string& message, const std::string& subject, bool to_all,
                        std::vector<AttachmentSource> attachments, Mailboxes cc, Mailboxes bcc) const
{
    Mailboxes recipients = Mailbox(sender);
    std::string own = ascii_lower(connector()->smtp_email());
    for (const Address& address : this->recipients)
        if (to_all && ascii_lower(address.address) != own)
            recipients.push_back(address);
    connector()->send_mail({.recipients = std::move(recipients),
                            .subject = subject.empty() ? "RE: " + this->subject : subject,
                            .message = message,
                            .attachments = std::move(attachments),
                            .cc = std::move(cc),
                            .bcc = std::move(bcc),
                            .reply_msg = std::make_shared<EmailMessage>(*this)});
}

void IMAPMessage::forward(Mailboxes recipients, const std::string& message, const std::string& subject) const
{
    connector()->send_mail({.recipients = std::move(recipients),
                            .subject = subject.empty() ? "Fwd: " + this->subject : subject,
                            .message = message,
                            .attachments = {file_attachments.begin(), file_attachments.end()},
                            .reply_msg = std::make_shared<EmailMessage>(*this)});
}

MailReference::MailReference(const IMAPMessage& mail)
    : id(mail.uuid()), path(mail.path), text_form(mail.path.empty() ? printed(mail) : "")
{
}

FolderPath MailReference::folder_or(const std::optional<FolderPath>& working_dir) const
{
    if (!path.empty())
        return path;
    if (!working_dir)
        throw RuntimeError("Working directory for e-mail " + text_form + " was not provided.");
    return *working_dir;
}

}
