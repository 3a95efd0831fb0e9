/*
 * Shows, reads and changes settings from the command line. Settings are handled as nested maps: a
 * list of keys leads from the outermost map inward, for reading through find and for writing by
 * wrapping the value in one map per key. Settings are printed with masking on, and changes are
 * converted to TarvikConfig before they reach the file.
 */
#include "cli/config/settings.h"

#include "cli/config/configuration_file.h"
#include "cli/kit/console.h"
#include "tarvik/base/ascii.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/config/load.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik::cli {

namespace {

// Tries the narrowest type first: "TRUE" gives true, "42" a whole number, "1.5" a double, and what
// is left stays text. A sign fails the test for digits, so "-5" goes on to the double.
Value value_from(const std::string& text)
{
    const std::string lower = ascii_lower(text);
    if (lower == "true" || lower == "false")
        return lower == "true";
    const bool has_digits_only = !text.empty() && std::ranges::all_of(text, ascii::is_digit);
    if (const auto whole = number_from<std::int64_t>(text); whole && has_digits_only)
        return *whole;
    if (const auto number = number_from<double>(text))
        return *number;
    return text;
}

std::string printed_path(const std::vector<std::string>& keys) // ('logger', 'max_disk_size')
{
    std::vector<std::string> names;
    std::ranges::transform(keys, std::back_inserter(names),
                           [](const std::string& key) { return printed(key); });
    return "(" + join(names, ", ") + (names.size() == 1 ? ",)" : ")");
}

// Gives null when a key is missing or the way leads through something other than a map. The result
// points into settings, which must outlive it.
const Value* find(const Value& settings, const std::vector<std::string>& keys)
{
    const Value* value = &settings;
    for (const std::string& key : keys)
        value = value && value->is_map() ? value->as_map().find(key) : nullptr;
    return value;
}

}

void print_settings(const Arguments& arguments)
{
    const Value settings = to_value(load_default_config(), {.json = true,
                                                            .mask_values = true,
                                                            .human_readable = !arguments.flag("raw"),
                                                            .only_given = !arguments.flag("verbose")});
    print(to_json(settings, {.indent = 4, .ascii = true}));
}

void set_setting(const Arguments& arguments)
{
    const std::vector<std::string> keys = arguments.texts("key");
    Value setting = value_from(arguments.text("value"));
    // Wraps from the last key outward: keys logger and max_disk_size with 5 give {max_disk_size:
    // 5}, then {logger: {max_disk_size: 5}}.
    for (auto key = keys.rbegin(); key != keys.rend(); ++key)
        setting = ValueMap{{*key, std::move(setting)}};
    // An exception in this conversion leaves the file untouched, as writing comes after.
    const TarvikConfig config = from_value<TarvikConfig>(setting);
    update_configuration(config, get_output_file(arguments.path("output")));
    if (!find(to_value(config, {.json = true}), keys))
        print_warning("There is no setting " + printed_path(keys) +
                      ", so nothing has changed. 'tarvik config print -v' shows all.");
}

void get_setting(const Arguments& arguments)
{
    const std::vector<std::string> keys = arguments.texts("key");
    const Value settings = to_value(load_default_config(), {.json = true, .mask_values = true});
    const Value* value = find(settings, keys);
    print("key=" + printed_path(keys) +
          (value ? " value=" + printed(*value) : std::string(" not found in configuration.")));
}

void show_paths(const Arguments&)
{
    const ConfigPaths& paths = config_paths();
    print("Home directory:\t" + paths.home_dir.string() + "\n");
    print("Default config:\t" + paths.default_config.string());
    print("Backend config:\t" + paths.backend_config.string());
    print("User config:\t" + paths.user_config.string());
    if (const char* file = std::getenv(CONFIG_ENV_NAME.data());
        file && std::filesystem::is_regular_file(file))
        print("\nDEPRECATED config:\t" + std::string(file));
}

}
