#include "tarvik/mail/graph/outlook_client.h"

#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr const char* OUTLOOK_APP_NAME = "outlook";

IdentityAccount account_of(const auto& config)
{
    return {config.username, config.client_id, config.authority_url, config.scopes(), OUTLOOK_APP_NAME};
}

std::shared_ptr<BaseAuthentication> person(const auto& config, const std::optional<std::string>& alias)
{
    return std::make_shared<PublicAuth>(account_of(config), alias.value_or(""));
}

std::shared_ptr<BaseAuthentication> application(const IMAPOutlookOAuth2ConfidentialConfig& config)
{
    return std::make_shared<ConfidentialAuth>(account_of(config), config.secret);
}

}

IMAPOutlookOAuth2::IMAPOutlookOAuth2(std::shared_ptr<BaseAuthentication> authentication, int timeout,
                                     std::shared_ptr<MetricsStorage> metrics)
    : IMAPClient("INBOX", std::move(metrics)), authentication_(std::move(authentication)), timeout_(timeout)
{
}

IMAPOutlookOAuth2Public::IMAPOutlookOAuth2Public(const IMAPOutlookOAuth2PublicConfig& config,
                                                 std::shared_ptr<MetricsStorage> metrics)
    : IMAPOutlookOAuth2(person(config, config.shared_mailbox), config.timeout, std::move(metrics))
{
}

IMAPOutlookOAuth2Confidential::IMAPOutlookOAuth2Confidential(
    const IMAPOutlookOAuth2ConfidentialConfig& config, std::shared_ptr<MetricsStorage> metrics)
    : IMAPOutlookOAuth2(application(config), config.timeout, std::move(metrics))
{
}

void IMAPOutlookOAuth2::open_connection()
{
    if (mailbox_)
        return;
    auto mailbox = std::make_unique<OutlookMailBox>(authentication_, timeout_);
    mailbox->folders().set_current(initial_folder());
    mailbox_ = std::move(mailbox);
}

std::string IMAPOutlookOAuth2::selected_folder()
{
    return while_open([this] { return mailbox_->folders().current(); });
}

std::vector<EmailFolder> IMAPOutlookOAuth2::list_folders_row()
{
    return while_open([this] {
        std::vector<EmailFolder> folders;
        for (const OutlookFolder& folder : mailbox_->folders().list())
            folders.push_back({.id = folder.id,
                               .name = folder.name(),
                               .delim = OUTLOOK_FOLDER_SEPARATOR,
                               .flags = {"childFolderCount", std::to_string(folder.children_count)}});
        return folders;
    });
}

bool IMAPOutlookOAuth2::folder_exists(const FolderPath& path)
{
    return while_open([&] { return mailbox_->folders().exists(path); });
}

void IMAPOutlookOAuth2::create_folder(const FolderPath& path)
{
    while_open([&] { mailbox_->folders().create(path); });
}

void IMAPOutlookOAuth2::delete_folder(const FolderPath& path)
{
    while_open([&] { mailbox_->folders().remove(path); });
}

std::vector<EmailMessage> IMAPOutlookOAuth2::inner_fetch(std::optional<int> limit, std::optional<bool> seen)
{
    return mailbox_->fetch(limit, seen);
}

LazySequence<EmailMessage> IMAPOutlookOAuth2::execute_query(std::shared_ptr<const IMAPQuery>)
{
    return LazySequence<EmailMessage>([this]() -> std::optional<EmailMessage> {
        logger().warning("Execute query method is not implemented yet. It returns empty result.");
        return {};
    });
}

void IMAPOutlookOAuth2::copy(const std::string& mail_id, const FolderPath& destination,
                             const FolderPath& working_dir)
{
    in_folder(working_dir, [&] { mailbox_->copy(mail_id, destination); });
    logger().info(fmt::format("A mail copied to '{}'", destination.text()));
}

void IMAPOutlookOAuth2::move(const std::string& mail_id, const FolderPath& destination,
                             const FolderPath& working_dir)
{
    in_folder(working_dir, [&] { mailbox_->move(mail_id, destination); });
    logger().info(fmt::format("A mail moved to '{}'", destination.text()));
}

void IMAPOutlookOAuth2::set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir)
{
    in_folder(working_dir, [&] { mailbox_->update(mail_id, seen); });
}

void IMAPOutlookOAuth2::delete_mail(const std::string& mail_id, const FolderPath& working_dir)
{
    in_folder(working_dir, [&] { mailbox_->remove(mail_id); });
    logger().info("A mail deleted");
}

SMTPOutlookOAuth2Public::SMTPOutlookOAuth2Public(const SMTPOutlookOAuth2PublicConfig& config,
                                                 std::shared_ptr<MetricsStorage> metrics)
    : SMTPOutlookOAuth2(config, person(config, config.email_address), std::move(metrics))
{
}

SMTPOutlookOAuth2Confidential::SMTPOutlookOAuth2Confidential(
    const SMTPOutlookOAuth2ConfidentialConfig& config, std::shared_ptr<MetricsStorage> metrics)
    : SMTPOutlookOAuth2(config, application(config), std::move(metrics))
{
}

// The service delivers to whom the headers name, and removes the blind copies from them.
void SMTPOutlookOAuth2::inner_send_mail(const std::string&, const EmailRecipients& to_addresses,
                                        const OutgoingMail& mail)
{
    OutgoingMail posted = mail;
    posted.bcc = join(to_addresses.bcc, ", ");
    while_open([&] { mailbox_.send_mime_mail(posted.mime()); });
    logger().info(
        fmt::format("Mail '{}' sent to {} recipients", mail.subject, to_addresses.all_recipients().size()));
}

}
