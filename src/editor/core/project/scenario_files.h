#pragma once

#include "tarvik/base/date_time.h"

#include <filesystem>
#include <string>

namespace tarvik::editor {

// "my-project_20261231_235959.py"
std::string generate_export_filename(const std::string& project_name, const std::string& extension,
                                     const std::string& prefix = {});

// "Untitled.json", or with the first free number at or above that of the files of this kind.
std::filesystem::path untitled_file(const std::filesystem::path& folder);

DateTime time_of_change(const std::filesystem::path& file); // as clocks show it here

// By which a file is known again after it was renamed or moved on its disk; a copy has another. Empty where
// the disk doesn't tell.
std::string identity_of(const std::filesystem::path& file);

// The folder for the files of one scenario's runs, below that of the editor. A run of the whole scenario
// clears it; one of single blocks finds what earlier blocks left.
std::filesystem::path prepare_scenario_temp_dir(const std::filesystem::path& root,
                                                const std::string& scenario_slug, bool clear);

// Keeps the folder, and what cannot be removed, with a warning.
void clear_dir_contents(const std::filesystem::path& folder);

// Of two files with the same name the newer one stays.
void move_and_merge(const std::filesystem::path& source, const std::filesystem::path& destination);

}
