#pragma once

#include "tarvik/mail/configs.h"
#include "tarvik/mail/imap_client.h"
#include "tarvik/mail/smtp_client.h"
#include "tarvik/mail/wire/imap_session.h"
#include "tarvik/mail/wire/smtp_session.h"

#include <functional>
#include <map>

// Mail of any ordinary server. Every operation makes a connection of its own, and ends it.
namespace tarvik {

class IMAPBasic final : public IMAPClient
{
public:
    explicit IMAPBasic(IMAPBasicConfig config, std::shared_ptr<MetricsStorage> metrics = {});
    ~IMAPBasic() override;

    void close() override;
    std::vector<EmailFolder> list_folders_row() override;
    bool folder_exists(const FolderPath& path) override;
    void create_folder(const FolderPath& path) override;
    void delete_folder(const FolderPath& path) override;
    LazySequence<EmailMessage> execute_query(std::shared_ptr<const IMAPQuery> query) override;
    void copy(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void move(const std::string& mail_id, const FolderPath& destination,
              const FolderPath& working_dir) override;
    void set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir) override;
    void delete_mail(const std::string& mail_id, const FolderPath& working_dir) override;

private:
    bool is_open() const override { return session_ != nullptr; }
    void open_connection() override;
    std::shared_ptr<ImapSession> connect(const std::string& folder) const;
    std::string selected_folder() override;
    void select_folder(const FolderPath& folder) override;
    std::vector<EmailMessage> inner_fetch(std::optional<int> limit, std::optional<bool> seen) override;
    MarkAsRead make_marker() override;

    using MailsByNumber = std::map<MailNumber, EmailMessage, std::greater<>>; // newest first

    std::vector<EmailMessage> fetch_found(const ImapCommand& criteria, std::optional<int> limit);
    MailsByNumber download(const std::vector<MailNumber>& numbers);
    void download_one_by_one(const std::vector<MailNumber>& numbers,
                             const std::function<void(FetchedMail)>& take);

    void with_mail(const std::string& mail_id, const FolderPath& working_dir,
                   const std::function<void(MailNumber)>& action);
    void copy_and_remove(MailNumber mail, const FolderPath& destination);
    bool arrived_in(const FolderPath& destination, const std::string& header);

    const IMAPBasicConfig config_;
    const TlsSettings tls_;
    std::shared_ptr<ImapSession> session_;
    std::string selected_; // the folder of the session
};

class SMTPBasic final : public SMTPClient
{
public:
    explicit SMTPBasic(SMTPBasicConfig config, std::shared_ptr<MetricsStorage> metrics = {});

    void close() override;

private:
    void open_connection() override;
    void inner_send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                         const OutgoingMail& mail) override;

    const SMTPBasicConfig config_;
    const TlsSettings tls_;
    std::unique_ptr<SmtpSession> session_;
};

}
