#include "tarvik/config/load.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/record/yaml.h"

#include <cstdlib>
#include <vector>

namespace tarvik {

namespace {

using std::filesystem::path;

struct Layer
{
    path file;
    Value settings;
};

Layer load_layer(const path& file)
{
    Value settings = load_config_yaml(file);
    if (!settings.is_map() && !settings.is_null())
        warn("The file '" + file.string() +
             "' is left out of the configuration: it holds no mapping of settings.");
    return {file, std::move(settings)};
}

bool is_file(const path& file)
{
    std::error_code ignored;
    return std::filesystem::exists(file, ignored) && !std::filesystem::is_directory(file, ignored);
}

Layer load_layer_if_there(const std::optional<path>& file)
{
    return file && is_file(*file) ? load_layer(*file) : Layer();
}

std::optional<path> replaced_user_config(const std::optional<path>& user_config)
{
    const char* file = std::getenv(CONFIG_ENV_NAME.data());
    if (!file || !is_file(file))
        return user_config;
    warn_deprecated("Using " + std::string(CONFIG_ENV_NAME) +
                    " environment variable is deprecated, please follow new configuration options at "
                    "https://docs.tarvik.invalid/configuration to set-up your configuration.");
    return file;
}

// How many steps of "logger.buffer.text_limit" a layer has.
std::size_t known_depth(const Value& settings, const std::vector<std::string>& steps)
{
    const Value* at = &settings;
    for (std::size_t depth = 0; depth < steps.size(); ++depth) {
        at = at->is_map() ? at->as_map().find(steps[depth]) : nullptr;
        if (!at)
            return depth;
    }
    return steps.size();
}

// The file that the value at a path came from: the last one that knows the most of it.
const path& file_of(const std::string& field, const std::vector<Layer>& layers)
{
    auto steps = split(field.substr(0, field.find('[')), ".");
    const Layer* found = &layers.front();
    std::size_t most = 0;
    for (const Layer& layer : layers)
        if (std::size_t depth = known_depth(layer.settings, steps); depth > 0 && depth >= most) {
            most = depth;
            found = &layer;
        }
    return found->file;
}

// The last file that has one of the fields.
const path* file_with(std::initializer_list<std::string> fields, const std::vector<Layer>& layers)
{
    const path* found = nullptr;
    for (const Layer& layer : layers)
        for (const std::string& field : fields)
            if (auto steps = split(field, "."); known_depth(layer.settings, steps) == steps.size())
                found = &layer.file;
    return found;
}

// A folder that came from somebody else could have the user's key sent to a server of theirs.
void warn_of_strange_server(const std::vector<Layer>& layers)
{
    const path* server = file_with({"vision_server.hostname", "vision_server.api_url"}, layers);
    const path* key = file_with({"credentials.api_key"}, layers);
    std::error_code ignored;
    if (server && key && *server != *key &&
        std::filesystem::equivalent(std::filesystem::absolute(*server).parent_path(), ".", ignored))
        warn("The recognition server that '" + server->string() + "' names gets the key from '" +
             key->string() +
             "'. If you don't know that server, delete it there. If you do, put its key beside it.");
}

}

Value load_config_yaml(const path& file)
{
    std::string text = read_file(file);
    if (valid_utf8(text) != text)
        throw ValueError("The file '" + file.string() + "' cannot be read. Save it in the encoding UTF-8.");
    try {
        return parse_yaml(text);
    } catch (const ValueError& error) {
        throw ValueError("The file '" + file.string() + "' cannot be read. " + error.message());
    }
}

void save_config_yaml(const path& file, const Value& data)
{
    write_file(file, to_yaml(data, {.sort_keys = true}), FileAccess::owner_only);
}

ValueMap recursive_dict_merge(const Value& dict_1, const Value& dict_2)
{
    ValueMap merged = dict_1.is_map() ? dict_1.as_map() : ValueMap();
    if (!dict_2.is_map())
        return merged;
    for (const auto& [key, value] : dict_2.as_map()) {
        const Value* present = value.is_map() ? merged.find_key(key) : nullptr;
        merged.set(key, present ? Value(recursive_dict_merge(*present, value)) : value);
    }
    return merged;
}

TarvikConfig load_config(const path& default_config, const std::optional<path>& backend_config,
                         const std::optional<path>& user_config)
{
    std::vector<Layer> layers{load_layer(default_config), load_layer_if_there(backend_config),
                              load_layer_if_there(replaced_user_config(user_config))};
    Value merged = recursive_dict_merge(layers[0].settings,
                                        recursive_dict_merge(layers[1].settings, layers[2].settings));
    try {
        auto config = from_value<TarvikConfig>(merged);
        warn_of_strange_server(layers);
        return config;
    } catch (const ValidationError& error) {
        std::vector<Problem> problems = error.problems();
        for (Problem& problem : problems)
            problem.message += " (in '" + file_of(problem.path, layers).string() + "')";
        throw ValidationError("The configuration", std::move(problems));
    }
}

TarvikConfig load_default_config(const std::optional<path>& backend_config,
                                 const std::optional<path>& user_config)
{
    const ConfigPaths& paths = config_paths();
    return load_config(paths.default_config, backend_config.value_or(paths.backend_config),
                       user_config.value_or(paths.user_config));
}

}
