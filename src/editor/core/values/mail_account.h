#pragma once

#include "editor/core/script/term.h"
#include "editor/core/values/secret_store.h"

#include <QString>

#include <string>
#include <vector>

namespace tarvik::editor {

// An e-mail account of the vault has one half to read mail with and one to send it, each with a configuration
// of its own.
enum class MailHalf
{
    imap,
    smtp,
};

// The fields of a half that say who signs in, by its kind: "basic", "outlook_confidential", "exchangelib". An
// account may take those of one half for the other. Null for an unknown kind.
const std::vector<std::string>* sign_in_fields(const std::string& kind);

// The name of the entry, as it was typed or picked: 'work' in quotes, or work.
std::string normalize_vault_key(const std::string& typed);

// Those of which the half is set up. Reads all of the vault, which may take a moment.
std::vector<std::string> mail_accounts(const SecretStore& secrets, MailHalf half);

// What the user hears where the vault has none, or not this one.
QString no_mail_account(MailHalf half);
QString wrong_mail_account(const std::string& key, MailHalf half);

// Throws ValueError when the vault has no such account, or the account no such half.
void check_mail_account(const std::string& key, MailHalf half);

inline constexpr const char* MAIL_ACCOUNT_HINT = "mail_account"; // of a parameter: "imap" or "smtp"

// The runtime's configuration for it; scripts hold placeholders in the places of passwords. Where the vault
// has none, it names a server that does not exist.
Term mail_config(const std::string& key, MailHalf half);

}
