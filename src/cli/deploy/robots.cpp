/*
 * Starts, restarts and stops agents and workers as compose projects, and can also run an agent
 * directly with Python. A start function collects its arguments into settings, saves them in the
 * work directory and hands them to run; a restart takes them from that saved file, so it needs an
 * earlier start. Starting an agent further requires the server's settings file in the same
 * directory, since the secret key is taken from there.
 */
#include "cli/deploy/robots.h"

#include "cli/deploy/compose.h"
#include "cli/kit/console.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"

#include <cstdlib>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <iostream>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

// One agent or one worker, a compose project of its own.
struct Robot
{
    // Used in file names, in messages and to select the compose file, and make_data_folders
    // compares it with "agent".
    std::string kind; // "agent"
    std::string name;

    // Agent "a1" has ".env_agent_a1". With the kind in the name, an agent and a worker of the same
    // name can share a directory.
    std::string settings_file() const { return ".env_" + kind + "_" + name; }
};

Robot agent(const Arguments& arguments)
{
    return {"agent", arguments.text("agent-name")};
}

Robot worker(const Arguments& arguments)
{
    return {"worker", arguments.text("worker-name")};
}

// Data of agents lies below the current folder, that of workers beside their compose file.
void make_data_folders(const Robot& robot, const path& compose_file)
{
    const bool is_agent = robot.kind == "agent";
    const path data = is_agent ? path("prefect-data") : compose_file.parent_path() / "prefect-v3-data";
    // Agent "a1" gets prefect-data/a1/logs and prefect-data/a1/volume. Folders that exist are left
    // as they are, so a restart keeps their data.
    for (const char* folder : {"logs", "volume"})
        std::filesystem::create_directories(data / robot.name / folder);
    if (is_agent)
        std::filesystem::create_directories(data / robot.name / "prefect");
}

// Takes the settings by value: PWD is added to this copy and does not get into the file that the
// callers saved.
void run(const Robot& robot, const path& compose_file, DotEnv settings, bool is_detached)
{
    // Checked before the folders are made, so that a missing compose file leaves no empty data
    // folders behind.
    if (!std::filesystem::is_regular_file(compose_file))
        throw FileNotFoundError("Could not find docker-compose file '" + compose_file.string() + "' for " +
                                robot.kind + " '" + robot.name + "'");
    make_data_folders(robot, compose_file);
    settings.set("PWD", std::filesystem::current_path().string()); // where the data of agents lies
    ComposeProject(compose_file, robot.name, settings).run(is_detached);
}

// The agent must get the key that the server was set up with, so a missing file and an empty key
// both stop the start.
std::string secret_key_of_server(const path& folder)
{
    const path file = folder / ENV_SERVER_FILE;
    if (!std::filesystem::exists(file))
        throw FileNotFoundError("Could not find " + file.string() + " file, please set-up server first.");
    std::string key = load_dot_env_file(file).get("TARVIK_SECRET_KEY");
    if (key.empty())
        throw ValueError("Could not find TARVIK_SECRET_KEY in " + file.string() +
                         " file, please set-up server first.");
    return key;
}

std::string python_path() // with this installation's package first
{
    const char* given = std::getenv("PYTHONPATH");
    // Python searches the entries from left to right, so the package's folder has to come before
    // what the user had set. The colon is added only if the variable exists.
    return "PYTHONPATH=" + python_folder().string() + (given ? ":" + std::string(given) : "");
}

// Starts from the saved settings instead of arguments. With needs_version, a file that has no
// TARVIK_VERSION is refused; without it, the start goes on.
void restart(const Robot& robot, const Arguments& arguments, bool needs_version)
{
    const path folder = arguments.path("work-dir"), file = folder / robot.settings_file();
    if (!std::filesystem::is_regular_file(file))
        throw FileNotFoundError("Could not find " + file.string() + " file, please set-up " + robot.kind +
                                " first.");
    DotEnv settings = load_dot_env_file(file);
    // Comes before the version checks, so --update also helps a file that names no version. Saving
    // makes later restarts use the new version as well.
    if (arguments.flag("update")) {
        settings.set("TARVIK_VERSION", VERSION);
        save_dot_env_file(settings, file);
    }
    if (needs_version && !settings.contains("TARVIK_VERSION"))
        throw ValueError("The file " + file.string() + " names no TARVIK_VERSION. Add it with --update.");
    // A mere warning, as an older container may be started on purpose. After --update the versions
    // are equal and nothing is printed.
    if (const std::string version = settings.get("TARVIK_VERSION"); version != VERSION)
        std::cerr << "You are starting " << robot.kind << "-container with version " << version
                  << ", but tarvik-package version is " << VERSION
                  << ". Use --update option to update the container." << std::endl;
    // The compose file must be there from the earlier start, unlike in the start functions, which
    // do not ask for MUST_EXIST.
    run(robot, setup_compose_file(folder, robot.kind, Copy::MUST_EXIST), settings, arguments.flag("detach"));
}

}

