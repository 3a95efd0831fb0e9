#pragma once

#include "tarvik/base/secret.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

// Where values keep their secrets, so that no file holds them.
class SecretStore
{
public:
    virtual ~SecretStore() = default;
    virtual std::optional<Secret> secret(const std::string& key) const = 0;
    // Sorted, without those of hidden texts.
    virtual std::vector<std::string> export_keys() const { return {}; }
    virtual void keep(const std::string& key, const Secret& secret) = 0; // throws when the secret is not kept
};

// What stands for a secret in a script: the key of an entry, or "account#imap.password" for a part of one
// that holds an account. Nothing when the vault has no such text.
std::optional<Secret> find_secret(const std::string& reference);
Secret needed_secret(const std::string& reference); // throws ValueError when there is none

// The vault of the open project; null before one is open.
SecretStore* current_secrets();
void set_current_secrets(SecretStore* secrets);

// Takes the place of that vault for this thread, while it reads a project that isn't open yet: what that
// project holds in the clear belongs into a vault of its own.
class NewSecrets final : public SecretStore
{
public:
    NewSecrets();
    ~NewSecrets() override;
    NewSecrets(const NewSecrets&) = delete;
    NewSecrets& operator=(const NewSecrets&) = delete;

    const std::map<std::string, Secret>& all() const { return secrets_; }

    std::optional<Secret> secret(const std::string& key) const override;
    void keep(const std::string& key, const Secret& secret) override { secrets_.emplace(key, secret); }

private:
    SecretStore* const former_;
    std::map<std::string, Secret> secrets_;
};

}
