#pragma once

#include "editor/core/session/profile.h"
#include "editor/core/vault/credential_store.h"

#include <filesystem>
#include <memory>

namespace tarvik::editor {

// The folder of robots' profiles. Passwords of remote desktops are kept in the desktop's own store.
class ProfileStore
{
public:
    ProfileStore(std::filesystem::path folder, std::shared_ptr<CredentialStore> credentials);

    std::vector<std::filesystem::path> list() const; // in the order of their names
    std::optional<std::filesystem::path> find(const std::string& name) const;
    RunProfile load(const std::filesystem::path& file) const; // throws what is wrong with it

    void save(const RunProfile& profile, bool with_passwords);
    void remove(const std::filesystem::path& file);

    // Takes over the files of earlier versions; those that can't be read stay where they are.
    void adopt(const std::filesystem::path& old_folder);

private:
    const std::filesystem::path folder_;
    const std::shared_ptr<CredentialStore> credentials_;
};

}
