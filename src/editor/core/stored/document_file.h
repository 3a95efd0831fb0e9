#pragma once

#include <filesystem>
#include <string>

namespace tarvik::editor {

// The text of a scenario's file. Another scenario may name it, so devices and pipes, which may have no end,
// are refused, and what no scenario can be as large as. Throws OSError.
std::string read_document(const std::filesystem::path& file);

}
