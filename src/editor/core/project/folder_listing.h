#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

struct FolderEntry
{
    std::filesystem::path path;
    bool is_folder = false;
    std::optional<std::uintmax_t> size; // of a file; nothing where it cannot be read
    std::vector<FolderEntry> inside;
};

// Files first, then folders with all that is in them, by their names. A link stands for itself. Throws
// filesystem_error where the folder itself cannot be read.
std::vector<FolderEntry> list_folder(const std::filesystem::path& folder);

std::string size_text(std::uintmax_t bytes); // "1023 KB"

}
