/*
 * Keeps named secrets in the credential store, under one service name for each vault, and moves
 * them between vaults and files. An entry is spread over up to three places: its value under the
 * key, its type under the key with TYPE_PREFIX, and its name in the list under MANIFEST.
 * set_secret and delete_secret keep these in step, so other methods change the vault through them.
 * load fills a scenario's vault with required entries that it lacks.
 */
#include "editor/core/vault/vault_manager.h"

#include "editor/core/values/primitive.h"
#include "editor/core/vault/protected_text.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

namespace tarvik::editor {

namespace {

const std::string MANIFEST = "__tarvik_vault_keys__", TYPE_PREFIX = "__tarvik_vault_type__:";

bool is_hidden_text(const std::string& key)
{
    return key.starts_with(values::HIDDEN_TEXT_KEY);
}

void check_key(const std::string& key)
{
    if (!is_vault_key(key))
        throw ValueError("An entry of the vault can't be called '" + key + "'.");
}

}

// The manifest joins its keys with commas, so a key "a,b" would come back as "a" and "b". The
// other names refused are those under which the vault keeps its own entries.
bool is_vault_key(const std::string& key)
{
    return !key.empty() && key != MANIFEST && !key.starts_with(TYPE_PREFIX) && key.find(',') == key.npos;
}

VaultManager::VaultManager(std::shared_ptr<CredentialStore> store, std::string service_name)
    : store_(std::move(store)), service_(std::move(service_name))
{
}

std::shared_ptr<VaultManager> VaultManager::load(std::shared_ptr<CredentialStore> store,
                                                 const std::string& scenario_id,
                                                 const std::set<std::string>& required_keys)
{
    auto vault = std::make_shared<VaultManager>(store, GLOBAL_VAULT + ":" + scenario_id);
    const VaultManager global(store, GLOBAL_VAULT);
    // Only keys that the scenario lacks are copied, so its own values win over the global ones.
    // Hidden texts are looked up through secret, which searches other services too. A key found
    // nowhere is passed over without an error.
    for (const std::string& key : required_keys)
        if (!vault->exists(key))
            if (auto secret = is_hidden_text(key) ? vault->secret(key) : global.get_secret(key))
                vault->set_secret(key, secret->plain_text());
    return vault;
}

// The store can't tell what it holds, so the keys stand in an entry of their own.
std::set<std::string> VaultManager::all_keys() const
{
    std::set<std::string> keys;
    // A vault without a manifest has no keys. Empty parts are skipped, as splitting an empty text
    // may give one.
    for (const std::string& key : split(store_->get(service_, MANIFEST).value_or(""), ","))
        if (!key.empty())
            keys.insert(key);
    return keys;
}

void VaultManager::set_keys(const std::set<std::string>& keys)
{
    if (keys != all_keys())
        store_->set(service_, MANIFEST, join({keys.begin(), keys.end()}, ","));
}

// Goes by the manifest, so it is also true for a key that has no value yet.
bool VaultManager::exists(const std::string& key) const
{
    return all_keys().contains(key);
}

std::optional<Secret> VaultManager::get_secret(const std::string& key) const
{
    auto text = store_->get(service_, key);
    return text ? std::optional(Secret(*text)) : std::nullopt;
}

// Only a hidden text goes beyond the vault's own value. A listed one without a value counts as
// empty, since set_secret stores no empty values; this has to be asked before the search through
// all services, which could otherwise bring up a text from elsewhere.
std::optional<Secret> VaultManager::secret(const std::string& key) const
{
    if (auto own = get_secret(key); own || !is_hidden_text(key))
        return own;
    if (exists(key))
        return Secret(""); // which is what the user typed
    const auto text = store_->find(key);
    return text ? std::optional(Secret(*text)) : std::nullopt;
}

std::string VaultManager::get_entry_type(const std::string& key) const
{
    return store_->get(service_, TYPE_PREFIX + key).value_or(PLAIN_ENTRY);
}

// Without a value the second part is null. Values of any type but the plain one are read as JSON,
// so {"a": 1} becomes a map, while a text that is no JSON comes back as it stands.
std::pair<std::string, Value> VaultManager::get_typed(const std::string& key) const
{
    std::string type = get_entry_type(key);
    auto secret = get_secret(key);
    if (!secret)
        return {type, nullptr};
    if (type == PLAIN_ENTRY)
        return {type, secret->plain_text()};
    try {
        return {type, parse_json(secret->plain_text())};
    } catch (const ValueError&) {
        return {type, secret->plain_text()};
    }
}

void VaultManager::set_secret(const std::string& key, const std::string& value, const std::string& type)
{
    check_key(key);
    // The value comes last, so that none is ever left behind without its key, or as something else.
    std::set<std::string> keys = all_keys();
    keys.insert(key);
    set_keys(keys);
    // An empty value for a new key goes on: the key is listed and gets its type, but no value is
    // stored, so get_secret finds nothing.
    if (value.empty() && store_->get(service_, key))
        return; // it keeps its value, and with it its type
    // A plain entry is marked by having no type at all, so a type from earlier must go.
    if (type == PLAIN_ENTRY)
        store_->remove(service_, TYPE_PREFIX + key);
    else
        store_->set(service_, TYPE_PREFIX + key, type);
    if (!value.empty())
        store_->set(service_, key, value);
}

// Works in the opposite order to set_secret: the name leaves the manifest last, so if the store
// fails midway the key is still listed and can be deleted again. The manifest itself is refused,
// as all names would be lost with it.
void VaultManager::delete_secret(const std::string& key)
{
    if (key.empty() || key == MANIFEST)
        return;
    store_->remove(service_, key);
    store_->remove(service_, TYPE_PREFIX + key);
    std::set<std::string> keys = all_keys();
    keys.erase(key);
    set_keys(keys);
}

void VaultManager::rename(const std::string& key, const std::string& new_key)
{
    if (key == new_key)
        return;
    auto secret = get_secret(key);
    // The new entry is complete before the old one goes. A new name that isn't allowed throws
    // here, with nothing changed yet.
    set_secret(new_key, secret ? secret->plain_text() : std::string(), get_entry_type(key));
    delete_secret(key);
}

std::vector<std::string> VaultManager::export_keys() const
{
    std::set<std::string> keys = all_keys();
    std::erase_if(keys, is_hidden_text);
    return {keys.begin(), keys.end()};
}

std::vector<std::string> VaultManager::get_keys_by_type(const std::string& type) const
{
    std::vector<std::string> keys = export_keys();
    std::erase_if(keys, [&](const std::string& key) { return get_entry_type(key) != type; });
    return keys;
}

// An ordinary key without a value is left out. A hidden text in the same state goes along, because
// secret returns an empty one for it.
void VaultManager::copy_to(VaultManager& other) const
{
    for (const std::string& key : all_keys())
        if (auto secret = is_hidden_text(key) ? this->secret(key) : get_secret(key))
            other.set_secret(key, secret->plain_text(), get_entry_type(key));
}

void VaultManager::export_to_file(const std::string& scenario_id, const std::filesystem::path& file,
                                  const std::string& passphrase) const
{
    ValueMap secrets, types;
    // Hidden texts are exported too, unlike in export_keys. A key without a value is written with
    // an empty text, which set_secret understands on import.
    for (const std::string& key : all_keys()) {
        auto secret = get_secret(key);
        secrets.set(key, secret ? secret->plain_text() : std::string());
        if (std::string type = get_entry_type(key); type != PLAIN_ENTRY)
            types.set(key, type);
    }
    ValueMap document{{"vault_id", scenario_id}};
    if (!types.empty())
        document["entry_types"] = std::move(types);
    // Only the map of secrets is encrypted; the id and the types stay outside it, where
    // import_from_file reads the types.
    document["protected"] = protect(to_json(secrets), passphrase);
    write_file(file, to_json(document, {.indent = 2}), FileAccess::owner_only);
}

std::vector<std::string> VaultManager::import_from_file(const std::filesystem::path& file,
                                                        const std::function<std::string()>& ask_passphrase)
{
    const Value document = parse_json(read_file(file), file.string());
    struct Entry
    {
        std::string key, value, type;
    };
    std::vector<Entry> entries; // all of them are read before the first is stored
    const Value& types = document["entry_types"];
    Value secrets = document["secrets"]; // in clear, as older files have them
    // A protected part takes precedence over secrets in clear, and the passphrase is asked for
    // only if there is one.
    if (const Value& hidden = document["protected"]; !hidden.is_null())
        secrets = parse_json(open_protected(hidden, ask_passphrase()));
    if (!secrets.is_null()) {
        for (const auto& [key, value] : secrets.as_map())
            entries.push_back(
                {key.as_text(), value.as_text(),
                 types[key.as_text()].is_text() ? types[key.as_text()].as_text() : PLAIN_ENTRY});
    } else if (const Value& keys = document["keys"]; !keys.is_null()) {
        // A file may hold names alone. Those already here are skipped, and new ones become entries
        // without a value.
        for (const Value& key : keys.as_list())
            if (!exists(key.as_text()))
                entries.push_back({key.as_text(), "", PLAIN_ENTRY});
    } else {
        throw ValueError(file.string() + " holds no vault.");
    }
    std::vector<std::string> new_keys;
    // All names are checked before anything is stored, so a bad one in the middle leaves the vault
    // as it was.
    for (const Entry& entry : entries)
        check_key(entry.key);
    for (const Entry& entry : entries) {
        // Has to be asked before set_secret, which lists the key. If the vault holds "a" and the
        // file "a" and "b", both are stored but only "b" is returned.
        if (!exists(entry.key))
            new_keys.push_back(entry.key);
        set_secret(entry.key, entry.value, entry.type);
    }
    return new_keys;
}

}
