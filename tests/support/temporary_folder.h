/*
 * Creates a folder with a unique name for as long as the object lives, and then removes it with
 * all it holds.
 */
#pragma once

#include "tarvik/base/text.h"

#include <filesystem>

namespace tarvik {

class TemporaryFolder
{
public:
    TemporaryFolder() : path_(std::filesystem::temp_directory_path() / ("tarvik-test-" + uuid4()))
    {
        std::filesystem::create_directory(path_);
    }
    ~TemporaryFolder()
    {
        /* With an error code remove_all() doesn't throw for what it can't delete; an exception
           leaving the destructor would end the program. */
        std::error_code ignored;
        std::filesystem::remove_all(path_, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& path() const { return path_; }

private:
    std::filesystem::path path_;
};

}
