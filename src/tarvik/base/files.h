#pragma once

#include <cstdint>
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

enum class FileSync
{
    now,   // survives a power cut
    later, // when the system likes: many times quicker, for logs and pictures
};

// Writes a neighbour file and renames it over the target, following a link: readers see the old or the
// new content, never half of it, and a full disk leaves the old.
void write_file(const std::filesystem::path& path, std::string_view content,
                FileAccess access = FileAccess::everyone, FileSync sync = FileSync::now);

// The bytes of a file, or of all files anywhere below a folder. What vanishes meanwhile counts nothing.
std::uintmax_t calculate_size(const std::filesystem::path& path);

// A file, a link (not its target), or a folder with everything in it. A missing one is no error.
void remove_path(const std::filesystem::path& path);

// The first of name_0.ext, name_1.ext... that does not exist; without an extension a name for a folder.
std::filesystem::path generate_file_name(const std::filesystem::path& folder, const std::string& name,
                                         std::string_view extension = {});

// The user's, also where a service was started without the variable HOME.
std::filesystem::path home_folder();

// Replaces a leading "~" by the user's home folder.
std::filesystem::path expand_home(const std::filesystem::path& path);

}
