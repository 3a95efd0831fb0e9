#include "cli/deploy/run_lookup.h"

#include "cli/web/application.h"
#include "tarvik/constants/run_folder.h"

#include <algorithm>
#include <fnmatch.h>

namespace tarvik::cli {

using std::filesystem::path;

bool is_inside(const path& file, const path& folder)
{
    const path inner = std::filesystem::weakly_canonical(file),
               outer = std::filesystem::weakly_canonical(folder);
    return std::ranges::mismatch(outer, inner).in1 == outer.end();
}

void check_links(const path& folder, const path& log_folder)
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_symlink() && !is_inside(entry.path(), log_folder))
            throw web::UserError("'" + entry.path().lexically_relative(folder).string() +
                                 "' is a link out of the logs folder, which is not followed. Remove it.");
}

std::vector<std::string> list_projects(const path& log_folder)
{
    std::vector<std::string> projects;
    for (const auto& entry : std::filesystem::directory_iterator(log_folder))
        if (entry.is_directory() && is_inside(entry.path(), log_folder))
            projects.push_back(entry.path().filename().string());
    std::ranges::sort(projects);
    return projects;
}

path base_folder(const path& log_folder, const std::string& project)
{
    if (project.empty())
        return log_folder;
    const std::vector<std::string> known = list_projects(log_folder); // the text comes from the browser
    if (std::ranges::find(known, project) == known.end())
        throw web::UserError("There is no project '" + project + "'");
    const path folder = log_folder / project / "logs";
    if (!is_inside(folder, log_folder))
        throw web::UserError("Logs folder '" + folder.string() + "' is not available");
    return folder;
}

std::vector<path> list_run_folders(const path& folder, const std::string& text)
{
    const std::string pattern = std::string(RunFolderConstants::GLOB_WILDCARD) + text;
    std::vector<path> found;
    for (const path& place : {folder, folder / "runs"})
        if (std::filesystem::is_directory(place))
            for (const auto& entry : std::filesystem::directory_iterator(place))
                if (fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0)
                    found.push_back(entry.path());
    return found;
}

path find_run_folder(const path& log_folder, const std::string& run, const std::string& project)
{
    if (run.empty())
        throw web::UserError("Scenario Run ID is empty");
    const path base = base_folder(log_folder, project);
    path folder = base / run;
    if (!run.starts_with("run")) {
        const std::vector<path> found = list_run_folders(folder.parent_path(), folder.filename().string());
        if (found.empty())
            throw web::UserError("Scenario Run ID '" + run + "' not found");
        if (found.size() > 1)
            throw web::UserError("Multiple run folders found for '" + run + "'");
        folder = found.front();
    }
    if (!std::filesystem::is_directory(folder) || !is_inside(folder, base))
        throw web::UserError("Run folder '" + run + "' is not available");
    return folder;
}

}
