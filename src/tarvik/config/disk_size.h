#pragma once

#include "tarvik/constants/environment.h"
#include "tarvik/record/value.h"

#include <cstdint>
#include <optional>
#include <string>

namespace tarvik {

// Bytes from a number or a text such as "60GB" or "1.5 G", with SI prefixes, so that K is none. In Docker,
// where a disk must not fill up, 0 (unlimited) becomes the given maximum. Throws ValueError.
std::int64_t parse_disk_size(const Value& value, std::optional<std::int64_t> max_docker_env_value,
                             const std::string& attribute_name,
                             bool in_docker = runtime_environment().in_docker());

std::string format_byte_size(std::int64_t bytes_value); // "60.00 GB"

}
