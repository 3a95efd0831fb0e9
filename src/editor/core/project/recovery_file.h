#pragma once

#include <QLockFile>

#include <filesystem>
#include <memory>
#include <optional>

namespace tarvik::editor {

// Where the unsaved state of a project lies until it is saved. Each editor that has the project open has a
// file of its own; what a crashed one left goes to the next that opens the project.
class RecoveryFile
{
public:
    // For a project without a file, nothing.
    RecoveryFile(const std::filesystem::path& folder, const std::optional<std::filesystem::path>& project);

    const std::filesystem::path& path() const { return path_; }

private:
    bool take(std::filesystem::path path);

    std::filesystem::path path_;
    std::unique_ptr<QLockFile> lock_;
};

}
