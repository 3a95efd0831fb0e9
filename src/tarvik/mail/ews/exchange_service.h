#pragma once

#include "tarvik/http/http_client.h"
#include "tarvik/mail/configs.h"
#include "tarvik/mail/ews/xml.h"
#include "tarvik/mail/graph/authentication.h"

#include <memory>
#include <string>
#include <vector>

namespace tarvik {

// The service refused something. The code is one that its documentation explains: "ErrorItemNotFound".
class ExchangeError : public virtual TarvikException
{
public:
    ExchangeError(std::string code, const std::string& text);
    const std::string& code() const { return code_; }

private:
    std::string code_;
};

// How one mailbox is reached.
struct ExchangeAccess
{
    std::string server;
    bool service_endpoint = false; // the server is given as a whole address
    std::string username, password;
    std::optional<ExchangeOAuth2> oauth2; // in place of the password
    std::string email_address;            // of the mailbox
    bool no_verify = false;
    int timeout = 120;
};

// The web service of an Exchange server. What only reads is tried again for as long as the time-out says;
// what changes something, only when it cannot have worked.
class ExchangeService
{
public:
    explicit ExchangeService(const ExchangeAccess& access);

    // Each sends one operation, whose content is ready XML, and gives the messages of the answer, one for
    // each thing that was asked for. `checked` throws an ExchangeError for the first that failed.
    std::vector<XmlElement> read(const std::string& operation);
    std::vector<XmlElement> change(const std::string& operation);
    static const std::vector<XmlElement>& checked(const std::vector<XmlElement>& messages);

    const std::string& email_address() const { return email_address_; }

private:
    std::vector<XmlElement> ask(const std::string& operation, bool changes_something);
    std::vector<XmlElement> attempt(const std::string& envelope, bool changes_something);
    std::string envelope(const std::string& operation) const;

    const std::string url_, email_address_;
    const int timeout_;
    const std::shared_ptr<BaseAuthentication> authentication_; // null where a password does
    const bool impersonates_;                                  // an application acts for the mailbox
    HttpClient http_;
};

}
