#include "tarvik/mail/actions.h"

#include "tarvik/mail/factory.h"

namespace tarvik {

namespace {

std::shared_ptr<IMAPClient> client_of(const IMAPConfig& config, ServiceFactory& services)
{
    return create_imap_client(config, services.metrics_storage());
}

}

// clang-format off
const RecordType& FetchEmailsAction::record_type()
{
    static const RecordType type = RecordBuilder<FetchEmailsAction>("FetchEmailsAction")
        .field("config", &FetchEmailsAction::config).doc("The account.")
        .field("folder", &FetchEmailsAction::folder).doc("As the server names it. None = the account's initial one.")
        .field("limit", &FetchEmailsAction::limit).doc("The newest so many. None = all.")
        .field("seen", &FetchEmailsAction::seen).doc("True = only what was read before, False = only what was not.");
    return type;
}

const RecordType& SendEmailAction::record_type()
{
    static const RecordType type = RecordBuilder<SendEmailAction>("SendEmailAction")
        .field("config", &SendEmailAction::config).doc("The account.")
        .field("recipients", &SendEmailAction::recipients).doc("An address, a pair of name and address, or a list of them.")
        .fields(TARVIK_MEMBERS(SendEmailAction, subject, message))
        .field("attachments", &SendEmailAction::attachments).doc("Paths of files, and attachments of other mails.")
        .fields(TARVIK_MEMBERS(SendEmailAction, cc, bcc))
        .field("reply_msg", &SendEmailAction::reply_msg).doc("The mail that is answered; it is quoted below the message.")
        .field("sender_email", &SendEmailAction::sender_email).doc("In place of the account's own address.")
        .field("message_as_html", &SendEmailAction::message_as_html).doc("Whether the message is HTML.");
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(ListFoldersAction, config)
TARVIK_PLAIN_RECORD(CreateFolderAction, config, folder_path)
TARVIK_PLAIN_RECORD(DeleteFolderAction, config, folder_path)
TARVIK_PLAIN_RECORD(FolderExistsAction, config, folder_path)
TARVIK_PLAIN_RECORD(GetFolderDelimiterAction, config)
TARVIK_PLAIN_RECORD(MoveEmailAction, config, message, destination_folder)
TARVIK_PLAIN_RECORD(CopyEmailAction, config, message, destination_folder)
TARVIK_PLAIN_RECORD(DeleteEmailAction, config, message)
TARVIK_PLAIN_RECORD(SetEmailSeenAction, config, message, seen)

std::vector<EmailMessage> FetchEmailsAction::execute(ServiceFactory& services) const
{
    return client_of(config, services)->fetch_all(folder, limit, seen);
}

std::vector<EmailFolder> ListFoldersAction::execute(ServiceFactory& services) const
{
    return client_of(config, services)->list_folders_row();
}

void CreateFolderAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->create_folder(folder_path.get());
}

void DeleteFolderAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->delete_folder(folder_path.get());
}

bool FolderExistsAction::execute(ServiceFactory& services) const
{
    return client_of(config, services)->folder_exists(folder_path.get());
}

std::string GetFolderDelimiterAction::execute(ServiceFactory& services) const
{
    std::vector<EmailFolder> folders = client_of(config, services)->list_folders_row();
    if (folders.empty())
        throw IndexError("The mailbox lists no folder, so nobody knows what stands between their names.");
    return folders.front().delim;
}

void MoveEmailAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->move(message.get().id, destination_folder.get(), message.get().path);
}

void CopyEmailAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->copy(message.get().id, destination_folder.get(), message.get().path);
}

void DeleteEmailAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->delete_mail(message.get().id, message.get().path);
}

void SetEmailSeenAction::execute(ServiceFactory& services) const
{
    client_of(config, services)->set_seen(message.get().id, seen, message.get().path);
}

void SendEmailAction::execute(ServiceFactory& services) const
{
    auto client = create_smtp_client(config, services.metrics_storage());
    client->send({.recipients = recipients,
                  .subject = subject,
                  .message = message,
                  .attachments = attachments,
                  .cc = cc,
                  .bcc = bcc,
                  .reply_msg = reply_msg.value_or(nullptr),
                  .message_as_html = message_as_html},
                 sender_email.value_or(""), client->email());
}

}
