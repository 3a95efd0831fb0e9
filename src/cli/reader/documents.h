#pragma once

#include <filesystem>
#include <vector>

namespace tarvik::cli {

// The PDF files of folders, at any depth, and of ZIP archives, which are unpacked into the temporary folder.
// Throws RuntimeError when two have the same name, since names tell them apart from then on.
std::vector<std::filesystem::path>
check_pdf_files_duplication(const std::vector<std::filesystem::path>& inputs,
                            const std::filesystem::path& temporary_folder);

}
