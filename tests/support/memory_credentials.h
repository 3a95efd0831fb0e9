/*
 * Keeps passwords in a map under the pair of service and account. Reading, searching, writing and
 * removing all pass check() first, so a test that clears is_reachable makes each of them throw, as
 * with a locked store. The entries stay meanwhile and are there again once the flag is set.
 */
#pragma once

#include "editor/core/vault/credential_store.h"
#include "tarvik/base/errors.h"

#include <algorithm>
#include <map>

namespace tarvik::editor {

// Passwords in memory, for tests of what works with the desktop's store.
class MemoryCredentials final : public CredentialStore
{
public:
    bool is_reachable = true;
    std::map<std::pair<std::string, std::string>, std::string> texts;

    std::optional<std::string> get(const std::string& service, const std::string& account) const override
    {
        check();
        auto found = texts.find({service, account});
        return found == texts.end() ? std::nullopt : std::optional(found->second);
    }
    std::optional<std::string> find(const std::string& account) const override
    {
        check();
        // Looks at the account alone. If services "a" and "b" both have it, the entry of "a" is
        // found, since the map is sorted by service first.
        const auto found =
            std::ranges::find(texts, account, [](const auto& entry) { return entry.first.second; });
        return found == texts.end() ? std::nullopt : std::optional(found->second);
    }
    void set(const std::string& service, const std::string& account, const std::string& text) override
    {
        check();
        texts[{service, account}] = text;
    }
    void remove(const std::string& service, const std::string& account) override
    {
        check();
        // Removing an entry that isn't there does nothing.
        texts.erase({service, account});
    }

private:
    void check() const
    {
        if (!is_reachable)
            throw OSError("The password store is locked");
    }
};

}
