/*
 * Carries EWS operations to the server as SOAP over HTTP and gives back the response messages. An
 * operation is wrapped in an envelope once, then sent in one or more attempts; the kind of failure
 * and whether the operation changes something decide if another follows. Transport errors, faults
 * and busy answers become exceptions on the way, whereas a failure of a single message stays in
 * the result until checked() looks at it. Authentication is chosen at construction: OAuth2 tokens
 * if configured, otherwise the username and password given to the HTTP client.
 */
#include "tarvik/mail/ews/exchange_service.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/retry.h"
#include "tarvik/http/errors.h"
#include "tarvik/logging/retry_log.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// What matters is the initializer, which registers the error type when the program loads.
const bool REGISTERED = register_errors<ExchangeError>();

constexpr const char* BUSY = "ErrorServerBusy";

// Without a tenant the sign-in goes to "organizations", the shared Microsoft endpoint for work and
// school accounts.
IdentityAccount account_of(const std::string& username, const std::string& client_id,
                           const std::optional<std::string>& tenant_id, const char* scope)
{
    return {username,
            client_id,
            join_url(identity_root(), tenant_id.value_or("organizations")),
            {std::string("https://outlook.office365.com/") + scope},
            "exchange"};
}

// Empty if there is no token of this kind or it is not text.
std::string given_token(const ExchangeOAuth2Base& config, const char* kind) // that the script has already
{
    const Value* token = config.access_token ? config.access_token->find(kind) : nullptr;
    return token && token->is_text() ? token->as_text() : "";
}

// What renews the access token that the script has, or the grant that gives the first one.
UrlParameters renewing_grant(UrlParameters grant, const ExchangeOAuth2Base& config)
{
    // A refresh token goes before the configured grant, so a password or authorization code is
    // then not sent.
    if (std::string refresh = given_token(config, "refresh_token"); !refresh.empty())
        return {{"grant_type", "refresh_token"},
                {"refresh_token", refresh},
                {"client_secret", config.client_secret}};
    return grant;
}

// Visitor with one overload for each OAuth2 config. It holds a reference to the access data, so it
// must not outlive them; the constructor uses it only within one expression.
struct MakeAuthentication
{
    const ExchangeAccess& access;

    // The application signs in as itself, with its own secret. This is the one flow for which the
    // envelope names a mailbox to impersonate.
    std::shared_ptr<BaseAuthentication> operator()(const ExchangeOAuth2Config& config) const
    {
        return with_given_token(
            std::make_shared<ConfidentialAuth>(
                account_of(access.username, config.client_id, config.tenant_id, ".default"),
                config.client_secret),
            config);
    }
    std::shared_ptr<BaseAuthentication> operator()(const ExchangeOAuth2LegacyConfig& config) const
    {
        return granted("password", config,
                       {{"grant_type", "password"},
                        {"username", config.username},
                        {"password", config.password},
                        {"client_secret", config.client_secret}});
    }
    std::shared_ptr<BaseAuthentication> operator()(const ExchangeOAuth2AuthorizationCodeConfig& config) const
    {
        return granted("code", config,
                       {{"grant_type", "authorization_code"},
                        {"code", config.authorization_code.value_or("")},
                        {"client_secret", config.client_secret}});
    }
    // Takes the user from its own config rather than from the access data, and does not start from
    // a token given by the script.
    std::shared_ptr<BaseAuthentication> operator()(const ExchangeO365InteractiveConfig& config) const
    {
        return std::make_shared<PublicAuth>(
            account_of(config.username, config.client_id, {}, "EWS.AccessAsUser.All"), "");
    }

private:
    std::shared_ptr<BaseAuthentication> granted(const char* flow, const ExchangeOAuth2Base& config,
                                                UrlParameters grant) const
    {
        return with_given_token(
            std::make_shared<GrantedAuth>(
                flow, account_of(access.username, config.client_id, config.tenant_id, "EWS.AccessAsUser.All"),
                renewing_grant(std::move(grant), config)),
            config);
    }
    static std::shared_ptr<BaseAuthentication>
    with_given_token(std::shared_ptr<BaseAuthentication> authentication, const ExchangeOAuth2Base& config)
    {
        authentication->begin_with(given_token(config, "access_token"));
        return authentication;
    }
};

bool is_busy(const std::exception& error)
{
    auto* refused = dynamic_cast<const ExchangeError*>(&error);
    return refused && refused->code() == BUSY;
}

// Not a password that the server does not take: another attempt might lock the account.
bool may_pass(const std::exception& error)
{
    auto* refused = dynamic_cast<const HttpStatusError*>(&error);
    return is_busy(error) ||
           (refused ? refused->response().status >= 500 : dynamic_cast<const HttpError*>(&error) != nullptr);
}

// Retry rule for changes. Stricter than may_pass: after a broken answer or a status of 500 the
// change may have been made, and repeating it could send a mail twice.
bool did_nothing(const std::exception& error)
{
    return is_busy(error) || dynamic_cast<const HttpUnreachableError*>(&error);
}

// Waits of 1, 2, 4, 8... seconds that are together no longer than the limit.
int attempts_within(int seconds)
{
    int attempts = 1;
    for (int total = 1, wait = 1; total <= seconds; total += wait *= 2)
        ++attempts;
    return attempts;
}

}

