#include "tarvik/mail/actions.h"

#include "tarvik/mail/factory.h"

namespace tarvik {

namespace {

std::shared_ptr<IMAPClient> client_of(const IMAPConfig& config, ServiceFactory& services)
{
    return create_imap_client(config, services.metrics_storage());
}

}

TARVIK_PLAIN_RECORD(FetchEmailsAction, config, folder, limit, seen)
TARVIK_PLAIN_RECORD(ListFoldersAction, config)
TARVIK_PLAIN_RECORD(CreateFolderAction, config, folder_path)
TARVIK_PLAIN_RECORD(DeleteFolderAction, config, folder_path)
TARVIK_PLAIN_RECORD(FolderExistsAction, config, folder_path)
TARVIK_PLAIN_RECORD(GetFolderDelimiterAction, config)
TARVIK_PLAIN_RECORD(MoveEmailAction, config, message, destination_folder)
TARVIK_PLAIN_RECORD(CopyEmailAction, config, message, destination_folder)
TARVIK_PLAIN_RECORD(DeleteEmailAction, config, message)
TARVIK_PLAIN_RECORD(SetEmailSeenAction, config, message, seen)
TARVIK_PLAIN_RECORD(SendEmailAction, config, recipients, subject, message, attachments, cc, bcc, reply_msg,
                    sender_email, message_as_html)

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
                  .reply_msg = reply_msg,
                  .message_as_html = message_as_html},
                 sender_email, client->email());
}

}
