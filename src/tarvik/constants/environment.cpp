#include "tarvik/constants/environment.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"

#include <algorithm>

extern char** environ;

namespace tarvik {

namespace {

std::optional<std::string> find(const Environment& environment, std::string_view name)
{
    auto found = environment.find(std::string(name));
    return found == environment.end() ? std::nullopt : std::optional(found->second);
}

int whole_number(std::string_view name, const std::string& text)
{
    if (auto number = number_from<int>(trim(text)))
        return *number;
    throw ValueError("The environment variable " + std::string(name) + " must be a whole number, not " +
                     printed(text) + ".");
}

}

Environment process_environment()
{
    Environment environment;
    for (char** entry = environ; entry && *entry; ++entry) {
        std::string_view text = *entry;
        if (auto equals = text.find('='); equals != text.npos)
            environment.emplace(text.substr(0, equals), text.substr(equals + 1));
    }
    return environment;
}

RuntimeEnvironment read_runtime_environment(const Environment& environment)
{
    RuntimeEnvironment read;
    if (auto debug = find(environment, TARVIK_DEBUG_KEY))
        read.debug = whole_number(TARVIK_DEBUG_KEY, *debug);
    read.in_prefect = std::ranges::any_of(
        environment, [](const auto& entry) { return entry.first.starts_with("PREFECT__"); });
    if (auto folder = find(environment, SCENARIO_CONFIG_FOLDER_KEY); folder && !folder->empty())
        read.scenario_config_folder = *folder;
    if (auto kind = find(environment, TarvikEnv::ENV_VARIABLE_NAME))
        read.tarvik_env = *kind;
    return read;
}

const RuntimeEnvironment& runtime_environment()
{
    static const RuntimeEnvironment environment = read_runtime_environment(process_environment());
    return environment;
}

}
