#pragma once

#include "editor/core/values/secret_store.h"
#include "tarvik/passwords/credential_store.h"
#include "tarvik/record/value.h"

#include <filesystem>
#include <functional>
#include <set>
#include <vector>

namespace tarvik::editor {

inline const std::string GLOBAL_VAULT = "tarvik";
inline const std::string PLAIN_ENTRY = "string";
inline const std::string EMAIL_ACCOUNT_ENTRY = "email_account";

// Whether an entry can be called so: not as what the vault keeps for itself, and without a comma.
bool is_vault_key(const std::string& key);

// The secrets of one project, in the desktop's own store: passwords, hidden texts, whole mail accounts.
// Nothing is kept in memory or in files.
class VaultManager final : public SecretStore
{
public:
    VaultManager(std::shared_ptr<CredentialStore> store, std::string service_name);
    // That of a scenario. Of the keys that it uses, those that only the global vault has are copied, and
    // hidden texts from wherever they are.
    static std::shared_ptr<VaultManager> load(std::shared_ptr<CredentialStore> store,
                                              const std::string& scenario_id,
                                              const std::set<std::string>& required_keys = {});

    bool exists(const std::string& key) const; // also one without a value
    std::optional<Secret> get_secret(const std::string& key) const;
    std::string get_entry_type(const std::string& key) const;
    std::pair<std::string, Value> get_typed(const std::string& key) const; // a null value where there is none
    // An empty value keeps the one that is there. Throws ValueError for a key that no entry can have.
    void set_secret(const std::string& key, const std::string& value, const std::string& type = PLAIN_ENTRY);
    void delete_secret(const std::string& key);
    void rename(const std::string& key, const std::string& new_key); // the secret is always under one of them

    std::vector<std::string> export_keys() const override;
    std::vector<std::string> get_keys_by_type(const std::string& type) const;

    void copy_to(VaultManager& other) const; // hidden texts too

    // A file that only the passphrase opens. `ask_passphrase` is called for such a file; the result are the
    // keys that are new.
    void export_to_file(const std::string& scenario_id, const std::filesystem::path& file,
                        const std::string& passphrase) const;
    std::vector<std::string> import_from_file(const std::filesystem::path& file,
                                              const std::function<std::string()>& ask_passphrase);

    // Hidden texts come along from other projects of this machine, with pasted blocks and imported scenarios.
    std::optional<Secret> secret(const std::string& key) const override;
    void keep(const std::string& key, const Secret& secret) override { set_secret(key, secret.plain_text()); }

private:
    std::set<std::string> all_keys() const;
    void set_keys(const std::set<std::string>& keys);

    const std::shared_ptr<CredentialStore> store_;
    const std::string service_;
};

}
