#pragma once

#include "editor/core/project/scenario.h"

#include <QLockFile>

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

namespace tarvik::editor {

// By what a project is known again.
struct ProjectMark
{
    std::optional<std::filesystem::path> file; // nothing for one that was never saved
    std::string scenario_id;
    std::string known_content; // of the file, as a digest: what was read or saved last
    std::string file_identity; // see scenario_files.h

    static const RecordType& record_type();
};

// Where the unsaved state of a project lies until it is saved. It belongs to one running editor; what a
// crashed one has left belongs to the next that takes it, and no other state ever takes its place.
class RecoveryFile
{
public:
    // An empty one. Throws OSError where there is no room for it.
    RecoveryFile(const std::filesystem::path& folder, const std::optional<std::filesystem::path>& project);

    // What crashed editors have left, the latest first. Files of older editors don't tell their projects:
    // only those of the open one are known, and those of projects without a file.
    static std::vector<std::shared_ptr<RecoveryFile>> all_left(const std::filesystem::path& folder,
                                                               const ProjectMark& open);

    const std::filesystem::path& path() const { return path_; }
    // Not where the disk was full. Then it can be read, but others may take it too, so it stays as it is.
    bool is_held() const { return lock_ != nullptr; }
    const ProjectMark& project() const { return project_; }
    // Also where its file was moved or renamed since.
    bool is_of(const ProjectMark& project) const;
    // Not where another file, as a copy, may have taken the place of its own.
    bool is_surely_of(const ProjectMark& project) const;
    // Also where its file is gone, and the project's may be a copy of it.
    bool may_be_of(const ProjectMark& project) const;

    void write(ProjectMark project, std::string_view scenario);
    void follow(const ProjectMark& project); // its file, which was saved or moved
    Scenario read() const;
    void remove() const;

private:
    explicit RecoveryFile(std::filesystem::path path) : path_(std::move(path)) {}

    QLockFile::LockError take();
    bool is_alike(const ProjectMark& project) const;

    std::filesystem::path path_;
    std::unique_ptr<QLockFile> lock_;
    ProjectMark project_;
};

}
