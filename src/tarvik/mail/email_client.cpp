#include "tarvik/mail/email_client.h"

#include "tarvik/base/host.h"
#include "tarvik/mail/graph/outlook_client.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

std::shared_ptr<EmailClient> EmailClient::create(std::shared_ptr<GlobalContext> global_context)
{
    warn_deprecated("EmailClient is deprecated and will be removed in future version. Please use "
                    "`tarvik.actions.email` instead.");
    return std::make_shared<EmailClient>(*create_global_context(std::move(global_context)));
}

IMAPClient& EmailClient::imap() const
{
    if (!imap_)
        throw RuntimeError("IMAP is not set up");
    return *imap_;
}

SMTPClient& EmailClient::smtp() const
{
    if (!smtp_)
        throw RuntimeError("SMTP is not set up");
    return *smtp_;
}

void EmailClient::setup_imap(const IMAPConfig& config)
{
    separator_.reset();
    if (imap_)
        throw RuntimeError("IMAP is already set up");
    imap_ = create_imap_client(config, metrics_);
    if (dynamic_cast<IMAPOutlookOAuth2*>(imap_.get())) // needs no listing for that
        separator_ = OUTLOOK_FOLDER_SEPARATOR;
}

void EmailClient::setup_smtp(const SMTPConfig& config)
{
    if (smtp_)
        throw RuntimeError("SMTP is already set up");
    smtp_ = create_smtp_client(config, metrics_);
}

void EmailClient::close()
{
    if (auto imap = std::exchange(imap_, nullptr))
        imap->close();
    if (auto smtp = std::exchange(smtp_, nullptr))
        smtp->close();
}

IMAPPath EmailClient::root()
{
    IMAPPath root(shared_from_this(), separator_);
    root.init_separator();
    separator_ = root.delimiter();
    return root;
}

LazySequence<IMAPMessage>
EmailClient::with_client(std::function<LazySequence<EmailMessage>(IMAPClient&)> fetch)
{
    struct Reading
    {
        std::shared_ptr<IMAPClient> imap;
        LazySequence<EmailMessage> mails;
    };
    return LazySequence<IMAPMessage>([self = shared_from_this(), fetch,
                                      reading = std::make_shared<Reading>()]() -> std::optional<IMAPMessage> {
        if (!reading->imap) {
            reading->mails = fetch(self->imap());
            reading->imap = self->imap_;
        }
        auto mail = reading->mails.next();
        return mail ? std::optional(IMAPMessage(std::move(*mail), self)) : std::nullopt;
    });
}

LazySequence<IMAPMessage> EmailClient::all(std::optional<FolderPath> folder, std::optional<int> limit,
                                           std::optional<bool> seen)
{
    return with_client([=](IMAPClient& imap) { return imap.fetch(folder, limit, seen); });
}

std::shared_ptr<IMAPQuery> EmailClient::query(const MailCriteria& criteria, const FolderPath& folder,
                                              std::optional<int> limit)
{
    return std::make_shared<IMAPQuery>(criteria, shared_from_this(), folder, limit);
}

LazySequence<IMAPMessage> EmailClient::execute_query(std::shared_ptr<const IMAPQuery> query)
{
    return with_client([query](IMAPClient& imap) { return imap.execute_query(query); });
}

void EmailClient::copy_mail(const MailReference& mail, const FolderPath& destination,
                            std::optional<FolderPath> working_dir)
{
    imap().copy(mail.id, destination, mail.folder_or(working_dir));
}

void EmailClient::move_mail(const MailReference& mail, const FolderPath& destination,
                            std::optional<FolderPath> working_dir)
{
    imap().move(mail.id, destination, mail.folder_or(working_dir));
}

void EmailClient::mail_set_seen(const MailReference& mail, bool seen, std::optional<FolderPath> working_dir)
{
    imap().set_seen(mail.id, seen, mail.folder_or(working_dir));
}

void EmailClient::mail_delete(const MailReference& mail, std::optional<FolderPath> working_dir)
{
    imap().delete_mail(mail.id, mail.folder_or(working_dir));
}

void EmailClient::send_mail(MailText mail, const std::string& sender_email)
{
    require_recipients(mail.recipients);
    smtp().send(std::move(mail), sender_email, smtp_email());
}

const std::vector<MailSetup>& mail_setups()
{
    static const std::vector<MailSetup> SETUPS{
        {"setup_imap_basic_auth",
         "basic",
         {"server", "username", "password", "port", "starttls", "oauth2", "no_verify", "unencrypted",
          "plain_login", "timeout"}},
        {"setup_smtp_basic_auth",
         "basic",
         {"server", "username", "password", "port", "starttls", "sender_name", "email_address", "oauth2",
          "no_verify", "unencrypted", "timeout"}},
        {"setup_imap_outlook_oauth2_public",
         "outlook_public",
         {"username", "client_id", "authority_url", "shared_username", "timeout"}},
        {"setup_imap_outlook_oauth2_confidential",
         "outlook_confidential",
         {"username", "client_id", "authority_url", "secret", "timeout"}},
        {"setup_smtp_outlook_oauth2_public",
         "outlook_public",
         {"username", "client_id", "authority_url", "sender_name", "email_address", "timeout"}},
        {"setup_smtp_outlook_oauth2_confidential",
         "outlook_confidential",
         {"username", "client_id", "authority_url", "secret", "sender_name", "email_address", "timeout"}},
        {"setup_imap_exchangelib",
         "exchangelib",
         {"server", "username", "password", "email_address", "service_endpoint", "oauth2", "no_verify",
          "timeout"}},
        {"setup_smtp_exchangelib",
         "exchangelib",
         {"server", "username", "password", "email_address", "service_endpoint", "sender_name", "oauth2",
          "no_verify", "timeout"}},
    };
    return SETUPS;
}

void MailSetup::operator()(EmailClient& client, ValueMap given) const
{
    for (const auto& [argument, value] : given)
        if (std::ranges::find(arguments, argument.as_text()) == arguments.end())
            throw TypeError(fmt::format("{}() has no argument '{}'", name, argument.as_text()));
    given["kind"] = kind;
    if (std::string_view(name).starts_with("setup_imap"))
        client.setup_imap(of_kind<IMAPConfig>(given, name));
    else
        client.setup_smtp(of_kind<SMTPConfig>(given, name));
}

}
