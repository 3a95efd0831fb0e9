/*
 * Makes a map of plain texts the current secret store from its construction to its destruction.
 * The end sets no store instead of the former one, so the lifetimes of two vaults must not
 * overlap.
 */
#pragma once

#include "editor/core/values/secret_store.h"

#include <map>

// The vault of the open project, as long as it lives.
struct MemoryVault : tarvik::editor::SecretStore
{
    std::map<std::string, std::string> entries;

    // The function is found without its namespace through the base class of the argument; nullptr
    // offers no such help.
    MemoryVault() { set_current_secrets(this); }
    ~MemoryVault() override { tarvik::editor::set_current_secrets(nullptr); }
    std::optional<tarvik::Secret> secret(const std::string& key) const override
    {
        auto found = entries.find(key);
        return found == entries.end() ? std::nullopt : std::optional(tarvik::Secret(found->second));
    }
    std::vector<std::string> export_keys() const override
    {
        std::vector<std::string> keys;
        for (const auto& [key, secret] : entries)
            keys.push_back(key);
        return keys;
    }
    void keep(const std::string& key, const tarvik::Secret& secret) override
    {
        entries[key] = secret.plain_text();
    }
};