void start_agent(const Arguments& arguments)
{
    const Robot robot = agent(arguments);
    const path folder = validate_deploy_directory(arguments.path("work-dir"));
    const path compose_file = setup_compose_file(folder, robot.kind);
    // Labels and limits belong together by position: labels "a" and "b" with limits "2" and "5"
    // are stored as "a,b" and "2,5". Unequal counts would break the pairs and are refused before
    // the settings are saved.
    const std::vector<std::string> labels = arguments.texts("label"), limits = arguments.texts("max-flows");
    if (labels.size() != limits.size())
        throw ValueError(
            fmt::format("Length of agent_labels ({}) must be equal to length of agent_max_flows ({})",
                        labels.size(), limits.size()));
    // If the secret key cannot be found, building this list throws and no settings file is
    // written. An empty project name falls back to the agent's name.
    const DotEnv settings{
        {"AGENT_NAME", robot.name},
        {"PREFECT_PROJECT_NAME",
         arguments.text("project-name").empty() ? robot.name : arguments.text("project-name")},
        {"ROBOT_STREAM_PORT", arguments.text("stream-port")},
        {"TARVIK_VERSION", VERSION},
        {"GIT_REPO_URL", arguments.text("git-url")},
        {"TZ", arguments.text("timezone")},
        {"TARVIK_SECRET_KEY", secret_key_of_server(folder)},
        {"AGENT_LABELS", join(labels, ",")},
        {"AGENT_MAX_FLOWS", join(limits, ",")},
    };
    // Saved before the run, so start-env finds the settings even if the containers fail to start.
    save_dot_env_file(settings, folder / robot.settings_file());
    run(robot, compose_file, settings, arguments.flag("detach"));
}

void restart_agent(const Arguments& arguments)
{
    // For an agent the saved file must name a version, unless --update supplies it.
    restart(agent(arguments), arguments, true);
}

void stop_agent(const Arguments& arguments)
{
    ComposeProject::stop(arguments.path("work-dir"), "agent", agent(arguments).name,
                         "No Agent docker-compose file found. Cannot stop it.");
}

// Runs the agent as a Python process without compose. Labels and limits arrive here as two
// comma-separated texts, not as repeated options.
void run_agent_here(const Arguments& arguments)
{
    const std::vector<std::string> labels = split(arguments.text("label"), ",");
    std::vector<int> limits;
    for (const std::string& text : split(arguments.text("max-flows"), ",")) {
        // Spaces around a number are accepted, so "2, 5" gives 2 and 5, while an empty or
        // non-numeric part is reported with its text.
        const auto limit = number_from<int>(trim(text));
        if (!limit)
            throw bad_value("--max-flows", "'" + text + "' is no whole number.");
        limits.push_back(*limit);
    }
    if (labels.size() != limits.size())
        throw ValueError(
            fmt::format("Different number of labels({}) and max-flows({})", labels.size(), limits.size()));
    std::vector<std::string> literals;
    // The labels go into Python source, so they are turned into literals first; the limits are
    // parsed integers and can be inserted directly.
    for (const std::string& label : labels)
        literals.push_back(printed(label));
    // The limits are the first argument and the labels the second. PYTHONPATH is passed along so
    // that the import finds the package of this installation.
    run_program({.program = "/usr/bin/python3",
                 .arguments = {"-c", fmt::format("from tarvik.modules.prefect.agent import TarvikAgent\n"
                                                 "TarvikAgent([{}], [{}]).start()",
                                                 fmt::join(limits, ", "), join(literals, ", "))},
                 .variables = {python_path()}});
}

// Follows the steps of start_agent but takes no secret key, so it does not need the server's
// settings file.
void start_worker(const Arguments& arguments)
{
    const Robot robot = worker(arguments);
    const path folder = validate_deploy_directory(arguments.path("work-dir"));
    const path compose_file = setup_compose_file(folder, robot.kind);
    const DotEnv settings{
        {"WORKER_NAME", robot.name},
        {"TARVIK_VERSION", VERSION},
        {"GIT_REPO_URL", arguments.text("git-url")},
        {"ROBOT_STREAM_PORT", arguments.text("stream-port")},
        {"TZ", arguments.text("timezone")},
        {"WORK_POOL", arguments.text("work-pool")},
    };
    save_dot_env_file(settings, folder / robot.settings_file());
    run(robot, compose_file, settings, arguments.flag("detach"));
}

void restart_worker(const Arguments& arguments)
{
    // A worker's file may lack the version; restart then warns at most and still starts it.
    restart(worker(arguments), arguments, false);
}

void stop_worker(const Arguments& arguments)
{
    // Stopping needs just the directory, kind and name; the saved settings are not read here.
    ComposeProject::stop(arguments.path("work-dir"), "worker", worker(arguments).name,
                         "No Worker docker-compose file found. No operation performed.");
}

}
