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

// The vault of the open project; null before one is open.
SecretStore* current_secrets();
void set_current_secrets(SecretStore* secrets);

}
