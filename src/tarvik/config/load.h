#pragma once

#include "tarvik/config/tarvik_config.h"
#include "tarvik/record/value.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace tarvik {

// Names a file that takes the place of the user's; deprecated.
inline constexpr std::string_view CONFIG_ENV_NAME = "TARVIK_CONFIG";

// The document of one file; null for an empty one. Errors name the file.
Value load_config_yaml(const std::filesystem::path& path);

// Keys in sorted order. Only the owner can read the file, because it may hold the API key.
void save_config_yaml(const std::filesystem::path& path, const Value& data);

// The second over the first, key by key at any depth; lists are replaced whole. What is no mapping counts as
// an empty one.
ValueMap recursive_dict_merge(const Value& dict_1, const Value& dict_2);

// User over backend over default settings. The default file must exist. A mistake is named with its file.
TarvikConfig load_config(const std::filesystem::path& path,
                         const std::optional<std::filesystem::path>& backend_config = {},
                         const std::optional<std::filesystem::path>& user_config = {});

TarvikConfig load_default_config(const std::optional<std::filesystem::path>& backend_config = {},
                                 const std::optional<std::filesystem::path>& user_config = {});

}
