/*
 * Keeps each profile as a file in one folder and its passwords in a credential store, under
 * accounts made from the profile's name. Reading goes through read_profile(), which takes JSON or
 * the old YAML, and then add_passwords(); writing goes through write(), which takes the passwords
 * out first. adopt() moves old YAML files here and rewrites them as JSON. A profile that fails in
 * list() or in the rewriting is logged and skipped, while load() and save() let such errors
 * through.
 */
#include "editor/core/session/profile_store.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"
#include "tarvik/record/yaml.h"

#include <algorithm>
#include <array>

namespace tarvik::editor {

namespace {

const std::string SERVICE = "tarvik:profiles";

struct Password
{
    const char* name;
    std::optional<std::string> RDPProfile::*text;
};
constexpr std::array PASSWORDS{Password{"password", &RDPProfile::password},
                               Password{"gateway_password", &RDPProfile::gateway_password}};

// An account of the store for each password.
std::string account(const std::string& profile, const Password& password)
{
    // "Office" gives "Office:password" and "Office:gateway_password". Profiles of the same name
    // share these accounts, which is why remove() looks for namesakes.
    return profile + ":" + password.name;
}

// Nothing when it would be a file of another folder.
std::optional<std::filesystem::path> file_in(const std::filesystem::path& folder, const std::string& name)
{
    if (name.find_first_of("/\\") != std::string::npos)
        return {};
    return folder / name;
}

bool is_old(const std::filesystem::path& file)
{
    return file.extension() == ".yaml";
}

// The kind of robot had a tag of its own there.
Value from_old_yaml(const std::string& text)
{
    Value fields = parse_yaml(replace_all(text, "!RobotType", ""));
    // profile_from() compares with lower case, so "RDP" has to become "rdp" here.
    if (const Value& type = fields["type"]; type.is_text())
        fields.as_map()["type"] = ascii_lower(type.as_text());
    return fields;
}

RunProfile read_profile(const std::filesystem::path& file)
{
    const std::string text = read_file(file);
    return profile_from(is_old(file) ? from_old_yaml(text) : parse_json(text, file.string()));
}

void log_failure(const std::string& what, const std::exception& error)
{
    get_editor_logger("profiles").exception(what, error);
}

// Without a store there is nothing to forget, and profiles are saved all the same.
void forget(CredentialStore& store, const std::string& profile, const Password& password)
{
    try {
        store.remove(SERVICE, account(profile, password));
    } catch (const std::exception& error) {
        log_failure("The passwords of the profile " + profile + " can't be removed", error);
    }
}

}

ProfileStore::ProfileStore(std::filesystem::path folder, std::shared_ptr<CredentialStore> credentials)
    : folder_(std::move(folder)), credentials_(std::move(credentials))
{
}

std::vector<std::filesystem::path> ProfileStore::files() const
{
    std::vector<std::filesystem::path> files;
    if (std::filesystem::is_directory(folder_))
        for (const auto& entry : std::filesystem::directory_iterator(folder_))
            if (entry.is_regular_file() && (entry.path().extension() == ".json" || is_old(entry.path())))
                files.push_back(entry.path());
    // A directory walk has no defined order; sorting keeps the lists the same from call to call.
    std::ranges::sort(files);
    return files;
}

std::vector<StoredProfile> ProfileStore::list() const
{
    std::vector<StoredProfile> profiles;
    for (const std::filesystem::path& file : files()) {
        try {
            profiles.push_back({file, read_profile(file)});
        } catch (const std::exception& error) {
            log_failure("The profile " + file.string() + " can't be read", error);
            // Nothing was added for this file, so back() below would be the previous profile, or
            // none at all.
            continue;
        }
        try {
            add_passwords(profiles.back().profile);
        } catch (const std::exception& error) { // the user can type them
            log_failure("The passwords of " + file.string() + " can't be read", error);
        }
    }
    return profiles;
}

std::vector<std::string> ProfileStore::names() const
{
    std::vector<std::string> names;
    // Taken from the file names alone, so a file that can't be read is named too.
    for (const std::filesystem::path& file : files())
        names.push_back(file.stem().string());
    return names;
}

std::optional<std::filesystem::path> ProfileStore::find(const std::string& name) const
{
    // The old format is tried first, so it wins where both files exist.
    for (const char* extension : {".yaml", ".json"})
        if (auto file = file_in(folder_, name + extension); file && std::filesystem::is_regular_file(*file))
            return file;
    return {};
}

RunProfile ProfileStore::load(const std::filesystem::path& file) const
{
    RunProfile profile = read_profile(file);
    add_passwords(profile);
    return profile;
}

void ProfileStore::add_passwords(RunProfile& profile) const
{
    // Fills only what is missing. A password that an old YAML file still holds is therefore kept,
    // and adopt() can bring it into the store.
    if (auto* remote = std::get_if<RDPProfile>(&profile))
        for (const Password& password : PASSWORDS)
            if (auto& text = remote->*password.text; !text)
                text = credentials_->get(SERVICE, account(remote->name, password));
}

void ProfileStore::save(const RunProfile& profile, bool with_passwords)
{
    const auto file = file_in(folder_, profile_name(profile) + ".json");
    if (!file)
        throw ValueError("The name of a profile can't contain / or \\.");
    write(*file, profile, with_passwords);
}

// Takes a copy, because the passwords are emptied in it before it becomes JSON. They go to the
// store before the file is written, so if set() throws, the file is not touched. A password that
// is missing, empty or not to be kept is removed from the store instead.
void ProfileStore::write(const std::filesystem::path& file, RunProfile profile, bool with_passwords)
{
    if (auto* remote = std::get_if<RDPProfile>(&profile))
        for (const Password& password : PASSWORDS) {
            const auto text = std::exchange(remote->*password.text, {});
            if (with_passwords && text && !text->empty())
                credentials_->set(SERVICE, account(remote->name, password), *text);
            else
                forget(*credentials_, remote->name, password);
        }
    create_private_folder(folder_);
    write_file(file,
               std::visit([](const auto& fields) { return to_json(fields, {}, {.indent = 2}); }, profile),
               FileAccess::owner_only);
}

void ProfileStore::remove(const std::filesystem::path& file)
{
    // Read before the file goes, for its name and kind; an unreadable file throws here and stays.
    // list() runs after the removal, so it holds only the others, and if one of them has the same
    // name, the shared passwords stay.
    const RunProfile profile = read_profile(file);
    remove_path(file);
    const std::string& name = profile_name(profile);
    const std::vector<StoredProfile> others = list();
    if (robot_type(profile) != RobotType::RDP ||
        std::ranges::any_of(others, [&](const auto& other) { return profile_name(other.profile) == name; }))
        return;
    for (const Password& password : PASSWORDS)
        forget(*credentials_, name, password);
}

void ProfileStore::adopt(const std::filesystem::path& old_folder)
{
    for (const std::filesystem::path& file : ProfileStore(old_folder, credentials_).files())
        if (is_old(file)) {
            create_private_folder(folder_);
            std::filesystem::rename(file, folder_ / file.filename());
        }
    std::error_code not_empty;
    // Deletes the folder only when it is empty; if JSON files are left in it, the error is dropped
    // and it stays.
    std::filesystem::remove(old_folder, not_empty);

    // For std::filesystem a file called just ".yaml" has no extension, so files() would not list
    // it.
    remove_path(folder_ / ".yaml"); // of a profile without a name
    for (const std::filesystem::path& file : files())
        if (is_old(file))
            try {
                // load() takes the passwords from the file or the store, and true keeps them. The
                // old file goes last, so one that fails stays and is tried again by the next call.
                write(std::filesystem::path(file).replace_extension(".json"), load(file), true);
                remove_path(file);
            } catch (const std::exception& error) {
                log_failure("The profile " + file.string() + " can't be taken over", error);
            }
}

}
