/*
 * Lets callers written for IMAP and SMTP clients work with an Exchange mailbox. Calls go on to an
 * ExchangeMailbox, which does the talking to the server, while the selected folder is kept here
 * and handed over with a fetch. Failures come back as exceptions, so the log lines after a call
 * are reached only when the server accepted it.
 */
#include "tarvik/mail/ews/exchange_client.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Works for both config types, which need only share these field names. The values are matched to
// ExchangeAccess by position, so their order must follow the order of its fields; username and
// password swapped would still compile.
ExchangeAccess access_of(const auto& config)
{
    return {config.server, config.service_endpoint, config.username,  config.password,
            config.oauth2, config.email_address,    config.no_verify, config.timeout};
}

}

IMAPExchangelib::IMAPExchangelib(const IMAPExchangelibConfig& config, std::shared_ptr<MetricsStorage> metrics)
    : IMAPClient(config.initial_folder, std::move(metrics)), mailbox_(access_of(config)),
      folder_(config.initial_folder)
{
}

std::string IMAPExchangelib::selected_folder()
{
    if (folder_.is_empty())
        throw ValueError("Folder is not set");
    return folder_.text();
}

std::vector<EmailFolder> IMAPExchangelib::list_folders_row()
{
    return mailbox_.folders();
}

bool IMAPExchangelib::folder_exists(const FolderPath& path)
{
    return mailbox_.exists(path);
}

void IMAPExchangelib::create_folder(const FolderPath& path)
{
    mailbox_.create(path);
}

void IMAPExchangelib::delete_folder(const FolderPath& path)
{
    mailbox_.remove(path);
}

// The base class gives no folder here, so the one last kept by select_folder, or the initial one,
// is used.
std::vector<EmailMessage> IMAPExchangelib::inner_fetch(std::optional<int> limit, std::optional<bool> seen)
{
    return mailbox_.fetch(folder_, limit, seen);
}

LazySequence<EmailMessage> IMAPExchangelib::execute_query(std::shared_ptr<const IMAPQuery>)
{
    throw NotImplementedError("Execute query method is not implemented yet.");
}

// The id of a mail names it in the whole mailbox, and changes when the mail moves.
void IMAPExchangelib::copy(const std::string& mail_id, const FolderPath& destination,
                           const FolderPath& working_dir)
{
    // The id alone finds the mail; working_dir serves only the log line.
    mailbox_.copy(mail_id, destination);
    logger().info(fmt::format("A mail copied from '{}' to '{}'", working_dir.text(), destination.text()));
}

void IMAPExchangelib::move(const std::string& mail_id, const FolderPath& destination,
                           const FolderPath& working_dir)
{
    mailbox_.move(mail_id, destination);
    logger().info(fmt::format("A mail moved from '{}' to '{}'", working_dir.text(), destination.text()));
}

void IMAPExchangelib::set_seen(const std::string& mail_id, bool seen, const FolderPath&)
{
    mailbox_.set_seen(mail_id, seen);
}

void IMAPExchangelib::delete_mail(const std::string& mail_id, const FolderPath& working_dir)
{
    mailbox_.remove_mail(mail_id);
    logger().info(fmt::format("A mail deleted from '{}'", working_dir.text()));
}

SMTPExchangelib::SMTPExchangelib(const SMTPExchangelibConfig& config, std::shared_ptr<MetricsStorage> metrics)
    : SMTPClient(config.username, config.sender_name, config.email_address, std::move(metrics)),
      mailbox_(access_of(config))
{
}

// The first address is not used: the mailbox takes the sender from mail.from. Recipients come from
// to_addresses, whose total is what the log shows.
void SMTPExchangelib::inner_send_mail(const std::string&, const EmailRecipients& to_addresses,
                                      const OutgoingMail& mail)
{
    mailbox_.send(mail, to_addresses);
    logger().info(
        fmt::format("Mail '{}' sent to {} recipients", mail.subject, to_addresses.all_recipients().size()));
}

}
