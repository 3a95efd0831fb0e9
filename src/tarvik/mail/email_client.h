#pragma once

#include "tarvik/mail/factory.h"
#include "tarvik/mail/imap_path.h"
#include "tarvik/mail/message.h"
#include "tarvik/run/global_context.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// Reads and sends mail for a scenario that keeps one object for it:
//
//   auto client = EmailClient::create(context);
//   client->setup_imap(account);
//   for (const IMAPMessage& mail : client->inbox().all())
//       mail.move(client->inbox() / "Done");
//
// Scripts should use the actions for mail instead, and `create` tells them so.
class EmailClient : public std::enable_shared_from_this<EmailClient>
{
public:
    static std::shared_ptr<EmailClient> create(std::shared_ptr<GlobalContext> global_context = {});
    explicit EmailClient(const GlobalContext& context) : metrics_(context.metrics_storage()) {}

    // Each side once, until `close`. Nothing is connected yet.
    void setup_imap(const IMAPConfig& config);
    void setup_smtp(const SMTPConfig& config);
    bool imap_is_initialized() const { return imap_ != nullptr; }
    bool smtp_is_initialized() const { return smtp_ != nullptr; }
    const std::string& smtp_email() const { return smtp().username(); }
    void close();

    IMAPPath root(); // asks the server for its delimiter once
    IMAPPath inbox() { return root() / "INBOX"; }
    std::vector<EmailFolder> list_folders_raw() { return imap().list_folders_row(); }
    std::string get_current_folder() { return imap().current_folder(); }
    void set_current_folder(const FolderPath& path) { imap().set_current_folder(path); }
    bool folder_exists(const FolderPath& path) { return imap().folder_exists(path); }
    void create_folder(const FolderPath& path) { imap().create_folder(path); }
    void delete_folder(const FolderPath& path) { imap().delete_folder(path); }

    // Without a folder it is the current one.
    LazySequence<IMAPMessage> all(std::optional<FolderPath> folder = {}, std::optional<int> limit = {},
                                  std::optional<bool> seen = {});
    std::shared_ptr<IMAPQuery> query(const MailCriteria& criteria = {}, const FolderPath& folder = {},
                                     std::optional<int> limit = {});
    LazySequence<IMAPMessage> execute_query(std::shared_ptr<const IMAPQuery> query);

    void copy_mail(const MailReference& mail, const FolderPath& destination,
                   std::optional<FolderPath> working_dir = {});
    void move_mail(const MailReference& mail, const FolderPath& destination,
                   std::optional<FolderPath> working_dir = {});
    void mail_set_seen(const MailReference& mail, bool seen, std::optional<FolderPath> working_dir = {});
    void mail_delete(const MailReference& mail, std::optional<FolderPath> working_dir = {});

    void send_mail(MailText mail, const std::string& sender_email = {}); // fills in the sender

private:
    IMAPClient& imap() const;
    SMTPClient& smtp() const;
    LazySequence<IMAPMessage> with_client(std::function<LazySequence<EmailMessage>(IMAPClient&)> fetch);

    const std::shared_ptr<MetricsStorage> metrics_;
    std::shared_ptr<IMAPClient> imap_;
    std::shared_ptr<SMTPClient> smtp_;
    std::optional<std::string> separator_; // between the names of folders
};

// The operations that set up one side, with their arguments as scripts and configuration files name them.
struct MailSetup
{
    const char* name; // "setup_imap_basic_auth"
    std::string kind; // of the configuration
    std::vector<std::string> arguments;

    void operator()(EmailClient& client, ValueMap arguments) const;
};
const std::vector<MailSetup>& mail_setups();

}
