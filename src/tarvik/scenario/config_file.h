#pragma once

#include "tarvik/record/value.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// The configuration file of a scenario. The environment names the folder before the caller does. Throws
// FileNotFoundError without a folder, and for what is no file.
std::filesystem::path resolve_config_path(const std::optional<std::filesystem::path>& file_dir,
                                          const std::string& file_name);

// The content of such a file; an empty one is an empty mapping. Errors name the file.
ValueMap parse_scenario_config(std::string_view yaml, const std::filesystem::path& file);

// The name under which a script reaches a key as an attribute: "smtp_server" for "smtpServer", "cislo_uctu"
// for "Číslo účtu."
std::string safe_attribute_name(std::string_view key);

}
