#pragma once

#include "tarvik/http/http_client.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/record/record.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// Signing in to Microsoft's identity platform.
namespace tarvik {

// Where it answers, for accounts that name no place of their own. Tests set a server of theirs.
const std::string& identity_root();
void set_identity_root(std::string url);

struct CachedToken
{
    std::string scopes; // "Mail.ReadWrite Mail.Send"
    std::string access_token;
    std::int64_t expires_at = 0; // seconds since 1970

    static const RecordType& record_type();
};

// What one application holds for one account.
struct CachedAccount
{
    std::string username, client_id, authority_url;
    std::string refresh_token; // what a person's sign-in leaves, for new access tokens
    std::vector<CachedToken> tokens;

    static const RecordType& record_type();
};

struct TokenCache
{
    std::vector<CachedAccount> accounts;

    static const RecordType& record_type();
};

struct IdentityAccount
{
    std::string username, client_id, authority_url;
    std::vector<std::string> scopes;
    std::string application_name; // stands in the names of the logger and of the file with the tokens
};

class BaseAuthentication
{
public:
    virtual ~BaseAuthentication() = default;

    // The parts of the Graph path of the mailbox's owner.
    virtual std::vector<std::string> base_path() const = 0;

    const std::string& token();                                       // of now, fetched when there is none
    void refresh_token();                                             // for one that the server did not take
    void begin_with(std::string token) { token_ = std::move(token); } // that somebody else has fetched

protected:
    // The flow stands in the name of the file with the tokens, which lives in the home folder of the runtime.
    BaseAuthentication(const char* flow, IdentityAccount account);

    // The parameters of a request for a token that needs nobody; nothing where there is none.
    virtual std::optional<UrlParameters> silent_grant(const CachedAccount& cached) const = 0;
    virtual Value sign_in() = 0; // the answer with the tokens

    Value ask(const char* endpoint, UrlParameters parameters); // also gives the reasons for a refusal
    std::string scope_text() const;
    const IdentityAccount& account() const { return account_; }
    const TarvikLoggerAdapter& logger() const;

private:
    std::string acquire_access_token(bool may_be_cached);
    void remember(const Value& answer);
    CachedAccount& cached(const std::string& username);
    void load();
    void save() const;

    const IdentityAccount account_;
    const std::filesystem::path token_path_;
    HttpClient http_;
    TokenCache cache_;
    std::string token_;
    mutable std::optional<TarvikLoggerAdapter> logger_;
};

// Signs in with what it was given: a secret, a password or a code.
class GrantedAuth : public BaseAuthentication
{
public:
    GrantedAuth(const char* flow, IdentityAccount account, UrlParameters grant);
    std::vector<std::string> base_path() const override { return {"users", account().username}; }

private:
    std::optional<UrlParameters> silent_grant(const CachedAccount& cached) const override;
    Value sign_in() override;

    const UrlParameters grant_;
};

// An application signs in by itself.
class ConfidentialAuth final : public GrantedAuth
{
public:
    ConfidentialAuth(IdentityAccount account, const std::string& secret)
        : GrantedAuth("confidential", std::move(account),
                      {{"grant_type", "client_credentials"}, {"client_secret", secret}})
    {
    }
};

// A person signs in once, on any device, with a code that the log shows.
class PublicAuth final : public BaseAuthentication
{
public:
    // The alias is a shared mailbox, or another address to send as.
    PublicAuth(IdentityAccount account, std::string alias);
    std::vector<std::string> base_path() const override;

private:
    std::optional<UrlParameters> silent_grant(const CachedAccount& cached) const override;
    Value sign_in() override;

    const std::string alias_;
};

}
