#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Finds runs in a folder of logs, which may hold one folder for each of several projects.
namespace tarvik::cli {

std::vector<std::string> list_projects(const std::filesystem::path& log_folder);

// Whether the file lies there, wherever links lead.
bool is_inside(const std::filesystem::path& file, const std::filesystem::path& folder);

// Throws web::UserError where a link in the folder leads out of the logs.
void check_links(const std::filesystem::path& folder, const std::filesystem::path& log_folder);

// The folder with the runs of a project; without one that of all.
std::filesystem::path base_folder(const std::filesystem::path& log_folder, const std::string& project);

// Folders of runs whose names end with the text, of this version and of old ones. The text may hold
// wildcards.
std::vector<std::filesystem::path> list_run_folders(const std::filesystem::path& folder,
                                                    const std::string& text);

// By the id of the run, or by its folder, "runs/run--...". Never gives one outside of the base folder. Throws
// web::UserError.
std::filesystem::path find_run_folder(const std::filesystem::path& log_folder, const std::string& run,
                                      const std::string& project);

}
