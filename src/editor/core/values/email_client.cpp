/*
 * Offers six ways to sign in to a mail server and turns the chosen one into a call that sets up an
 * EmailClient. The table in kinds() drives this: a row joins a label, the required fields and a
 * FieldsType whose fields become the arguments of the setup call. email_client_parameter lists the
 * rows as choices, and verify_credentials finds the row again by the address of its type.
 */
#include "editor/core/values/email_client.h"

#include "editor/core/values/fields_type.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

#include <algorithm>
#include <span>

namespace tarvik::editor {

namespace {

// The runtime takes passwords as texts.
Term plain_text(const ParameterValue& value)
{
    // A vault secret is rebuilt from its key as a plain one, and a variable is wrapped in str(),
    // as it may hold something other than text. Other terms stay as they are.
    const Term term = value.term();
    if (auto* secret = std::get_if<terms::VaultSecret>(&term.kind()))
        return plain_vault_secret(secret->key);
    return values::is_variable(value) ? source("str").call({term}) : term;
}

// A client with one side set up; the fields are the arguments.
FieldsType::ToTerm client(const char* setup)
{
    // The lambda keeps the bare pointer, so setup must outlive the type; the table passes string
    // literals.
    return [setup](const ParameterValue& value) {
        std::vector<Term::Argument> arguments;
        // Fields that are null are passed too, unlike in fields_given. The name "address" belongs
        // to the Exchange forms, and the setup call knows it as "email_address".
        for (const Parameter& field : value.type().fields())
            arguments.emplace_back(field.name == "address" ? "email_address" : field.name,
                                   field.hints.contains("can_be_secret") ? plain_text(value[field.name])
                                                                         : value[field.name].term());
        // For basic IMAP this reads EmailClient().setup_imap_basic_auth(server=..., username=...,
        // and so on).
        return imported("tarvik.modules.email", "EmailClient")
            .call()
            .member(setup)
            .call(std::move(arguments));
    };
}

// clang-format off
ParameterTable text(const char* name, const char* label, const std::string& example = {})
{
    // Gives a table of one row, so callers can refine that row before they add it to a larger
    // table. Each such field also takes a variable.
    ParameterTable table = ParameterTable().add(name, label, values::text()).variable();
    return example.empty() ? table : table.placeholder("Example: " + example);
}

ParameterTable secret(const char* name, const char* label)
{
    return text(name, label).secret();
}

ParameterTable flag(const char* name, const char* label, bool is_set = false)
{
    return ParameterTable().add(name, label, values::boolean()).by_default(is_set);
}

ParameterTable port(int usual)
{
    return ParameterTable().add("port", "Port", values::integer()).by_default(usual);
}

ParameterTable imap_basic()
{
    return text("server", "Server", "imap.example.com").add(text("username", "Username")).add(secret("password", "Password"))
        .add(port(993)).add(flag("starttls", "StartTLS", true)).add(flag("oauth2", "OAuth2"))
        .add(flag("no_verify", "No Verify")).add(flag("unencrypted", "Unencrypted")).add(flag("plain_login", "Plain Login"));
}

ParameterTable smtp_basic()
{
    return text("username", "Username").add(secret("password", "Password")).add(text("server", "Server", "smtp.example.com"))
        .add(port(25)).add(flag("starttls", "StartTLS", true))
        .add(text("sender_name", "Sender Name").by_default(nullptr).optional())
        .add(text("email_address", "Send from email").by_default(nullptr).optional()
            .placeholder("Use this if you want to send email from a shared mailbox."))
        .add(flag("oauth2", "OAuth2")).add(flag("no_verify", "No Verify")).add(flag("unencrypted", "Unencrypted"));
}

ParameterTable outlook()
{
    return text("username", "Username", "ann@example.com")
        .add(text("client_id", "Client ID", "01234567-89ab-cdef-0123-456789abcdef"))
        .add(text("authority_url", "Authority URL", "https://login.microsoftonline.com/common"))
        .add(secret("secret", "Secret"));
}

ParameterTable exchange(const char* server)
{
    // The server passed in is merely the example in the placeholder; it is not a default.
    return text("server", "Email server", server).add(text("address", "Email address", "ann@example.com"))
        .add(text("username", "Username", "COMPANY\\ann")).add(secret("password", "Password"))
        .add(flag("service_endpoint", "Treat \"Email server\" as a service endpoint"))
        .add(flag("no_verify", "Disable SSL verification"));
}

// The address of type identifies the row, so rows must not be copied or moved once parameters
// point to them.
struct Kind
{
    const char* label;
    std::vector<std::string> required; // in the order in which the user hears of them
    FieldsType type;
};

std::span<const Kind> kinds()
{
    // Shared by the SMTP and IMAP rows. The names must match those in the field tables, or the
    // lookups in verify_credentials find nothing.
    static const std::vector<std::string> OUTLOOK{"username", "client_id", "secret", "authority_url"},
        EXCHANGE{"username", "password", "address", "server"};
    // Static, because the choices hold pointers into this array for as long as the program runs.
    // Its order is the order of the choices.
    static const Kind kinds[]{
        {"[SMTP] Basic Auth", {"username", "password", "server"}, FieldsType("common", "SMTPBasicAuthValue", smtp_basic(), client("setup_smtp_basic_auth"))},
        {"[SMTP] Outlook OAuth2", OUTLOOK, FieldsType("common", "SMTPOAuth2Value", outlook(), client("setup_smtp_outlook_oauth2_confidential"))},
        {"[SMTP] Exchange", EXCHANGE, FieldsType("common", "SMTPExchangeValue", exchange("exchange.example.com"), client("setup_smtp_exchangelib"))},
        {"[IMAP] Basic Auth", {"server", "username", "password"}, FieldsType("common", "IMAPBasicAuthValue", imap_basic(), client("setup_imap_basic_auth"))},
        {"[IMAP] Outlook OAuth2", OUTLOOK, FieldsType("common", "IMAPOAuth2Value", outlook(), client("setup_imap_outlook_oauth2_confidential"))},
        {"[IMAP] Exchange", EXCHANGE, FieldsType("common", "IMAPExchangeValue", exchange("imap.example.com"), client("setup_imap_exchangelib"))},
    };
    return kinds;
}
// clang-format on

}

Parameter email_client_parameter(std::string name, std::string label)
{
    Parameter parameter{.name = std::move(name), .label = std::move(label)};
    for (const Kind& kind : kinds())
        parameter.choices.push_back({.label = kind.label, .type = &kind.type});
    return parameter;
}

void verify_credentials(const ParameterValue& client,
                        const std::function<bool(const ParameterValue&)>& is_blank)
{
    // Compares addresses, so a client whose type is not one of the rows gets the first error
    // below.
    auto kind = std::ranges::find(kinds(), &client.type(), [](const Kind& kind) { return &kind.type; });
    if (kind == kinds().end())
        throw ValueError("Email client type is not set.");
    // Stops at the first blank field. With basic IMAP, a server but neither username nor password,
    // the user reads "Username cannot be empty".
    for (const std::string& field : kind->required)
        if (is_blank(client[field]))
            throw ValueError(kind->type.fields().find(field)->label + " cannot be empty");
}

}
