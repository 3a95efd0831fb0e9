#pragma once

#include "tarvik/constants/environment.h"

#include <filesystem>
#include <string_view>

namespace tarvik {

// Where the runtime keeps its files and looks for its configuration.
struct ConfigPaths
{
    std::filesystem::path home_dir; // machine-wide settings, the cloud token, the default database
    std::filesystem::path default_config;
    std::filesystem::path backend_config;
    std::filesystem::path user_config;
};

ConfigPaths config_paths_of(std::string_view system, const Environment& environment,
                            const std::filesystem::path& working_folder);

// Of this process, computed once. The first call creates the home folder; the folder above must exist.
const ConfigPaths& config_paths();

}
