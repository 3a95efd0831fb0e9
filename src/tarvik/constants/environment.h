#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// The names and values of a process environment. What follows from them is a pure function wherever it is a
// rule, so that every platform's rules can be tested on one.
using Environment = std::map<std::string, std::string>;
Environment process_environment();

#if defined(_WIN32)
inline constexpr std::string_view SYSTEM_NAME = "windows";
#elif defined(__APPLE__)
inline constexpr std::string_view SYSTEM_NAME = "darwin";
#else
inline constexpr std::string_view SYSTEM_NAME = "linux";
#endif

inline constexpr std::string_view TARVIK_DEBUG_KEY = "TARVIK_DEBUG";
inline constexpr std::string_view SCENARIO_CONFIG_FOLDER_KEY = "TARVIK__CONFIG_FOLDER";

struct TarvikEnv
{
    static constexpr std::string_view ENV_VARIABLE_NAME = "TARVIK_ENV";
    static constexpr std::string_view ENV_DOCKER = "docker";
    static constexpr std::string_view ENV_DESKTOP = "desktop";
};

struct RobotEnv
{
    static constexpr std::string_view ENV_VARIABLE_NAME =
        "TARVIK_ROBOT_ENV"; // the JSON description of a robot
    static constexpr std::string_view ROBOT_TYPE_KEY = "robot_type";
};

struct RuntimeEnvironment
{
    int debug = 0; // not 0: a debugging run
    bool in_prefect = false;
    std::optional<std::filesystem::path> scenario_config_folder;
    std::string tarvik_env{TarvikEnv::ENV_DESKTOP};

    bool in_docker() const { return tarvik_env == TarvikEnv::ENV_DOCKER; }
};

RuntimeEnvironment read_runtime_environment(const Environment& environment);

// Read once, at the first call; `import tarvik` makes it. Later changes of the environment have no effect.
const RuntimeEnvironment& runtime_environment();

}
