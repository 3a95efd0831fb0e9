/*
 * Fills the folder of a new project and adds numbered scenarios to it. Both commands describe the
 * files they want as a tree of Folder and File, and init_folder_structure writes what is missing,
 * so a second run adds only files that have since gone.
 */
#include "cli/create/project.h"

#include "cli/create/structure.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/version.h"
#include "tarvik/ipc/child_process.h"

#include <algorithm>
#include <fmt/format.h>
#include <regex>

namespace tarvik::cli {

namespace {

// An existing hook counts as installed. Of the failures, a missing program gets a message of its
// own; others pass through unchanged.
void install_hooks(const std::filesystem::path& root)
{
    if (std::filesystem::exists(root / ".git/hooks/pre-commit"))
        return;
    try {
        run_program({.program = "pre-commit", .arguments = {"install"}, .folder = root});
    } catch (const FileNotFoundError&) {
        throw RuntimeError("pre-commit is not installed. Please install it first - "
                           "https://pypi.org/project/pre-commit/ - or leave it out with --no-pre-commit.");
    }
}

// story_04 after story_03.
std::string next_story(const std::filesystem::path& folder)
{
    // Nine digits at most keep std::stoi, and the 1 added later, within an int.
    static const std::regex NUMBERED("story_([0-9]{1,9}).*");
    int highest = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().filename().string();
        // The whole name must match, so story_04_login counts as 4 and story_draft not at all. The
        // name needs a variable of its own because the match points into it.
        if (std::smatch parts; entry.is_directory() && std::regex_match(name, parts, NUMBERED))
            highest = std::max(highest, std::stoi(parts[1]));
    }
    // Gaps stay: story_01 and story_03 give story_04. An empty folder gives story_01, and 99 is
    // followed by story_100.
    return fmt::format("story_{:02}", highest + 1);
}

}

void create_project(const Arguments& arguments)
{
    const std::filesystem::path root =
        arguments.has("project-root") ? arguments.path("project-root") : std::filesystem::current_path();
    // Comes before the first file is written, so a missing pre-commit leaves no half-filled
    // project.
    if (!arguments.flag("no-pre-commit"))
        install_hooks(root);
    init_folder_structure(
        root, {
                  Folder{"data", {File{".keep"}, File{"main_config.yaml"}}},
                  Folder{"flows", {File{".keep"}}},
                  Folder{"images", {File{".keep"}}},
                  Folder{"src", {Folder{"common", {File{"__init__.py"}}}, File{"__init__.tmpl.py"}}},
                  File{".gitignore"},
                  File{".gitlab-ci.yml"},
                  File{".pre-commit-config.yaml"},
                  File{"pyproject.tmpl.toml", {}, {{"python_version", "py311"}}},
                  File{"README.md"},
                  File{"requirements.tmpl.txt", {}, {{"tarvik_version", VERSION}}},
              });
}

void create_scenario(const Arguments& arguments)
{
    const std::filesystem::path folder = arguments.path("story-folder");
    const std::string story = next_story(folder);
    // For story_02 this makes story_02/__init__.py and story_02/main_story_02.py, the latter
    // rendered with the story's name.
    init_folder_structure(
        folder, {Folder{story,
                        {File{"__init__.py"},
                         File{"main_story.tmpl.py", "main_" + story + ".py", {{"story_name", story}}}}}});
}

}
