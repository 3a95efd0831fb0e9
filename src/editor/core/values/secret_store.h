#pragma once

#include "tarvik/base/secret.h"

#include <optional>
#include <string>

namespace tarvik::editor {

// Where values keep their secrets, so that no file holds them.
class SecretStore
{
public:
    virtual ~SecretStore() = default;
    virtual std::optional<Secret> secret(const std::string& key) const = 0;
    virtual void keep(const std::string& key, const Secret& secret) = 0; // throws when the secret is not kept
};

// What stands for a secret in a script: the key of an entry, or "account#imap.password" for a part of one
// that holds an account. Nothing when the vault has no such text.
std::optional<Secret> find_secret(const std::string& reference);

// The vault of the open project; null before one is open.
SecretStore* current_secrets();
void set_current_secrets(SecretStore* secrets);

}
