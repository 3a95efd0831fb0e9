#include "tarvik/base/errors.h"
#include "tarvik/passwords/credential_store.h"

#include <libsecret/secret.h>

#include <utility>
#include <vector>

namespace tarvik {

namespace {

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

void throw_if(GError* failure)
{
    if (!failure)
        return;
    std::string why = failure->message;
    g_error_free(failure);
    throw OSError("The desktop's password store doesn't answer: " + why +
                  ". Unlock it, or install and start one, such as gnome-keyring.");
}

using Attributes = std::vector<std::pair<const char*, std::string>>;

struct Searched
{
    explicit Searched(const Attributes& attributes)
    {
        for (const auto& [name, value] : attributes)
            g_hash_table_insert(table, g_strdup(name), g_strdup(value.c_str()));
    }
    ~Searched() { g_hash_table_unref(table); }
    Searched(const Searched&) = delete;
    Searched& operator=(const Searched&) = delete;

    GHashTable* const table = g_hash_table_new_full(g_str_hash, g_str_equal, g_free, g_free);
};

// When a user cancels the question that would unlock the store, it answers as if it had no such text.
void check_there_is_none(const Searched& searched)
{
    GError* failure = nullptr;
    GList* hidden =
        secret_password_searchv_sync(&schema(), searched.table, SECRET_SEARCH_NONE, nullptr, &failure);
    throw_if(failure);
    const bool is_locked = hidden != nullptr;
    g_list_free_full(hidden, g_object_unref);
    if (is_locked)
        throw OSError("The desktop's password store is locked. Unlock it, and try again.");
}

std::optional<std::string> found_text(const Attributes& attributes)
{
    const Searched searched(attributes);
    GError* failure = nullptr;
    gchar* found = secret_password_lookupv_sync(&schema(), searched.table, nullptr, &failure);
    throw_if(failure);
    if (!found) {
        check_there_is_none(searched);
        return {};
    }
    std::string text = found;
    secret_password_free(found);
    return text;
}

class SecretServiceStore final : public CredentialStore
{
public:
    std::optional<std::string> get(const std::string& service, const std::string& account) const override
    {
        return found_text({{"service", service}, {"username", account}});
    }
    std::optional<std::string> find(const std::string& account) const override
    {
        return found_text({{"username", account}});
    }
    void set(const std::string& service, const std::string& account, const std::string& text) override
    {
        GError* failure = nullptr;
        std::string label = "Tarvik: " + account;
        secret_password_store_sync(&schema(), SECRET_COLLECTION_DEFAULT, label.c_str(), text.c_str(), nullptr,
                                   &failure, "service", service.c_str(), "username", account.c_str(),
                                   nullptr);
        throw_if(failure);
    }
    void remove(const std::string& service, const std::string& account) override
    {
        const Searched searched({{"service", service}, {"username", account}});
        GError* failure = nullptr;
        const bool has_removed = secret_password_clearv_sync(&schema(), searched.table, nullptr, &failure);
        throw_if(failure);
        if (!has_removed)
            check_there_is_none(searched);
    }
};

}

std::shared_ptr<CredentialStore> desktop_credential_store()
{
    return std::make_shared<SecretServiceStore>();
}

}
