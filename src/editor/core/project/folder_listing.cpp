/*
 * Reads a folder tree into nested entries by calling itself for subfolders, and writes sizes as
 * text.
 */
#include "editor/core/project/folder_listing.h"

#include <QString>

#include <algorithm>

namespace tarvik::editor {

namespace fs = std::filesystem;

std::vector<FolderEntry> list_folder(const fs::path& folder)
{
    std::vector<FolderEntry> entries;
    for (const auto& found : fs::directory_iterator(folder)) {
        std::error_code error;
        FolderEntry entry{.path = found.path(), .is_folder = found.is_directory(error)};
        if (!entry.is_folder) {
            const std::uintmax_t size = found.file_size(error);
            if (!error)
                entry.size = size;
        } else if (!found.is_symlink(error)) {
            // A link to a folder counts as a folder but is not entered, so a link back to a folder
            // above can't make the recursion endless.
            try {
                entry.inside = list_folder(found.path());
            } catch (const fs::filesystem_error&) {
                // shown as an empty one
            }
        }
        entries.push_back(std::move(entry));
    }
    std::ranges::stable_sort(entries, {}, [](const FolderEntry& entry) {
        // false comes before true, and so files before folders.
        return std::pair(entry.is_folder, QString::fromStdString(entry.path.filename().string()).toLower());
    });
    return entries;
}

std::string size_text(std::uintmax_t bytes)
{
    const char* const units[]{"B", "KB", "MB", "GB"};
    auto unit = std::begin(units);
    // Whole division drops the rest, so 1536 is "1 KB". The loop stops at the last unit, which
    // leaves 5 TB as "5120 GB".
    for (; bytes >= 1024 && unit + 1 != std::end(units); ++unit)
        bytes /= 1024;
    return std::to_string(bytes) + " " + *unit;
}

}
