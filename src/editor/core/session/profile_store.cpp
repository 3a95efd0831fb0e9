#include "editor/core/session/profile_store.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"
#include "tarvik/record/yaml.h"

namespace tarvik::editor {

namespace {

const std::string SERVICE = "tarvik:profiles";

// An account of the store for each password.
std::string account(const std::string& profile, const char* password)
{
    return profile + ":" + password;
}

// A name may hold what a path can't.
std::string file_name(const std::string& profile)
{
    std::string name = replace_all(replace_all(profile, "/", "_"), "\\", "_");
    return (name.empty() || name == "." || name == ".." ? "undefined" : name) + ".json";
}

// The kind of robot had a tag of its own there.
Value from_old_yaml(const std::string& text)
{
    Value fields = parse_yaml(replace_all(text, "!RobotType", ""));
    if (const Value& type = fields["type"]; type.is_text())
        fields.as_map()["type"] = ascii_lower(type.as_text());
    return fields;
}

}

ProfileStore::ProfileStore(std::filesystem::path folder, std::shared_ptr<CredentialStore> credentials)
    : folder_(std::move(folder)), credentials_(std::move(credentials))
{
}

std::vector<std::filesystem::path> ProfileStore::list() const
{
    std::vector<std::filesystem::path> files;
    if (std::filesystem::is_directory(folder_))
        for (const auto& entry : std::filesystem::directory_iterator(folder_))
            if (entry.path().extension() == ".json" || entry.path().extension() == ".yaml")
                files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

std::optional<std::filesystem::path> ProfileStore::find(const std::string& name) const
{
    std::string stem = std::filesystem::path(file_name(name)).stem().string();
    for (const char* extension : {".yaml", ".json"})
        if (std::filesystem::is_regular_file(folder_ / (stem + extension)))
            return folder_ / (stem + extension);
    return {};
}

RunProfile ProfileStore::load(const std::filesystem::path& file) const
{
    std::string text = read_file(file);
    RunProfile profile =
        profile_from(file.extension() == ".yaml" ? from_old_yaml(text) : parse_json(text, file.string()));
    if (auto* remote = std::get_if<RDPProfile>(&profile)) {
        if (!remote->password)
            remote->password = credentials_->get(SERVICE, account(remote->name, "password"));
        if (!remote->gateway_password)
            remote->gateway_password = credentials_->get(SERVICE, account(remote->name, "gateway_password"));
    }
    return profile;
}

void ProfileStore::save(const RunProfile& profile, bool with_passwords)
{
    RunProfile written = profile;
    if (auto* remote = std::get_if<RDPProfile>(&written))
        for (auto& [name, password] : {std::pair("password", &remote->password),
                                       std::pair("gateway_password", &remote->gateway_password)}) {
            if (with_passwords && *password)
                credentials_->set(SERVICE, account(remote->name, name), **password);
            else
                credentials_->remove(SERVICE, account(remote->name, name));
            password->reset();
        }
    std::filesystem::create_directories(folder_);
    write_file(folder_ / file_name(profile_name(profile)),
               std::visit([](const auto& fields) { return to_json(fields, {}, {.indent = 2}); }, written),
               FileAccess::owner_only);
}

void ProfileStore::remove(const std::filesystem::path& file)
{
    try {
        std::string name = profile_name(load(file));
        for (const char* password : {"password", "gateway_password"})
            credentials_->remove(SERVICE, account(name, password));
    } catch (const ValueError&) {
        // A damaged file has no passwords that anybody could find.
    }
    remove_path(file);
}

void ProfileStore::adopt(const std::filesystem::path& old_folder)
{
    std::vector<std::filesystem::path> files = ProfileStore(old_folder, credentials_).list();
    std::ranges::copy(list(), std::back_inserter(files));
    for (const std::filesystem::path& file : files) {
        if (file.extension() != ".yaml")
            continue;
        try {
            save(load(file), true);
            remove_path(file);
        } catch (const std::exception& error) {
            get_editor_logger("profiles")
                .exception("The profile " + file.string() + " can't be taken over", error);
        }
    }
}

}
