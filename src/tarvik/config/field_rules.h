#pragma once

#include "tarvik/record/record.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

// What several sections of the configuration ask of their fields.
namespace tarvik::config_rules {

using Conversion = std::function<void(Value& input, Problems& problems)>;

Conversion http_url();
void must_be_a_folder(const std::filesystem::path& folder, Problems& problems);
Conversion disk_size(std::string attribute_name, std::int64_t max_in_docker);
Value written_disk_size(const std::int64_t& size, const WriteStyle& style);

// Old files give a server's address as "api_url", without the scheme that "protocol" holds.
Conversion hostname_from_api_url(std::string section);

// "Field 'enable' is deprecated in cache-configuration, use 'enabled' instead"
std::string renamed_warning(const std::string& old_name, const std::string& section, const std::string& name);
std::string api_url_warning(const std::string& section);

}
