#pragma once

#include "editor/core/archive/run_properties.h"
#include "editor/core/block/block.h"
#include "editor/core/run_log/log_tree.h"

#include <QLockFile>

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace tarvik::editor {

// Hears how far reading an archive is. Both may throw, to stop it.
struct LoadProgress
{
    std::function<void(const std::string&)> phase; // "Loading screenshots"
    std::function<void(std::size_t done, std::size_t total)> pictures;
};

// What is kept of a run of a whole scenario: one ZIP file.
struct ScenarioRunStorage
{
    BlockPtr root_action; // as it ran, with its ids
    std::shared_ptr<RunLog> log_data = std::make_shared<RunLog>();
    std::vector<std::pair<std::string, ExecuteState>> actions_state; // at the end, by the ids of the blocks
    ScenarioRunProperties properties;
    std::string report_html, report_plain_text;
    bool contains_unrecognized_data = false; // another version saved it, with what this one does not know

    void add_state(Block& root); // of the block and of everything inside it
    void save_as_zip(const std::filesystem::path& file);

    // What is missing is empty. Throws where the file is no archive, or damaged.
    static ScenarioRunStorage load_from_zip(const std::filesystem::path& file,
                                            const LoadProgress& progress = {});
    static ScenarioRunProperties load_properties(const std::filesystem::path& file); // quick
};

// Where the archive of a run goes: a name that no other run takes, also of another editor, as long as this
// lives.
struct PlaceOfArchive
{
    PlaceOfArchive(const std::filesystem::path& folder, const std::string& name);

    std::filesystem::path file;
    std::unique_ptr<QLockFile> lock;
};

}
