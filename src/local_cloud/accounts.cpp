/*
 * Loads the accounts of the local cloud from a YAML file or the environment and issues tokens that
 * expire. sign_in compares a client id and key with the configured accounts and remembers a new
 * token, and holder finds the account for that token as long as it is valid. Tokens live only in
 * memory, behind a mutex, and point into the configuration, so its list of accounts must not
 * change while they are in use.
 */
#include "local_cloud/accounts.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/record/yaml.h"

#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

constexpr std::size_t TOKEN_BYTES = 32;

// A variable that is not set and one that is empty give the same result, which load_configuration
// relies on.
std::string variable(const char* name)
{
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Compares digests, so that the time it takes tells nothing of the key.
bool same_secret(const std::string& a, const std::string& b)
{
    // Drawn once for the process. It serves only to compare, so it need not be kept anywhere.
    static const std::vector<std::uint8_t> key = random_bytes(TOKEN_BYTES);
    return hmac_sha256(key, a) == hmac_sha256(key, b);
}

}

const RecordType& Account::record_type()
{
    // Built at the first call and shared from then on. What follows a field in the chain refines
    // that field.
    static const RecordType type = RecordBuilder<Account>("Account")
                                       .field("client_id", &Account::client_id)
                                       .required()
                                       .length(1)
                                       .field("api_key", &Account::api_key)
                                       .required()
                                       .secret()
                                       .fields(TARVIK_MEMBERS(Account, email, role, scopes, connection_limit))
                                       .refuse_unknown();
    return type;
}

const RecordType& Configuration::record_type()
{
    static const RecordType type = RecordBuilder<Configuration>("Configuration")
                                       .field("accounts", &Configuration::accounts)
                                       .required()
                                       .length(1)
                                       .field("token_life", &Configuration::token_life)
                                       .more_than(0)
                                       .field("invoices", &Configuration::invoices)
                                       .refuse_unknown();
    return type;
}

Configuration load_configuration(const std::optional<std::filesystem::path>& file)
{
    // A given file wins, and the environment is then not looked at, not even for parts that the
    // file leaves out.
    if (file)
        return from_value<Configuration>(parse_yaml(read_file(*file)), file->string());
    Account account{.client_id = variable("TARVIK_CLOUD_CLIENT_ID"),
                    .api_key = Secret(variable("TARVIK_CLOUD_API_KEY"))};
    // Both variables are needed; one alone is refused like none.
    if (account.client_id.empty() || !account.api_key)
        throw ValueError("The local cloud has no account that could sign in. Set the environment variables "
                         "TARVIK_CLOUD_CLIENT_ID and TARVIK_CLOUD_API_KEY, or give a file with accounts: "
                         "--configuration FILE.");
    // The other settings keep their defaults.
    return {.accounts = {account}};
}

std::optional<Token> Accounts::sign_in(const std::string& client_id, const std::string& api_key)
{
    for (const Account& account : configuration_.accounts) {
        // A wrong key only moves on to the next account, so two entries may share a client id and
        // differ in their keys.
        if (account.client_id != client_id || !same_secret(account.api_key.plain_text(), api_key))
            continue;
        DateTime now = DateTime::now_utc();
        // With a token_life of 3600 the token ends one hour after `now`.
        Token token{to_url_safe_base64(random_bytes(TOKEN_BYTES)),
                    now + Duration(std::chrono::seconds(configuration_.token_life))};
        std::lock_guard lock(mutex_);
        // Each successful sign-in clears out the expired tokens, so they do not pile up while the
        // server runs.
        std::erase_if(tokens_, [&](const auto& issued) { return issued.second.expiration < now; });
        // Points to the account inside configuration_, not to a copy.
        tokens_[token.access_token] = {&account, token.expiration};
        return token;
    }
    return {};
}

const Account* Accounts::holder(const std::string& access_token)
{
    std::lock_guard lock(mutex_);
    auto issued = tokens_.find(access_token);
    // A token is no longer valid at the very moment of its expiration. Unknown and expired ones
    // both give null, and the lookup removes neither.
    return issued != tokens_.end() && DateTime::now_utc() < issued->second.expiration ? issued->second.account
                                                                                      : nullptr;
}

}
