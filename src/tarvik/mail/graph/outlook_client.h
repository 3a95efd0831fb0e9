#pragma once

#include "tarvik/mail/configs.h"
#include "tarvik/mail/graph/outlook_mailbox.h"
#include "tarvik/mail/imap_client.h"
#include "tarvik/mail/smtp_client.h"

// Mail of accounts at Microsoft. A client signs in once and stays so. It speaks neither IMAP nor SMTP.
namespace tarvik {

class IMAPOutlookOAuth2 : public IMAPClient
{
public:
    void close() override {}
    std::vector<EmailFolder> list_folders_row() override;
    bool folder_exists(const FolderPath& path) override;
    void create_folder(const FolderPath& path) override;
    void delete_folder(const FolderPath& path) override;
    LazySequence<EmailMessage>
    execute_query(std::shared_ptr<const IMAPQuery> query) override; // finds nothing, and warns
    void copy(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void move(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir) override;
    void delete_mail(const std::string& mail_id, const FolderPath& working_dir) override;

protected:
    IMAPOutlookOAuth2(std::shared_ptr<BaseAuthentication> authentication, int timeout,
                      std::shared_ptr<MetricsStorage> metrics);

private:
    bool is_open() const override { return mailbox_ != nullptr; }
    void open_connection() override;
    std::string selected_folder() override;
    void select_folder(const FolderPath& folder) override { mailbox_->folders().set_current(folder); }
    std::vector<EmailMessage> inner_fetch(std::optional<int> limit, std::optional<bool> seen) override;

    const std::shared_ptr<BaseAuthentication> authentication_;
    const int timeout_;
    std::unique_ptr<OutlookMailBox> mailbox_;
};

struct IMAPOutlookOAuth2Public final : IMAPOutlookOAuth2
{
    explicit IMAPOutlookOAuth2Public(const IMAPOutlookOAuth2PublicConfig& config,
                                     std::shared_ptr<MetricsStorage> metrics = {});
};

struct IMAPOutlookOAuth2Confidential final : IMAPOutlookOAuth2
{
    explicit IMAPOutlookOAuth2Confidential(const IMAPOutlookOAuth2ConfidentialConfig& config,
                                           std::shared_ptr<MetricsStorage> metrics = {});
};

class SMTPOutlookOAuth2 : public SMTPClient
{
public:
    void close() override {}

protected:
    template <class Config>
    SMTPOutlookOAuth2(const Config& config, std::shared_ptr<BaseAuthentication> authentication,
                      std::shared_ptr<MetricsStorage> metrics)
        : SMTPClient(config.username, config.sender_name, config.email_address, std::move(metrics)),
          mailbox_(std::move(authentication), config.timeout)
    {
    }

private:
    void open_connection() override {}
    void inner_send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                         const OutgoingMail& mail) override;

    OutlookMailBox mailbox_;
};

struct SMTPOutlookOAuth2Public final : SMTPOutlookOAuth2
{
    explicit SMTPOutlookOAuth2Public(const SMTPOutlookOAuth2PublicConfig& config,
                                     std::shared_ptr<MetricsStorage> metrics = {});
};

struct SMTPOutlookOAuth2Confidential final : SMTPOutlookOAuth2
{
    explicit SMTPOutlookOAuth2Confidential(const SMTPOutlookOAuth2ConfidentialConfig& config,
                                           std::shared_ptr<MetricsStorage> metrics = {});
};

}
