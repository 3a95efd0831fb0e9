#include "tarvik/config/paths.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"

namespace tarvik {

namespace {

using std::filesystem::path;

path variable(const Environment& environment, const std::string& name, const path& otherwise)
{
    auto found = environment.find(name);
    return found == environment.end() || found->second.empty() ? otherwise : path(found->second);
}

path base_folder(std::string_view system, const Environment& environment)
{
    if (system == "linux")
        return variable(environment, "XDG_CONFIG_HOME", "~/.config");
    if (system == "darwin")
        return "~/Library/Application Support";
    if (system == "windows")
        return variable(environment, "APPDATA", "~/.tarvik");
    throw RuntimeError("The runtime supports linux, darwin and windows, not " + std::string(system) + ".");
}

void create_folder(const path& folder)
{
    std::error_code error;
    if (std::filesystem::create_directory(folder, error)) // the tokens and logs in it are nobody else's
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    std::error_code unreadable;
    if (error && !std::filesystem::is_directory(folder, unreadable))
        throw OSError("Cannot create the folder '" + folder.string() + "' for settings: " + error.message() +
                      ". TARVIK__HOME_DIR can name another one.");
}

}

ConfigPaths config_paths_of(std::string_view system, const Environment& environment,
                            const path& working_folder)
{
    path user_home = variable(environment, system == "windows" ? "USERPROFILE" : "HOME", "~");
    auto expanded = [&](const path& given) {
        std::string text = given.string();
        return text == "~" ? user_home : text.starts_with("~/") ? user_home / text.substr(2) : given;
    };
    path home_dir =
        expanded(variable(environment, "TARVIK__HOME_DIR", base_folder(system, environment) / "tarvik"));
    return {
        .home_dir = home_dir,
        .default_config = resource_folder() / "config.yaml",
        .backend_config =
            expanded(variable(environment, "TARVIK__BACKEND_CONFIG_PATH", home_dir / "config.yaml")),
        .user_config =
            expanded(variable(environment, "TARVIK__USER_CONFIG_PATH", working_folder / "config.yaml")),
    };
}

const ConfigPaths& config_paths()
{
    static const ConfigPaths paths = [] {
        Environment environment = process_environment();
        environment["HOME"] = home_folder().string();
        std::error_code ignored; // a working folder that somebody deleted holds no configuration
        ConfigPaths paths = config_paths_of(SYSTEM_NAME, environment, std::filesystem::current_path(ignored));
        if (variable(environment, "TARVIK__HOME_DIR", {}).empty())
            create_folder(paths.home_dir.parent_path());
        create_folder(paths.home_dir);
        return paths;
    }();
    return paths;
}

}
