#pragma once

#include <filesystem>

// While write_file is at work, the new content lies in a draft beside the file.
namespace tarvik {

std::filesystem::path behind_link(const std::filesystem::path& path); // what a link leads to, else the path
std::filesystem::path new_draft(const std::filesystem::path& file);   // "a.json.1a2b3c4d.tmp"

// Those of a process that was killed. The ones of the last day may still be needed.
void remove_old_drafts(const std::filesystem::path& file);

}
