#pragma once

#include <filesystem>

namespace tarvik::editor {

// Where the editor keeps its files. Found when it is first asked for, which must be before the application
// object is made, and the same ever after.
struct Storage
{
    std::filesystem::path system;       // shared with other programs of ours
    std::filesystem::path editor;       // settings and everything below
    std::filesystem::path runs;         // archives of runs
    std::filesystem::path profiles;     // of robots
    std::filesystem::path old_profiles; // older ones
    std::filesystem::path cache;        // recovery files
    std::filesystem::path logs;
    std::filesystem::path tarvik_config; // the runtime's settings for robots of the editor
};

const Storage& storage();
std::filesystem::path default_projects_folder();

}
