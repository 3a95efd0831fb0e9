/*
 * Writes Prefect flow files by filling templates with values drawn from the command's options.
 * Scripts are reduced to a path inside the project, so that the flow names them independently of
 * where the project lies. Version 1 yields two files, for production and test; version 3 yields
 * one, with an import name and an entry point. File names and values are gathered first, and
 * init_folder_structure gets them in one call at the end.
 */
#include "cli/create/flows.h"

#include "cli/create/structure.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

// The root counts as a part of its own: "/home/x" becomes "/", "home" and "x".
std::vector<path> parts_of(const path& file)
{
    return {file.begin(), file.end()};
}

template <class Iterator>
path joined(Iterator begin, Iterator end)
{
    path whole;
    for (; begin != end; ++begin)
        whole /= *begin;
    return whole;
}

path story_path(const path& script) // from the folder "src" on
{
    // canonical makes the path absolute, so a "src" above the current folder is found too; it
    // throws when the script does not exist.
    const std::vector<path> parts = parts_of(std::filesystem::canonical(script));
    const auto source = std::ranges::find(parts, path("src"));
    if (source == parts.end())
        throw bad_value("-sp, --script-path",
                        "Script path must contain a 'src' directory, got '" + script.string() + "'.");
    return joined(source, parts.end());
}

struct PlacedInProject
{
    path flows_folder, script;
};

// Both from the folder that holds them.
PlacedInProject place(const path& flows_folder, const path& script)
{
    const std::vector<path> flows = parts_of(std::filesystem::canonical(expand_home(flows_folder))),
                            file = parts_of(std::filesystem::canonical(expand_home(script)));
    // Finds where the paths part: /work/app/flows and /work/app/src/a.py share "/", "work" and
    // "app", which leaves flows and src/a.py.
    const auto [own_flows, own_file] = std::ranges::mismatch(flows, file);
    // Absolute paths share at least "/", so fewer than two common parts means no common folder.
    if (own_flows - flows.begin() < 2)
        throw ValueError("Paths '" + flows_folder.string() + "' and '" + script.string() +
                         "' are not in the same project.");
    return {joined(own_flows, flows.end()), joined(own_file, file.end())};
}

// Only the last part loses its ending; the folders are taken as they are.
std::string import_name(const path& script) // src.story_01.main_story_01
{
    std::vector<std::string> names;
    for (const path& part : script.parent_path())
        names.push_back(part.string());
    names.push_back(script.stem().string());
    return join(names, ".");
}

// A slash would otherwise make folders of the name: feature/x becomes feature_x.
std::string as_file_name(std::string branch) // feature/x
{
    std::ranges::replace_if(
        branch, [](char sign) { return sign == '/' || sign == '\\'; }, '_');
    return branch;
}

}

void create_prefect_v1_flow(const Arguments& arguments)
{
    const path root = arguments.has("project-root") ? arguments.path("project-root") : ".";
    const path flows = root / "flows";
    if (!std::filesystem::exists(flows))
        throw FileNotFoundError("Flows folder '" + flows.string() +
                                "' does not exist. Create project first.");
    const std::string story = story_path(arguments.path("script-path")).string();
    const std::string stem = arguments.path("script-path").stem().string();
    // The two files differ in ending, debug value, branch and flow name; the other values are the
    // same for both.
    auto flow = [&](const char* ending, const char* debug, const std::string& branch,
                    const std::string& name) {
        return File{"flow_v1.tmpl.py",
                    stem + ending,
                    {{"tarvik_debug_value", debug},
                     {"checkout_branch", branch},
                     {"prefect_flow", name},
                     {"tarvik_config_path", ""},
                     {"story_path", story},
                     {"prefect_env", arguments.text("prefect-env")},
                     {"prefect_project", arguments.text("prefect-project")}}};
    };
    const std::string name = arguments.text("prefect-flow");
    init_folder_structure(flows, {flow("_prod.py", "0", arguments.text("master-branch"), name),
                                  flow("_test.py", "1", arguments.text("develop-branch"), "[TEST] " + name)});
}

void create_prefect_v3_flow(const Arguments& arguments)
{
    const path flows = arguments.path("flows-folder"), script = arguments.path("scenario-script");
    const PlacedInProject placed = place(flows, script);
    const std::string branch = arguments.text("git-branch"), suffix = arguments.flag("debug") ? "_debug" : "";
    // For main_story_01.py, branch feature/x and --debug this gives
    // flow_main_story_01_feature_x_debug.py. The branch itself keeps its slash in the template
    // values below.
    const std::string file = "flow_" + script.stem().string() + "_" + as_file_name(branch) + suffix + ".py";
    // Without --cron the value stays empty, which is different from an empty text.
    const Value cron = arguments.has("cron") ? Value(arguments.text("cron")) : Value();
    init_folder_structure(flows,
                          {File{"flow_v3.tmpl.py",
                                file,
                                {{"git_branch", branch},
                                 {"scenario_import", import_name(placed.script)},
                                 {"prefect_flow_name", arguments.text("flow-name")},
                                 {"prefect_source_dir", "."},
                                 {"prefect_flow_entrypoint", (placed.flows_folder / file).string() + ":main"},
                                 {"prefect_deployment_name", branch + suffix},
                                 {"prefect_deployment_work_pool_name", arguments.text("work-pool-name")},
                                 {"prefect_deployment_work_queue_name", arguments.text("work-queue-name")},
                                 {"prefect_deployment_cron", cron},
                                 {"tarvik_debug_value", suffix.empty() ? "0" : "1"}}}});
}

}
