/*
 * Creates missing folders from the outermost inwards, each open to its owner alone.
 */
#include "tarvik/base/private_folder.h"

#include "tarvik/base/errors.h"

#include <cerrno>
#include <cstring>
#include <sys/stat.h>

namespace tarvik {

void create_private_folder(const std::filesystem::path& folder)
{
    std::error_code ignored;
    // The empty path ends the recursion: the relative path a/b leads to a, then to an empty
    // parent.
    if (folder.empty() || std::filesystem::is_directory(folder, ignored))
        return;
    create_private_folder(folder.parent_path());
    // Another process may have made the folder meanwhile, so a failed mkdir counts only if there
    // is still none.
    if (::mkdir(folder.c_str(), S_IRWXU) != 0 && !std::filesystem::is_directory(folder, ignored))
        throw OSError("Cannot create the folder '" + folder.string() + "': " + std::strerror(errno));
}

}
