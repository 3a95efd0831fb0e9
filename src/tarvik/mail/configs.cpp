#include "tarvik/mail/configs.h"

namespace tarvik {

namespace {

using record_rules::always;

// Scripts keep passwords as Secrets. A record needs the text, and shows it nowhere.
void take_secret(Value& input, Problems&)
{
    if (input.is(Value::Kind::secret))
        input = Value(input.as_secret().plain_text());
}

Value scopes_of(const auto& config)
{
    ValueList scopes;
    for (const std::string& scope : config.scopes())
        scopes.emplace_back(scope);
    return scopes;
}

// StartTLS is on unless told otherwise, and "unencrypted" does tell.
void end_starttls(Value& input, Problems&)
{
    if (input.is_map() && input["unencrypted"] == Value(true) && !input.as_map().contains("starttls"))
        input.as_map().set("starttls", false);
}

void check_exclusive(bool first, bool second, const char* names, Problems& problems)
{
    if (first && second)
        problems.add(std::string(names) + " are mutually exclusive, select one");
}

}

// clang-format off
const RecordType& IMAPBaseConfig::record_type()
{
    static const RecordType type = RecordBuilder<IMAPBaseConfig>("IMAPBaseConfig")
        .fields(TARVIK_MEMBERS(IMAPBaseConfig, server, username)).required()
        .field("password", &IMAPBaseConfig::password).required().secret().convert(take_secret)
        .fields(TARVIK_MEMBERS(IMAPBaseConfig, initial_folder, no_verify, timeout));
    return type;
}

const RecordType& SMTPBaseConfig::record_type()
{
    static const RecordType type = RecordBuilder<SMTPBaseConfig>("SMTPBaseConfig")
        .fields(TARVIK_MEMBERS(SMTPBaseConfig, server, username)).required()
        .field("password", &SMTPBaseConfig::password).required().secret().convert(take_secret)
        .fields(TARVIK_MEMBERS(SMTPBaseConfig, sender_name, no_verify, timeout));
    return type;
}

const RecordType& IMAPBasicConfig::record_type()
{
    static const RecordType type = RecordBuilder<IMAPBasicConfig>("IMAPBasicConfig")
        .base<IMAPBaseConfig>()
        .field("kind", &IMAPBasicConfig::kind).check(always("basic"))
        .fields(TARVIK_MEMBERS(IMAPBasicConfig, port, starttls, oauth2, unencrypted, plain_login))
        .computed("verified_port", &IMAPBasicConfig::verified_port)
        .after([](IMAPBasicConfig& config, Problems& problems) {
            check_exclusive(config.starttls, config.unencrypted, "starttls and unencrypted", problems);
            check_exclusive(config.oauth2, config.plain_login, "oauth2 and plain_login", problems);
        });
    return type;
}

const RecordType& SMTPBasicConfig::record_type()
{
    static const RecordType type = RecordBuilder<SMTPBasicConfig>("SMTPBasicConfig")
        .base<SMTPBaseConfig>()
        .field("kind", &SMTPBasicConfig::kind).check(always("basic"))
        .fields(TARVIK_MEMBERS(SMTPBasicConfig, port, starttls, oauth2, unencrypted, email_address))
        .computed("verified_port", &SMTPBasicConfig::verified_port)
        .before(end_starttls)
        .after([](SMTPBasicConfig& config, Problems& problems) {
            check_exclusive(config.starttls, config.unencrypted, "starttls and unencrypted", problems);
        });
    return type;
}

const RecordType& OutlookPublicConfig::record_type()
{
    static const RecordType type = RecordBuilder<OutlookPublicConfig>("OutlookPublicConfig")
        .field("kind", &OutlookPublicConfig::kind).check(always("outlook_public"))
        .fields(TARVIK_MEMBERS(OutlookPublicConfig, username, client_id, authority_url)).required()
        .field("timeout", &OutlookPublicConfig::timeout);
    return type;
}

const RecordType& IMAPOutlookOAuth2PublicConfig::record_type()
{
    static const RecordType type = RecordBuilder<IMAPOutlookOAuth2PublicConfig>("IMAPOutlookOAuth2PublicConfig")
        .base<OutlookPublicConfig>()
        .field("shared_mailbox", &IMAPOutlookOAuth2PublicConfig::shared_mailbox).also("shared_username")
        .computed("scopes", scopes_of<IMAPOutlookOAuth2PublicConfig>);
    return type;
}

const RecordType& SMTPOutlookOAuth2PublicConfig::record_type()
{
    static const RecordType type = RecordBuilder<SMTPOutlookOAuth2PublicConfig>("SMTPOutlookOAuth2PublicConfig")
        .base<OutlookPublicConfig>()
        .fields(TARVIK_MEMBERS(SMTPOutlookOAuth2PublicConfig, sender_name, email_address))
        .computed("scopes", scopes_of<SMTPOutlookOAuth2PublicConfig>);
    return type;
}

const RecordType& IMAPOutlookOAuth2ConfidentialConfig::record_type()
{
    using Config = IMAPOutlookOAuth2ConfidentialConfig;
    static const RecordType type = RecordBuilder<Config>("IMAPOutlookOAuth2ConfidentialConfig")
        .field("kind", &Config::kind).check(always("outlook_confidential"))
        .fields(TARVIK_MEMBERS(Config, username, client_id, authority_url)).required()
        .field("secret", &Config::secret).required().secret().convert(take_secret)
        .field("timeout", &Config::timeout)
        .computed("scopes", scopes_of<Config>);
    return type;
}

const RecordType& SMTPOutlookOAuth2ConfidentialConfig::record_type()
{
    using Config = SMTPOutlookOAuth2ConfidentialConfig;
    static const RecordType type = RecordBuilder<Config>("SMTPOutlookOAuth2ConfidentialConfig")
        .base<IMAPOutlookOAuth2ConfidentialConfig>()
        .fields(TARVIK_MEMBERS(Config, sender_name, email_address));
    return type;
}

const RecordType& ExchangeOAuth2Base::record_type()
{
    static const RecordType type = RecordBuilder<ExchangeOAuth2Base>("ExchangeOAuth2Base")
        .field("client_id", &ExchangeOAuth2Base::client_id).required()
        .field("client_secret", &ExchangeOAuth2Base::client_secret).required().secret().convert(take_secret)
        .fields(TARVIK_MEMBERS(ExchangeOAuth2Base, tenant_id, identity))
        .field("access_token", &ExchangeOAuth2Base::access_token).secret();
    return type;
}

const RecordType& ExchangeOAuth2Config::record_type()
{
    static const RecordType type = RecordBuilder<ExchangeOAuth2Config>("ExchangeOAuth2Config")
        .base<ExchangeOAuth2Base>()
        .field("kind", &ExchangeOAuth2Config::kind).check(always("oauth2"));
    return type;
}

const RecordType& ExchangeOAuth2LegacyConfig::record_type()
{
    static const RecordType type = RecordBuilder<ExchangeOAuth2LegacyConfig>("ExchangeOAuth2LegacyConfig")
        .base<ExchangeOAuth2Base>()
        .field("kind", &ExchangeOAuth2LegacyConfig::kind).check(always("oauth2_legacy"))
        .field("username", &ExchangeOAuth2LegacyConfig::username).required()
        .field("password", &ExchangeOAuth2LegacyConfig::password).required().secret().convert(take_secret);
    return type;
}

const RecordType& ExchangeOAuth2AuthorizationCodeConfig::record_type()
{
    using Config = ExchangeOAuth2AuthorizationCodeConfig;
    static const RecordType type = RecordBuilder<Config>("ExchangeOAuth2AuthorizationCodeConfig")
        .base<ExchangeOAuth2Base>()
        .field("kind", &Config::kind).check(always("oauth2_authorization_code"))
        .field("authorization_code", &Config::authorization_code).secret().convert(take_secret);
    return type;
}

const RecordType& ExchangeO365InteractiveConfig::record_type()
{
    static const RecordType type = RecordBuilder<ExchangeO365InteractiveConfig>("ExchangeO365InteractiveConfig")
        .field("kind", &ExchangeO365InteractiveConfig::kind).check(always("o365_interactive"))
        .fields(TARVIK_MEMBERS(ExchangeO365InteractiveConfig, client_id, username)).required();
    return type;
}

const RecordType& IMAPExchangelibConfig::record_type()
{
    static const RecordType type = RecordBuilder<IMAPExchangelibConfig>("IMAPExchangelibConfig")
        .base<IMAPBaseConfig>()
        .field("kind", &IMAPExchangelibConfig::kind).check(always("exchangelib"))
        .field("email_address", &IMAPExchangelibConfig::email_address).required()
        .fields(TARVIK_MEMBERS(IMAPExchangelibConfig, service_endpoint, oauth2));
    return type;
}

const RecordType& SMTPExchangelibConfig::record_type()
{
    static const RecordType type = RecordBuilder<SMTPExchangelibConfig>("SMTPExchangelibConfig")
        .base<SMTPBaseConfig>()
        .field("kind", &SMTPExchangelibConfig::kind).check(always("exchangelib"))
        .field("email_address", &SMTPExchangelibConfig::email_address).required()
        .fields(TARVIK_MEMBERS(SMTPExchangelibConfig, service_endpoint, oauth2));
    return type;
}
// clang-format on

int IMAPBasicConfig::verified_port() const
{
    return port.value_or(0) ? *port : unencrypted ? 143 : 993;
}

int SMTPBasicConfig::verified_port() const
{
    return port.value_or(0) ? *port : unencrypted ? 25 : starttls ? 587 : 465;
}

std::vector<std::string> IMAPOutlookOAuth2PublicConfig::scopes() const
{
    std::vector<std::string> scopes{"Mail.ReadWrite"};
    if (!shared_mailbox.value_or("").empty())
        scopes.emplace_back("Mail.ReadWrite.Shared");
    return scopes;
}

std::vector<std::string> SMTPOutlookOAuth2PublicConfig::scopes() const
{
    std::vector<std::string> scopes{"Mail.Send"};
    if (!email_address.value_or("").empty())
        scopes.emplace_back("Mail.Send.Shared");
    return scopes;
}

std::vector<std::string> IMAPOutlookOAuth2ConfidentialConfig::scopes() const
{
    return {"https://graph.microsoft.com/.default"};
}

}
