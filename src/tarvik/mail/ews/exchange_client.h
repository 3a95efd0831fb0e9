/*
 * Adapters that fit a request-based mail service to client interfaces built around a connection
 * and a selected folder. The connection hooks do nothing and selecting a folder only stores its
 * path, so the server first hears of a folder when an operation names it. Each adapter owns its
 * ExchangeMailbox, through which its requests go.
 */
#pragma once

#include "tarvik/mail/configs.h"
#include "tarvik/mail/ews/exchange_mailbox.h"
#include "tarvik/mail/imap_client.h"
#include "tarvik/mail/smtp_client.h"

// Mail of an Exchange server over its web service. It speaks neither IMAP nor SMTP.
namespace tarvik {

class IMAPExchangelib final : public IMAPClient
{
public:
    explicit IMAPExchangelib(const IMAPExchangelibConfig& config,
                             std::shared_ptr<MetricsStorage> metrics = {});

    // There is no session to end, so the object can still be used after this.
    void close() override {}
    std::vector<EmailFolder> list_folders_row() override;
    bool folder_exists(const FolderPath& path) override;
    void create_folder(const FolderPath& path) override;
    void delete_folder(const FolderPath& path) override;
    LazySequence<EmailMessage>
    execute_query(std::shared_ptr<const IMAPQuery> query) override; // NotImplementedError
    void copy(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void move(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir) override;
    void delete_mail(const std::string& mail_id, const FolderPath& working_dir) override;

private:
    // Constantly true, as no connection state is kept that could be lost.
    bool is_open() const override { return true; }
    void open_connection() override {} // each request signs in
    std::string selected_folder() override;
    // Sends no request: a folder that does not exist is noticed only by a later fetch, when its
    // path is resolved.
    void select_folder(const FolderPath& folder) override { folder_ = folder; }
    std::vector<EmailMessage> inner_fetch(std::optional<int> limit, std::optional<bool> seen) override;

    ExchangeMailbox mailbox_;
    // Where inner_fetch reads; it starts as the configured initial folder.
    FolderPath folder_;
};

class SMTPExchangelib final : public SMTPClient
{
public:
    explicit SMTPExchangelib(const SMTPExchangelibConfig& config,
                             std::shared_ptr<MetricsStorage> metrics = {});

    void close() override {}

private:
    void open_connection() override {}
    void inner_send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                         const OutgoingMail& mail) override;

    ExchangeMailbox mailbox_;
};

}
