#pragma once

#include <filesystem>

namespace tarvik {

// Makes the folder and those around it that are missing, for nobody but their user: logs, pictures and caches
// show what he works on. Those that exist keep their mode. Throws OSError.
void create_private_folder(const std::filesystem::path& folder);

}
