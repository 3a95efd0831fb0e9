/*
 * Creates one private folder per object, hands out uniquely named folders inside it and deletes
 * the whole tree on close.
 */
#include "tarvik/run/temporary_file_storage.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>

namespace tarvik {

TemporaryFileStorage::TemporaryFileStorage()
{
    std::string name = (std::filesystem::temp_directory_path() / "tarvik-XXXXXX").string();
    // mkdtemp replaces the X characters in place, so name holds the real path afterwards.
    if (!::mkdtemp(name.data()))
        throw OSError("Cannot create the temporary folder '" + name + "': " + std::strerror(errno));
    root_path_ = name;
}

std::filesystem::path TemporaryFileStorage::unique_folder() const
{
    auto folder = root_path_ / uuid4();
    std::filesystem::create_directory(folder);
    return folder;
}

void TemporaryFileStorage::close() noexcept
{
    // With an error code remove_all reports failures without throwing them.
    std::error_code ignored;
    std::filesystem::remove_all(root_path_, ignored);
}

}
