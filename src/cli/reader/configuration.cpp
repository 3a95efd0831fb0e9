/*
 * Turns a YAML file of settings into column enumerators, and makes the folder a command writes its
 * results to. Names are checked while loading, so a misspelt column ends the command before a
 * document is read.
 */
#include "cli/reader/configuration.h"

#include "tarvik/base/errors.h"
#include "tarvik/config/load.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/record/enumeration.h"

namespace tarvik::cli {

// Keeps the order and the duplicates of the names and stops at the first bad one. The description
// is put before the message, so that the user learns which setting holds the bad name.
std::vector<DataColumnNames> column_name_validation(const ValueList& names, const std::string& description)
{
    std::vector<DataColumnNames> columns;
    for (const Value& name : names) {
        try {
            columns.push_back(enum_from<DataColumnNames>(name));
        } catch (const ValueError& error) {
            throw ValueError("Invalid column name in " + description + ", " + error.message());
        }
    }
    return columns;
}

StatsConfig load_config(const std::filesystem::path& file)
{
    StatsConfig config;
    if (file.empty())
        return config;
    const Value settings = load_config_yaml(file);
    // A null setting gives an empty list, while a single value is refused with a hint:
    // "required_column: total" is answered with "[total]" as the form to write.
    auto columns = [&](const std::string& key) {
        const Value& names = settings[key];
        if (!names.is_null() && !names.is_list())
            throw ValueError("'" + key + "' in '" + file.string() + "' must be a list, such as [" +
                             (names.is_text() ? names.as_text() : "invoice_number") + "].");
        return column_name_validation(names.is_null() ? ValueList() : names.as_list(),
                                      key + " configuration");
    };
    config.required_columns = columns("required_column");
    const auto exported = columns("export_value");
    config.export_columns = {exported.begin(), exported.end()};
    // Each entry maps a column to its header in the file with the true values. One name goes into
    // the validation, so it either throws or returns exactly one column, and front() is valid.
    if (settings["map_column"].is_map())
        for (const auto& [name, header] : settings["map_column"].as_map())
            config.mapping_columns[column_name_validation({name}, "map_column configuration").front()] =
                header.as_text();
    return config;
}

std::filesystem::path create_run_log_folder(const std::filesystem::path& base, const std::string& script_name)
{
    const LogRunFolder folder{.date = DateTime::now_local(),
                              .script_name = script_name,
                              .run_id = tarvik_run_id(),
                              .root_folder = base};
    // Makes just the last level of the path. The folder above must exist, or this throws.
    std::filesystem::create_directory(folder.full_path());
    return folder.full_path();
}

}
