#pragma once

#include "tarvik/mail/mail_client.h"
#include "tarvik/mail/mime_write.h"

#include <memory>
#include <optional>
#include <string>

namespace tarvik {

// Sends mails from one account, whatever its server speaks.
class SMTPClient : public MailClient
{
public:
    const std::string& username() const { return client_email_; }
    const std::string& email() const; // the address to send as
    // The sender as the header of a mail names it; the address is the client's own unless one is given.
    std::string get_fullname(const std::optional<std::string>& email = {}) const;

    // Writes the mail and sends it. From the given address, where there is one; else the envelope names
    // `envelope_sender`.
    void send(MailText text, const std::string& sender_email, const std::string& envelope_sender);
    // Without any recipient it sends nothing, and logs an error.
    void send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                   const OutgoingMail& mail);

protected:
    SMTPClient(std::string client_email, std::optional<std::string> sender_name,
               std::optional<std::string> override_email_address, std::shared_ptr<MetricsStorage> metrics);

    virtual void inner_send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                                 const OutgoingMail& mail) = 0;

private:
    const std::string client_email_, sender_name_, override_email_address_;
};

}
