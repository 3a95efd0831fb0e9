#pragma once

#include "tarvik/base/errors.h"

#include <filesystem>

namespace tarvik {

// The folder of this file. The build stands inside the sources.
inline std::filesystem::path support_folder()
{
    for (auto folder = std::filesystem::read_symlink("/proc/self/exe"); folder.has_relative_path();
         folder = folder.parent_path())
        if (exists(folder / "tests/support"))
            return folder / "tests/support";
    throw FileNotFoundError("There is no tests/support above this program.");
}

}
