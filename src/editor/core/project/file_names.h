#pragma once

#include "tarvik/base/date_time.h"

#include <filesystem>
#include <string>

namespace tarvik::editor {

// A name in small letters, digits and single hyphens, of any language; empty when nothing is left.
std::string slugify(const std::string& name);

// "invoices_20270101_083000.py"
std::string export_file_name(const std::string& project_name, const std::string& extension,
                             const DateTime& time = DateTime::now_local());

// "Untitled.json", or with the first free number at or above that of the files of this kind.
std::filesystem::path untitled_file(const std::filesystem::path& folder);

}
