#pragma once

#include "tarvik/base/lazy_sequence.h"
#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/mail_client.h"
#include "tarvik/mail/records.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

class IMAPQuery;

// For sorting: a mail without a date is older than any other.
DateTime email_chronological_sort_key(const EmailMessage& message);

// Reads and tidies one mailbox, whatever its server speaks.
class IMAPClient : public MailClient
{
public:
    virtual bool is_open() const = 0;

    // Without a connection it is the folder that the next one begins in.
    std::string current_folder() { return selected_folder(); }
    void set_current_folder(const FolderPath& folder);

    virtual std::vector<EmailFolder> list_folders_row() = 0;
    virtual bool folder_exists(const FolderPath& path) = 0;
    virtual void create_folder(const FolderPath& path) = 0;
    virtual void delete_folder(const FolderPath& path) = 0;

    // The mails of a folder, newest first. With `seen` only those that were read before, or only the others.
    // On an IMAP server a mail counts as read when it is handed out, so that an interrupted loop over unread
    // mails finds the rest the next time. The client must live as long as the sequence.
    LazySequence<EmailMessage> fetch(std::optional<FolderPath> folder = {}, std::optional<int> limit = {},
                                     std::optional<bool> seen = {});
    std::vector<EmailMessage> fetch_all(const std::optional<FolderPath>& folder = {},
                                        std::optional<int> limit = {}, std::optional<bool> seen = {});
    virtual LazySequence<EmailMessage> execute_query(std::shared_ptr<const IMAPQuery> query) = 0;

    virtual void copy(const std::string& mail_id, const FolderPath& destination,
                      const FolderPath& working_dir) = 0;
    virtual void move(const std::string& mail_id, const FolderPath& destination,
                      const FolderPath& working_dir) = 0;
    virtual void set_seen(const std::string& mail_id, bool seen, const FolderPath& working_dir) = 0;
    virtual void delete_mail(const std::string& mail_id, const FolderPath& working_dir) = 0;

protected:
    IMAPClient(FolderPath initial_folder, std::shared_ptr<MetricsStorage> metrics)
        : MailClient("modules.email", std::move(metrics)), initial_folder_(std::move(initial_folder))
    {
    }

    virtual std::string selected_folder() = 0;
    virtual void select_folder(const FolderPath& folder) = 0; // on the open connection
    virtual std::vector<EmailMessage> inner_fetch(std::optional<int> limit, std::optional<bool> seen) = 0;

    // For mails of one folder. It uses the open connection, or makes one that lives as long as it does. Empty
    // where reading leaves no mark.
    using MarkAsRead = std::function<void(const std::vector<EmailMessage>&)>;
    virtual MarkAsRead make_marker() { return {}; }

    // Reads when the first mail is asked for.
    LazySequence<EmailMessage> hand_out(std::function<std::vector<EmailMessage>()> read);

    template <class Action>
    auto in_folder(const std::optional<FolderPath>& folder, Action action)
    {
        if (folder)
            set_current_folder(*folder);
        return while_open(action);
    }
    const FolderPath& initial_folder() const { return initial_folder_; }

private:
    std::vector<EmailMessage> read(const std::optional<FolderPath>& folder, std::optional<int> limit,
                                   std::optional<bool> seen, bool mark);

    FolderPath initial_folder_;
};

}
