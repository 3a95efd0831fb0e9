/*
 * Reads mail accounts from vault entries whose text is a JSON object with an "imap" and an "smtp"
 * half. mail_accounts and check_mail_account ask for a half with a known way to sign in, while
 * mail_config builds the config call and falls back to a placeholder server where it finds no such
 * half. The password or secret in use goes into that call as a reference to the vault.
 */
#include "editor/core/values/mail_account.h"

#include "editor/core/expression/string_literal.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

#include <algorithm>

namespace tarvik::editor {

namespace {

// How one signs in to a server.
struct Kind
{
    std::string name, config; // the class is IMAPBasicConfig or SMTPBasicConfig
    std::vector<std::string> sign_in;
    std::string secret;
};

const Kind* find_kind(const Value& half)
{
    // Static, since callers keep pointers to the rows.
    static const std::vector<Kind> kinds{
        {"basic", "BasicConfig", {"username", "password"}, "password"},
        {"outlook_confidential",
         "OutlookOAuth2ConfidentialConfig",
         {"username", "client_id", "authority_url", "secret"},
         "secret"},
        {"exchangelib", "ExchangelibConfig", {"username", "password", "email_address"}, "password"},
    };
    auto found =
        std::ranges::find_if(kinds, [&](const Kind& kind) { return half["kind"] == Value(kind.name); });
    return found == kinds.end() ? nullptr : &*found;
}

const Kind& kind_of(const Value& half)
{
    const Kind* kind = find_kind(half);
    // An unknown or missing kind counts as basic, so mail_config can go on where is_set_up would
    // refuse.
    return kind ? *kind : *find_kind(ValueMap{{"kind", "basic"}});
}

const char* name(MailHalf half)
{
    return half == MailHalf::imap ? "imap" : "smtp";
}

Value account(const SecretStore* secrets, const std::string& key)
{
    // Without a store, without the key or without valid JSON the account is null, which callers
    // take as "no account".
    auto entry = secrets ? secrets->secret(key) : std::nullopt;
    try {
        return entry ? parse_json(entry->plain_text()) : Value();
    } catch (const ValueError&) {
        return nullptr; // an ordinary secret
    }
}

Value account(const std::string& key)
{
    return account(current_secrets(), key);
}

bool has(const Value& account, MailHalf half)
{
    // A missing flag counts as on: {"imap": {...}} has a reader, but "has_imap": false switches it
    // off. An empty half does not count.
    const Value& enabled = account[half == MailHalf::imap ? "has_imap" : "has_smtp"];
    return (enabled.is_null() || enabled.truth()) && account[name(half)].truth();
}

bool is_set_up(const Value& account, MailHalf half)
{
    return has(account, half) && find_kind(account[name(half)]);
}

Term config_class(MailHalf half, const std::string& config)
{
    return imported("tarvik.actions.email", ascii_upper(name(half)) + config);
}

Term config_to_do(MailHalf half, const std::string& server)
{
    return config_class(half, "BasicConfig").call({{"server", server}, {"username", ""}, {"password", ""}});
}

}

const std::vector<std::string>* sign_in_fields(const std::string& kind)
{
    const Kind* found = find_kind(ValueMap{{"kind", kind}});
    return found ? &found->sign_in : nullptr;
}

std::string normalize_vault_key(const std::string& typed)
{
    // The key may be typed as a string literal, so "work" in quotes and plain work give the same
    // key. Text that is no literal is kept, trimmed.
    const QString key = QString::fromStdString(trim(typed));
    return text_of_literal(key).value_or(key).toStdString();
}

std::vector<std::string> mail_accounts(const SecretStore& secrets, MailHalf half)
{
    std::vector<std::string> found = secrets.export_keys();
    std::erase_if(found, [&](const std::string& key) { return !is_set_up(account(&secrets, key), half); });
    return found;
}

QString no_mail_account(MailHalf half)
{
    return half == MailHalf::imap
               ? T("MailAccount", "The vault has no account that reads e-mails. Add one there.")
               : T("MailAccount", "The vault has no account that sends e-mails. Add one there.");
}

QString wrong_mail_account(const std::string& key, MailHalf half)
{
    return fill(half == MailHalf::imap
                    ? T("MailAccount", "The vault has no account \"{}\" that reads e-mails.")
                    : T("MailAccount", "The vault has no account \"{}\" that sends e-mails."),
                {key});
}

void check_mail_account(const std::string& key, MailHalf half)
{
    // Asked first, because without a vault the lookup below would blame the account.
    if (!current_secrets())
        throw ValueError("Vault is not initialised — open a project before running.");
    if (!is_set_up(account(key), half))
        throw ValueError(wrong_mail_account(key, half).toStdString());
}

Term mail_config(const std::string& key, MailHalf half)
{
    const Value entry = account(key);
    // Covers a missing vault, an unknown key and an ordinary secret alike.
    if (!entry.is_map())
        return config_to_do(half, "TODO-vault-not-resolved");
    if (!has(entry, half))
        return config_to_do(half, std::string("TODO-vault-no-") + name(half));

    ValueMap fields = entry[name(half)].as_map();
    // Sending can borrow the reader's sign-in, but only while the account also has a reader.
    const bool signs_in_as_reader =
        half == MailHalf::smtp && has(entry, MailHalf::imap) && entry["same_credentials"].truth();
    const Value& signs_in = signs_in_as_reader ? entry["imap"] : entry[name(half)];
    const Kind& kind = kind_of(signs_in);
    // Just the sign-in fields are taken over; the server and the other settings stay those of the
    // "smtp" half.
    if (signs_in_as_reader)
        for (const std::string& field : kind.sign_in)
            if (const Value* value = signs_in.as_map().find(field))
                fields.set(field, *value);
    // The kind picks the class below and is not one of its arguments.
    fields.erase("kind");
    // After a change from basic to outlook_confidential, an old "password" would otherwise be
    // passed in clear beside the "secret".
    for (const char* secret : {"password", "secret"}) // one that may be left of another way to sign in
        if (secret != kind.secret)
            fields.erase(secret);

    // The key "work" with basic sign-in gives the reference "work#imap.password". A sender that
    // borrows the sign-in refers to "imap" too, as the password is stored there.
    std::vector<Term::Argument> arguments;
    for (const auto& [field, value] : fields)
        arguments.emplace_back(
            field.as_text(),
            field == Value(kind.secret)
                ? plain_vault_secret(
                      fmt::format("{}#{}.{}", key, signs_in_as_reader ? "imap" : name(half), kind.secret))
                : Term(value));
    // The half sets the prefix and the sign-in in use sets the rest: a sender that borrows from an
    // Outlook reader becomes SMTPOutlookOAuth2ConfidentialConfig.
    return config_class(half, kind.config).call(std::move(arguments));
}

}
