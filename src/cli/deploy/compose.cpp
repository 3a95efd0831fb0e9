/*
 * Runs Docker Compose on a copy of a service's compose file in the working folder. A caller
 * settles the folder, gets the copy, and builds a ComposeProject from it, whose commands all share
 * one file, name and set of variables.
 */
#include "cli/deploy/compose.h"

#include "cli/kit/console.h"
#include "cli/kit/interruption.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"

#include <iostream>

namespace tarvik::cli {

namespace {

std::filesystem::path compose_file(const std::filesystem::path& folder, const std::string& service)
{
    return folder / ("docker-compose_" + service + ".yaml");
}

// Waits in slices of 0.2 seconds, so that an interruption can end the wait between two of them. A
// failed end throws as well.
void wait_for_end(const ChildProcess& process, const ProgramStart& command)
{
    while (!process.wait(0.2))
        pause(0);
    check_success(process, command);
}

}

// A given folder is taken as it is, without a question or a check that it exists.
std::filesystem::path validate_deploy_directory(const std::filesystem::path& given)
{
    if (!given.empty())
        return given;
    const std::filesystem::path current = std::filesystem::current_path();
    if (current.filename() != "tarvik" && !confirm("Current directory is not 'tarvik', continue?"))
        throw RuntimeError("Deployment cancelled");
    return current;
}

std::filesystem::path setup_compose_file(const std::filesystem::path& folder, const std::string& service,
                                         Copy copy)
{
    const std::filesystem::path file = compose_file(folder, service);
    // An existing copy wins over the one in the resources, which keeps the user's changes.
    if (std::filesystem::exists(file))
        return file;
    if (copy == Copy::MUST_EXIST)
        throw FileNotFoundError("Could not find docker-compose file for '" + service + "'");
    std::filesystem::copy_file(resource_folder() / "deploy" / service / "docker-compose.yaml", file);
    return file;
}

ComposeProject::ComposeProject(std::filesystem::path compose_file, std::string name, DotEnv settings)
    : compose_file_(std::move(compose_file)), name_(std::move(name)), settings_(std::move(settings))
{
}

ProgramStart ComposeProject::command(const std::vector<std::string>& action) const
{
    // Options of Compose itself must stand before the action: docker compose -f
    // docker-compose_agent.yaml -p mine up -d.
    std::vector<std::string> arguments{"compose", "-f", compose_file_.filename().string()};
    if (!name_.empty())
        arguments.insert(arguments.end(), {"-p", name_});
    arguments.insert(arguments.end(), action.begin(), action.end());
    // The program starts in the file's folder, which is why -f gets the bare file name. Making the
    // path absolute first gives a name without a folder the current one as its parent.
    return {.program = "docker",
            .arguments = std::move(arguments),
            .variables = settings_.variables(),
            .folder = std::filesystem::absolute(compose_file_).parent_path()};
}

void ComposeProject::run(bool is_detached, const std::function<void(const ChildProcess&)>& work) const
{
    const Interruptible interruptible;
    const ProgramStart up =
        command(is_detached ? std::vector<std::string>{"up", "-d"} : std::vector<std::string>{"up"});
    const ChildProcess containers(up);
    try {
        work(containers);
    } catch (const std::exception&) {
        std::cerr << styled("Exception caught; killing services (press ctrl-C to force)", Style::ALARM,
                            stderr)
                  << std::endl;
        // Containers outlive the process that started them, so they are taken down before that
        // process is killed. The first exception then goes on to the caller.
        ProgramStart down = command({"down"});
        down.is_silent = true;
        run_program(down);
        containers.kill();
        throw;
    }
}

void ComposeProject::run(bool is_detached) const
{
    // A failed "up" throws inside the work and so takes down what had already started.
    run(is_detached, [&](const ChildProcess& containers) { wait_for_end(containers, command({"up"})); });
}

void ComposeProject::down() const
{
    run_program(command({"down"}));
}

void ComposeProject::stop(const std::filesystem::path& folder, const std::string& service,
                          const std::string& name, const std::string& missing)
{
    // The same name that setup_compose_file uses, so what was started from this folder is found
    // again.
    const std::filesystem::path file = compose_file(folder, service);
    if (std::filesystem::exists(file))
        ComposeProject(file, name).down();
    else
        print(styled(missing, Style::YELLOW));
}

}
