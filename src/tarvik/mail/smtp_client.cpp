#include "tarvik/mail/smtp_client.h"

#include "tarvik/base/errors.h"
#include "tarvik/mail/mime_header.h"

namespace tarvik {

SMTPClient::SMTPClient(std::string client_email, std::optional<std::string> sender_name,
                       std::optional<std::string> override_email_address,
                       std::shared_ptr<MetricsStorage> metrics)
    : MailClient("modules.email.client.smtp", std::move(metrics)), client_email_(std::move(client_email)),
      sender_name_(sender_name.value_or("")), override_email_address_(override_email_address.value_or(""))
{
    if (client_email_.empty())
        throw ValueError("Username for SMTP client is empty");
}

const std::string& SMTPClient::email() const
{
    return override_email_address_.empty() ? client_email_ : override_email_address_;
}

std::string SMTPClient::get_fullname(const std::optional<std::string>& email) const
{
    return display_form(sender_name_, email.value_or(this->email()));
}

void SMTPClient::send(MailText text, const std::string& sender_email, const std::string& envelope_sender)
{
    text.from_fullname = get_fullname(sender_email.empty() ? std::nullopt : std::optional(sender_email));
    auto [mail, recipients] = create_mime_email(text);
    send_mail(sender_email.empty() ? envelope_sender : sender_email, recipients, mail);
}

void SMTPClient::send_mail(const std::string& from_address, const EmailRecipients& to_addresses,
                           const OutgoingMail& mail)
{
    if (to_addresses.all_recipients().empty())
        return logger().error("Unable to send email, no recipients provided.");
    inner_send_mail(from_address, to_addresses, mail);
    ++metrics().email_sent;
}

}
