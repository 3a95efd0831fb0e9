/*
 * Looks up secrets by reference, as a whole entry or as one part of an account kept as JSON. The
 * lookup asks current_secrets(), where a NewSecrets alive on this thread goes before the project's
 * vault. While it lives, that thread doesn't see the project's entries.
 */
#include "editor/core/values/secret_store.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <atomic>
#include <utility>

namespace tarvik::editor {

namespace {

std::atomic<SecretStore*> secrets_of_project = nullptr;
thread_local SecretStore* secrets_of_reader = nullptr; // while there is one

}

std::optional<Secret> find_secret(const std::string& reference)
{
    auto* secrets = current_secrets();
    if (!secrets)
        return {};
    const std::size_t mark = reference.rfind('#');
    // The whole reference is tried first, so an entry with a # in its own key wins over a part.
    if (auto entry = secrets->secret(reference); entry || mark == reference.npos)
        return entry;
    auto account = secrets->secret(reference.substr(0, mark));
    if (!account)
        return {};
    try {
        Value part = parse_json(account->plain_text());
        // For "mail#imap.password" this steps into imap, then password. The copy comes first, as
        // what it reads may lie inside part.
        for (const std::string& name : split(reference.substr(mark + 1), "."))
            part = Value(part[name]);
        return part.is_text() ? std::optional(Secret(part.as_text())) : std::nullopt;
    } catch (const ValueError&) {
        return {};
    }
}

Secret needed_secret(const std::string& reference)
{
    if (auto secret = find_secret(reference))
        return *secret;
    throw ValueError("The secret '" + reference + "' is not in the vault on this machine.");
}

SecretStore* current_secrets()
{
    return secrets_of_reader ? secrets_of_reader : secrets_of_project.load();
}

void set_current_secrets(SecretStore* secrets)
{
    secrets_of_project = secrets;
}

NewSecrets::NewSecrets() : former_(std::exchange(secrets_of_reader, this)) {}

NewSecrets::~NewSecrets()
{
    // Puts back what was there before, so nested ones must end in reverse order, on the thread
    // that made them.
    secrets_of_reader = former_;
}

std::optional<Secret> NewSecrets::secret(const std::string& key) const
{
    const auto found = secrets_.find(key);
    return found == secrets_.end() ? std::nullopt : std::optional(found->second);
}

}
