#pragma once

#include "tarvik/mail/ews/exchange_service.h"
#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/mime_write.h"
#include "tarvik/mail/records.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

constexpr const char* EXCHANGE_FOLDER_SEPARATOR = "/";

// The mail of one account on an Exchange server. A folder is named by the folders on the way to it; the first
// may be one that Exchange knows in every language, such as "inbox".
class ExchangeMailbox
{
public:
    explicit ExchangeMailbox(const ExchangeAccess& access) : service_(access) {}

    std::vector<EmailFolder> folders();
    bool exists(const FolderPath& folder);
    void create(const FolderPath& folder);
    void remove(const FolderPath& folder); // to the deleted items

    // Newest first. A mail that cannot be read is left out, and the log tells of it.
    std::vector<EmailMessage> fetch(const FolderPath& folder, std::optional<int> limit,
                                    std::optional<bool> seen);
    void copy(const std::string& mail_id, const FolderPath& destination);
    void move(const std::string& mail_id, const FolderPath& destination);
    void set_seen(const std::string& mail_id, bool seen);
    void remove_mail(const std::string& mail_id); // to the deleted items

    void send(const OutgoingMail& mail, const EmailRecipients& recipients);

private:
    std::string folder_id(const FolderPath& folder); // as XML; throws ExchangeError
    std::string known_folder(const std::string& name) const;
    std::string child_id(const std::string& parent_id, const std::string& name);
    std::vector<std::string> find_mails(const std::string& folder, std::optional<int> limit,
                                        std::optional<bool> seen);
    void read_mails(const std::vector<std::string>& ids, const std::string& path,
                    std::vector<EmailMessage>& mails);

    ExchangeService service_;
};

}
