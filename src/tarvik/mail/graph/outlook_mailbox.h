#pragma once

#include "tarvik/mail/graph/outlook_folders.h"
#include "tarvik/mail/records.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// The mail of one account at Microsoft, by its ids, in the current folder.
class OutlookMailBox
{
public:
    OutlookMailBox(std::shared_ptr<BaseAuthentication> authentication, double timeout);

    OutlookFolders& folders() { return folders_; }
    GraphSession& session() { return session_; }

    std::vector<EmailMessage> fetch(std::optional<int> limit, std::optional<bool> seen);
    void copy(const std::string& mail_id, const FolderPath& destination);
    void move(const std::string& mail_id, const FolderPath& destination);
    void update(const std::string& mail_id, bool seen);
    void remove(const std::string& mail_id);
    void send_mime_mail(const std::string& mime); // to whom its headers say

private:
    GraphPath messages() const { return owner_ / "mailFolders" / folders_.current() / "messages"; }

    GraphSession session_;
    const GraphPath owner_;
    OutlookFolders folders_;
};

}
