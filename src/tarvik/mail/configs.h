#pragma once

#include "tarvik/record/one_of_kind.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// A mail account is one record to read with and one to send with, of the kind that its server understands.
namespace tarvik {

struct IMAPBaseConfig
{
    std::string server, username, password;
    std::string initial_folder = "INBOX";
    bool no_verify = false; // trusts any certificate
    int timeout = 120;      // seconds

    static const RecordType& record_type();
};

struct SMTPBaseConfig
{
    std::string server, username, password;
    std::optional<std::string> sender_name; // stands before the address of the sender
    bool no_verify = false;
    int timeout = 120;

    static const RecordType& record_type();
};

struct IMAPBasicConfig : IMAPBaseConfig
{
    std::string kind = "basic";
    std::optional<int> port;
    bool starttls = false;
    bool oauth2 = false; // the password is an access token
    bool unencrypted = false;
    bool plain_login = false; // for names and passwords in any script

    int verified_port() const;

    static const RecordType& record_type();
};

struct SMTPBasicConfig : SMTPBaseConfig
{
    std::string kind = "basic";
    std::optional<int> port;
    bool starttls = true;
    bool oauth2 = false;
    bool unencrypted = false;
    std::optional<std::string> email_address; // to send as

    int verified_port() const;

    static const RecordType& record_type();
};

// A person signs in once, with a code that the log shows.
struct OutlookPublicConfig
{
    std::string kind = "outlook_public";
    std::string username, client_id, authority_url;
    int timeout = 120;

    static const RecordType& record_type();
};

struct IMAPOutlookOAuth2PublicConfig : OutlookPublicConfig
{
    std::optional<std::string> shared_mailbox;

    std::vector<std::string> scopes() const;

    static const RecordType& record_type();
};

struct SMTPOutlookOAuth2PublicConfig : OutlookPublicConfig
{
    std::optional<std::string> sender_name, email_address;

    std::vector<std::string> scopes() const;

    static const RecordType& record_type();
};

// An application signs in with a secret of its own.
struct IMAPOutlookOAuth2ConfidentialConfig
{
    std::string kind = "outlook_confidential";
    std::string username, client_id, authority_url, secret;
    int timeout = 120;

    std::vector<std::string> scopes() const;

    static const RecordType& record_type();
};

struct SMTPOutlookOAuth2ConfidentialConfig : IMAPOutlookOAuth2ConfidentialConfig
{
    std::optional<std::string> sender_name, email_address;

    static const RecordType& record_type();
};

// How an application signs in to an Exchange server.
struct ExchangeOAuth2Base
{
    std::string client_id, client_secret;
    std::optional<std::string> tenant_id;
    Value identity;
    std::optional<ValueMap> access_token;

    static const RecordType& record_type();
};

struct ExchangeOAuth2Config : ExchangeOAuth2Base
{
    std::string kind = "oauth2";

    static const RecordType& record_type();
};

struct ExchangeOAuth2LegacyConfig : ExchangeOAuth2Base
{
    std::string kind = "oauth2_legacy";
    std::string username, password;

    static const RecordType& record_type();
};

struct ExchangeOAuth2AuthorizationCodeConfig : ExchangeOAuth2Base
{
    std::string kind = "oauth2_authorization_code";
    std::optional<std::string> authorization_code;

    static const RecordType& record_type();
};

struct ExchangeO365InteractiveConfig
{
    std::string kind = "o365_interactive";
    std::string client_id, username;

    static const RecordType& record_type();
};

using ExchangeOAuth2 = OneOfKind<ExchangeOAuth2Config, ExchangeOAuth2LegacyConfig,
                                 ExchangeOAuth2AuthorizationCodeConfig, ExchangeO365InteractiveConfig>;

struct IMAPExchangelibConfig : IMAPBaseConfig
{
    std::string kind = "exchangelib";
    std::string email_address;     // of the mailbox
    bool service_endpoint = false; // the server is given as a whole address
    std::optional<ExchangeOAuth2> oauth2;

    static const RecordType& record_type();
};

struct SMTPExchangelibConfig : SMTPBaseConfig
{
    std::string kind = "exchangelib";
    std::string email_address;
    bool service_endpoint = false;
    std::optional<ExchangeOAuth2> oauth2;

    static const RecordType& record_type();
};

using IMAPConfig = OneOfKind<IMAPBasicConfig, IMAPOutlookOAuth2PublicConfig,
                             IMAPOutlookOAuth2ConfidentialConfig, IMAPExchangelibConfig>;
using SMTPConfig = OneOfKind<SMTPBasicConfig, SMTPOutlookOAuth2PublicConfig,
                             SMTPOutlookOAuth2ConfidentialConfig, SMTPExchangelibConfig>;

}