// The parameter is moved into the member first, so the message has to use code_.
ExchangeError::ExchangeError(std::string code, const std::string& text) : code_(std::move(code))
{
    set_message(fmt::format("The Exchange server refused: {} ({})", text, code_));
}

// The HTTP client is set up from authentication_, which must therefore be declared before http_.
// With OAuth2 the username and password are withheld from it.
ExchangeService::ExchangeService(const ExchangeAccess& access)
    : url_(access.service_endpoint ? access.server
                                   : fmt::format("https://{}/EWS/Exchange.asmx", access.server)),
      email_address_(access.email_address), timeout_(access.timeout),
      authentication_(access.oauth2 ? std::visit(MakeAuthentication{access}, *access.oauth2) : nullptr),
      impersonates_(access.oauth2 && std::holds_alternative<ExchangeOAuth2Config>(*access.oauth2)),
      http_(
          {.inactivity = static_cast<double>(access.timeout)},
          {authentication_ ? "" : access.username, authentication_ ? "" : access.password, access.no_verify})
{
}

// Binds the prefixes t and m that the operations use. An application token belongs to no mailbox,
// so in that case the header says for whom it acts.
std::string ExchangeService::envelope(const std::string& operation) const
{
    std::string impersonation =
        impersonates_ ? fmt::format("<t:ExchangeImpersonation><t:ConnectingSID><t:PrimarySmtpAddress>{}"
                                    "</t:PrimarySmtpAddress></t:ConnectingSID></t:ExchangeImpersonation>",
                                    xml_text(email_address_))
                      : "";
    return fmt::format(R"(<?xml version="1.0" encoding="utf-8"?>)"
                       R"(<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/")"
                       R"( xmlns:t="http://schemas.microsoft.com/exchange/services/2006/types")"
                       R"( xmlns:m="http://schemas.microsoft.com/exchange/services/2006/messages">)"
                       R"(<s:Header><t:RequestServerVersion Version="Exchange2013"/>{}</s:Header>)"
                       R"(<s:Body>{}</s:Body></s:Envelope>)",
                       impersonation, operation);
}

std::vector<XmlElement> ExchangeService::read(const std::string& operation)
{
    return ask(operation, false);
}

std::vector<XmlElement> ExchangeService::change(const std::string& operation)
{
    return ask(operation, true);
}

std::vector<XmlElement> ExchangeService::ask(const std::string& operation, bool changes_something)
{
    std::string text = envelope(operation);
    // The envelope is the same for all attempts, but the token is asked for anew in each.
    return retry({.attempts = attempts_within(timeout_),
                  .wait = doubling_wait(1, timeout_),
                  .again = changes_something ? did_nothing : may_pass,
                  .on_failure = log_retries("modules.email.exchange.retry")},
                 [&] { return attempt(text, changes_something); });
}

std::vector<XmlElement> ExchangeService::attempt(const std::string& envelope, bool changes_something)
{
    HttpRequest request{.method = "POST",
                        .url = url_,
                        .headers = {{"Content-Type", "text/xml; charset=utf-8"}},
                        .body = envelope,
                        .only_once = changes_something};
    // Sets the header on every call, so the second sending below carries the renewed token.
    auto send = [&] {
        if (authentication_)
            request.headers["Authorization"] = "Bearer " + authentication_->token();
        return http_.send(request);
    };
    HttpResponse response = send();
    // A token may have been withdrawn or run out early, so it is renewed once. A second 401 falls
    // through to the throw below, which neither retry rule repeats.
    if (response.status == 401 && authentication_) {
        authentication_->refresh_token();
        response = send();
    }
    // An error status alone is not final: SOAP faults come with status 500 and an XML body that
    // holds the real reason. Only a body without any markup is given up here.
    if (!response.ok() && response.body.find("<") == std::string::npos)
        throw HttpStatusError(std::move(response));
    if (response.status == 401 || response.status == 403 || response.status == 404)
        throw HttpStatusError(std::move(response));

    XmlElement answer = parse_xml(response.body);
    // Faults concern the request as a whole. The code is kept, so a busy server is recognised by
    // the retry rules in this form too.
    if (auto fault = answer.find("Fault"))
        throw ExchangeError(fault->text_of("ResponseCode"), fault->text_of("faultstring"));
    auto messages = answer.find("ResponseMessages");
    if (!messages)
        throw HttpStatusError(std::move(response));
    // One busy message fails the whole answer, so that the request is retried instead of the item
    // being reported as failed.
    for (const XmlElement& message : messages->children())
        if (message.text_of("ResponseCode") == BUSY)
            throw ExchangeError(BUSY, "it is busy");
    return messages->children();
}

// Warnings pass; only the class "Error" throws. The result is the argument itself, so it must not
// be kept when a temporary was passed in.
const std::vector<XmlElement>& ExchangeService::checked(const std::vector<XmlElement>& messages)
{
    for (const XmlElement& message : messages)
        if (message.attribute("ResponseClass") == "Error")
            throw ExchangeError(message.text_of("ResponseCode"), message.text_of("MessageText"));
    return messages;
}

}
