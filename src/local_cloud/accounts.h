#pragma once

#include "tarvik/base/date_time.h"
#include "tarvik/base/secret.h"
#include "tarvik/record/record.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>

namespace tarvik::local_cloud {

using tarvik::operator==;

struct Account
{
    std::string client_id;
    Secret api_key;
    std::string email; // of the profile; the client id at this machine when it is not given
    std::optional<std::string> role;
    std::vector<std::string> scopes;
    int connection_limit = 1;

    static const RecordType& record_type();
};

struct Configuration
{
    std::vector<Account> accounts;
    int token_life = 3600;                         // seconds
    std::optional<std::filesystem::path> invoices; // a folder with answers for known PDF files

    static const RecordType& record_type();
};

// From a YAML file, or without one a single account from the environment variables TARVIK_CLOUD_CLIENT_ID and
// TARVIK_CLOUD_API_KEY. Keys are taken from neither the command line nor the program. Throws ValueError when
// there is no account.
Configuration load_configuration(const std::optional<std::filesystem::path>& file);

struct Token
{
    std::string access_token;
    DateTime expiration;
};

// Who may use the cloud, and the tokens they hold. Any thread may ask.
class Accounts
{
public:
    explicit Accounts(Configuration configuration) : configuration_(std::move(configuration)) {}

    std::optional<Token> sign_in(const std::string& client_id, const std::string& api_key);
    const Account* holder(const std::string& access_token); // null when it is unknown or has expired

private:
    struct Issued
    {
        const Account* account;
        DateTime expiration;
    };

    const Configuration configuration_;
    std::mutex mutex_;
    std::map<std::string, Issued> tokens_;
};

}
