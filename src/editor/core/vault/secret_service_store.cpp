/*
 * Keeps the credentials in the desktop's password store through libsecret, where an entry is found
 * by its attributes "service" and "username". The calls are synchronous and block until the store
 * answers. Each reports trouble through a GError, which throw_if turns into an OSError, and taken
 * does the same for lookups before it copies the text that was found.
 */
#include "editor/core/vault/credential_store.h"
#include "tarvik/base/errors.h"

#include <libsecret/secret.h>

namespace tarvik::editor {

namespace {

// The flag lets a lookup go by the attributes alone, so entries stored under another schema name
// match too. The attribute without a name ends the list.
const SecretSchema& schema()
{
    static const SecretSchema schema{"org.freedesktop.Secret.Generic",
                                     SECRET_SCHEMA_DONT_MATCH_NAME,
                                     {{"service", SECRET_SCHEMA_ATTRIBUTE_STRING},
                                      {"username", SECRET_SCHEMA_ATTRIBUTE_STRING},
                                      {nullptr, SECRET_SCHEMA_ATTRIBUTE_STRING}},
                                     0,
                                     nullptr,
                                     nullptr,
                                     nullptr,
                                     nullptr,
                                     nullptr,
                                     nullptr,
                                     nullptr};
    return schema;
}

// Takes ownership of the error. Its message is copied before it is freed, as the exception needs
// it afterwards. Null means success.
void throw_if(GError* failure)
{
    if (!failure)
        return;
    std::string why = failure->message;
    g_error_free(failure);
    throw OSError("The desktop's password store doesn't answer: " + why +
                  ". Unlock it, or install and start one, such as gnome-keyring.");
}

// Takes ownership of both pointers. Null without a failure means that there is no such entry,
// which differs from an entry with an empty text. The text has to be released by
// secret_password_free, which also clears its memory.
std::optional<std::string> taken(gchar* found, GError* failure)
{
    throw_if(failure);
    if (!found)
        return {};
    std::string text = found;
    secret_password_free(found);
    return text;
}

class SecretServiceStore final : public CredentialStore
{
public:
    std::optional<std::string> get(const std::string& service, const std::string& account) const override
    {
        GError* failure = nullptr;
        // The attributes follow as pairs of name and value, and the closing nullptr ends them;
        // without it the call would read on past its arguments.
        gchar* found = secret_password_lookup_sync(&schema(), nullptr, &failure, "service", service.c_str(),
                                                   "username", account.c_str(), nullptr);
        return taken(found, failure);
    }
    std::optional<std::string> find(const std::string& account) const override
    {
        GError* failure = nullptr;
        // The service is left out of the pairs, so an entry of any service matches.
        gchar* found =
            secret_password_lookup_sync(&schema(), nullptr, &failure, "username", account.c_str(), nullptr);
        return taken(found, failure);
    }
    void set(const std::string& service, const std::string& account, const std::string& text) override
    {
        GError* failure = nullptr;
        std::string label = "Tarvik: " + account;
        // An entry with the same attributes is replaced. The label is only what password programs
        // show for it, and lookups don't use it.
        secret_password_store_sync(&schema(), SECRET_COLLECTION_DEFAULT, label.c_str(), text.c_str(), nullptr,
                                   &failure, "service", service.c_str(), "username", account.c_str(),
                                   nullptr);
        throw_if(failure);
    }
    void remove(const std::string& service, const std::string& account) override
    {
        GError* failure = nullptr;
        // The call also returns false when nothing matched, so its result is ignored and only the
        // error counts.
        secret_password_clear_sync(&schema(), nullptr, &failure, "service", service.c_str(), "username",
                                   account.c_str(), nullptr);
        throw_if(failure);
    }
};

}

std::shared_ptr<CredentialStore> desktop_credential_store()
{
    return std::make_shared<SecretServiceStore>();
}

}
