#pragma once

#include "tarvik/config/tarvik_config.h"

#include <filesystem>

namespace tarvik::cli {

// The file to write: the machine-wide one where no path is given, "config.yaml" in a folder.
std::filesystem::path get_output_file(const std::filesystem::path& given);

// Puts what was given of a configuration into a file. Everything else in it stays.
void update_configuration(const TarvikConfig& new_config, const std::filesystem::path& output_file);

}
