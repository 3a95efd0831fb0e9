#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace tarvik {

// Both name the file and the system's reason in their error.
std::string read_file(const std::filesystem::path& path);

enum class FileAccess
{
    everyone,   // as the user's umask says
    owner_only, // 0600, also when the file existed with more
};

// Writes a neighbour file and renames it over the target, following a link: readers see the old or the
// new content, never half of it, and a full disk leaves the old.
void write_file(const std::filesystem::path& path, std::string_view content,
                FileAccess access = FileAccess::everyone);

// Replaces a leading "~" by the user's home folder.
std::filesystem::path expand_home(const std::filesystem::path& path);

}
