#pragma once

#include "cli/deploy/dot_env.h"
#include "tarvik/ipc/child_process.h"

#include <functional>

// Groups of containers, run by Docker Compose from a working folder. It holds a copy of what describes them,
// which users may change, and their settings.
namespace tarvik::cli {

inline constexpr const char* ENV_SERVER_FILE = ".env_server";

// The one given, else the current folder; asks whether that one is meant, unless it is named "tarvik".
std::filesystem::path validate_deploy_directory(const std::filesystem::path& given);

// The copy for a service, made where it is missing, or else FileNotFoundError.
enum class Copy
{
    MAY_BE_MADE,
    MUST_EXIST
};
std::filesystem::path setup_compose_file(const std::filesystem::path& folder, const std::string& service,
                                         Copy copy = Copy::MAY_BE_MADE);

class ComposeProject
{
public:
    ComposeProject(std::filesystem::path compose_file, std::string name = {}, DotEnv settings = {});

    // Starts the containers and does some work with the process that runs them. Whatever breaks that off, the
    // user's Ctrl-C included, takes the containers down again.
    void run(bool is_detached, const std::function<void(const ChildProcess& containers)>& work) const;
    void run(bool is_detached) const; // until they end, or stand
    void down() const;

    // Takes down the containers of a service. Without a copy there is nothing to do, which `missing` tells.
    static void stop(const std::filesystem::path& folder, const std::string& service, const std::string& name,
                     const std::string& missing);

private:
    ProgramStart command(const std::vector<std::string>& action) const;

    const std::filesystem::path compose_file_;
    const std::string name_;
    const DotEnv settings_;
};

}
