#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/mail/configs.h"
#include "tarvik/mail/mime_write.h"
#include "tarvik/robot/action.h"

#include <optional>
#include <string>
#include <vector>

// Mail without a state: each action makes a connection of its own for one operation.
//
//   auto mails = FetchEmailsAction{.config = account, .limit = 10, .seen = false}(services);
//   MoveEmailAction{.config = account, .message = mails.front(), .destination_folder = "Done"}(services);
//
namespace tarvik {

template <class Self>
using MailAction = BaseRobotAction<Self, "actions.email">;

struct FetchEmailsAction : MailAction<FetchEmailsAction>
{
    Required<IMAPConfig> config;
    std::optional<std::string> folder; // the account's initial one
    std::optional<int> limit;          // all
    std::optional<bool> seen;          // read and unread ones

    std::vector<EmailMessage> execute(ServiceFactory& services) const; // newest first
    static const RecordType& record_type();
};

struct ListFoldersAction : MailAction<ListFoldersAction>
{
    Required<IMAPConfig> config;

    std::vector<EmailFolder> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CreateFolderAction : MailAction<CreateFolderAction>
{
    Required<IMAPConfig> config;
    Required<std::string> folder_path;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct DeleteFolderAction : MailAction<DeleteFolderAction>
{
    Required<IMAPConfig> config;
    Required<std::string> folder_path;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct FolderExistsAction : MailAction<FolderExistsAction>
{
    Required<IMAPConfig> config;
    Required<std::string> folder_path;

    bool execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetFolderDelimiterAction : MailAction<GetFolderDelimiterAction>
{
    Required<IMAPConfig> config;

    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MoveEmailAction : MailAction<MoveEmailAction>
{
    Required<IMAPConfig> config;
    Required<EmailMessage> message;
    Required<std::string> destination_folder;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CopyEmailAction : MailAction<CopyEmailAction>
{
    Required<IMAPConfig> config;
    Required<EmailMessage> message;
    Required<std::string> destination_folder;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct DeleteEmailAction : MailAction<DeleteEmailAction>
{
    Required<IMAPConfig> config;
    Required<EmailMessage> message;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetEmailSeenAction : MailAction<SetEmailSeenAction>
{
    Required<IMAPConfig> config;
    Required<EmailMessage> message;
    Required<bool> seen;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SendEmailAction : MailAction<SendEmailAction>
{
    Required<SMTPConfig> config;
    Mailboxes recipients;
    std::string subject, message;
    OneOrMany<AttachmentSource> attachments; // files, or attachments of other mails
    Mailboxes cc, bcc;
    std::optional<std::shared_ptr<EmailMessage>> reply_msg; // quoted below the message
    std::optional<std::string> sender_email;                // in place of the account's own
    bool message_as_html = false;

    void check() const { require_recipients(recipients); }
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
