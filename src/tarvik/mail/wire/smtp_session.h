#pragma once

#include "tarvik/mail/wire/connection.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

struct RefusedRecipient
{
    std::string address, reason;
};

// A connection to an SMTP server. What the server refuses is an SmtpError of the kind that fits.
class SmtpSession
{
public:
    SmtpSession(const ServerAddress& server, const TlsSettings& tls, Encryption encryption);

    void login(const std::string& username, const std::string& password); // the way the server offers
    void authenticate(const std::string& mechanism, std::string_view credentials);
    void quit(); // no error when the connection is lost

    // Gives the recipients that the server did not take; throws when it took none.
    std::vector<RefusedRecipient> send(const std::string& from, const std::vector<std::string>& to,
                                       const std::string& mime);

private:
    struct Reply
    {
        int code = 0;
        std::string text; // lines, without the code

        bool is_ok() const { return code >= 200 && code < 300; }
    };

    Reply read_reply();
    Reply ask(std::string_view command);
    void write(std::string_view text);
    void introduce_oneself();
    void hand_over(const std::string& mime);
    template <class E>
    [[noreturn]] void fail(std::string_view what, const Reply& reply) const;

    MailConnection connection_;
    std::set<std::string> abilities_;  // "SIZE", "STARTTLS"...
    std::set<std::string> mechanisms_; // to sign in with
};

}
