#pragma once

#include <filesystem>

namespace tarvik::editor {

// Shows a file or folder in the program that the desktop has for it.
void open_path(const std::filesystem::path& path);

}
