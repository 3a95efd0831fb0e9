#pragma once

#include <memory>
#include <optional>
#include <string>

namespace tarvik::editor {

// The desktop's own store of passwords. It keeps texts by a service and an account, and can't list them.
// Throws OSError when it is locked or missing.
class CredentialStore
{
public:
    virtual ~CredentialStore() = default;
    virtual std::optional<std::string> get(const std::string& service, const std::string& account) const = 0;
    // Of any service, for an account that no two of them have.
    virtual std::optional<std::string> find(const std::string& account) const = 0;
    virtual void set(const std::string& service, const std::string& account, const std::string& text) = 0;
    virtual void remove(const std::string& service,
                        const std::string& account) = 0; // a missing one is no error
};

std::shared_ptr<CredentialStore> desktop_credential_store();

}
