/*
 * Finds the settings file to write and merges new settings into it.
 */
#include "cli/config/configuration_file.h"

#include "tarvik/base/errors.h"
#include "tarvik/config/load.h"

namespace tarvik::cli {

std::filesystem::path get_output_file(const std::filesystem::path& given)
{
    if (given.empty())
        return config_paths().backend_config;
    // A path that does not exist yet counts as a file, not a folder.
    return std::filesystem::is_directory(given) ? given / "config.yaml" : given;
}

void update_configuration(const TarvikConfig& new_config, const std::filesystem::path& output_file)
{
    Value old;
    if (std::filesystem::exists(output_file))
        old = load_config_yaml(output_file);
    // A missing file leaves old null, which passes; a list or bare text stops here, before the
    // file is overwritten.
    if (!old.is_map() && !old.is_null())
        throw ValueError("The file '" + output_file.string() +
                         "' holds no mapping of settings. Choose another one with --output, or repair it.");
    save_config_yaml(output_file,
                     recursive_dict_merge(old, to_value(new_config, {.json = true, .only_given = true})));
}

}
