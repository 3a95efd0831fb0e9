#pragma once

#include "tarvik/mail/records.h"
#include "tarvik/mail/wire/imap_answer.h"
#include "tarvik/mail/wire/imap_command.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace tarvik {

using MailNumber = std::uint32_t; // of one mail in one folder, for ever: its UID

struct FetchedMail
{
    MailNumber number = 0;
    bool seen = false; // before it was fetched
    std::string mime;
};

// A connection to an IMAP server. What the server refuses is an ImapProtocolError.
class ImapSession
{
public:
    ImapSession(const ServerAddress& server, const TlsSettings& tls, Encryption encryption);

    void login(const std::string& username, const std::string& password);
    void authenticate(const std::string& mechanism, std::string_view credentials);
    void logout(); // no error when the connection is lost

    void select(const std::string& folder);
    std::vector<EmailFolder> list(const std::string& pattern);
    void create_folder(const std::string& folder);
    void delete_folder(const std::string& folder);

    // In the selected folder:
    std::vector<MailNumber> search(const ImapCommand& criteria);
    void fetch(const std::vector<MailNumber>& mails, const std::function<void(FetchedMail)>& take);
    std::string header(MailNumber mail);
    void set_flag(const std::vector<MailNumber>& mails, const std::string& flag, bool on);
    void copy(MailNumber mail, const std::string& folder);
    bool can_move() const { return abilities_.contains("MOVE"); }
    void move(MailNumber mail, const std::string& folder); // where it can
    void remove(MailNumber mail);

private:
    using TakeData = std::function<void(ImapAnswer&)>;

    void connect(const ServerAddress& server, const TlsSettings& tls, Encryption encryption);
    void greet();
    void run(const ImapCommand& command, const TakeData& take = {});
    void run_with_folder(const std::string& words, const std::string& folder); // ImapNoFolderError without it
    void note_abilities(const ImapAnswer& answer);
    void sign_in(const ImapCommand& command);

    std::unique_ptr<MailConnection> connection_;
    std::set<std::string> abilities_; // what the server announced
    int commands_ = 0;
};

}
