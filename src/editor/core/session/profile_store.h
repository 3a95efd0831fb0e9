#pragma once

#include "editor/core/session/profile.h"
#include "tarvik/passwords/credential_store.h"

#include <filesystem>
#include <memory>

namespace tarvik::editor {

struct StoredProfile
{
    std::filesystem::path file;
    RunProfile profile;
};

// The folder of robots' profiles. Passwords of remote desktops are kept in the desktop's own store, which may
// make its caller wait.
class ProfileStore
{
public:
    ProfileStore(std::filesystem::path folder, std::shared_ptr<CredentialStore> credentials);

    // In the order of their files, without those that can't be read.
    std::vector<StoredProfile> list() const;
    std::vector<std::string> names() const; // those that schedules know
    std::optional<std::filesystem::path> find(const std::string& name) const;
    RunProfile load(const std::filesystem::path& file) const; // throws what is wrong with it

    // Replaces the profile of the same name. Throws ValueError for a name that no file can have.
    void save(const RunProfile& profile, bool with_passwords);
    void remove(const std::filesystem::path& file);

    // Takes over the files of another folder; those that can't be read stay where they are.
    void adopt(const std::filesystem::path& old_folder);

private:
    std::vector<std::filesystem::path> files() const;
    void add_passwords(RunProfile& profile) const;
    void write(const std::filesystem::path& file, RunProfile profile, bool with_passwords);

    std::filesystem::path folder_;
    std::shared_ptr<CredentialStore> credentials_;
};

}
