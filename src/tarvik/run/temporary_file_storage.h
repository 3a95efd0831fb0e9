#pragma once

#include <filesystem>

namespace tarvik {

// A folder in the system's temporary area that only this user can read, removed by `close` or with the
// object.
class TemporaryFileStorage
{
public:
    TemporaryFileStorage();
    ~TemporaryFileStorage() { close(); }
    TemporaryFileStorage(const TemporaryFileStorage&) = delete;
    TemporaryFileStorage& operator=(const TemporaryFileStorage&) = delete;

    const std::filesystem::path& root_path() const { return root_path_; }
    std::filesystem::path unique_folder() const; // a new one at every call
    void close() noexcept;

private:
    std::filesystem::path root_path_;
};

}
