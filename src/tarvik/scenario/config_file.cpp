/*
 * Finds a scenario's configuration file, turns its YAML into a mapping and derives attribute names
 * from keys. The three public functions share no state and do not call one another: the parser
 * takes text that has already been read and needs the path only for its error messages. A missing
 * folder or file ends in FileNotFoundError, unusable content in ValueError.
 */
#include "tarvik/scenario/config_file.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/environment.h"
#include "tarvik/record/yaml.h"
#include "tarvik/text/normalize.h"

#include <cctype>
#include <cstdlib>

namespace tarvik {

namespace {

constexpr const char* OLD_FOLDER_KEY = "CONFIG_PATH";

std::optional<std::filesystem::path> config_folder(const std::optional<std::filesystem::path>& file_dir)
{
    // The first source that names a folder wins, even when the file is missing there; the later
    // ones are then not tried. An empty CONFIG_PATH or `file_dir` counts as not set.
    if (const auto& folder = runtime_environment().scenario_config_folder)
        return folder;
    if (const char* folder = std::getenv(OLD_FOLDER_KEY); folder && *folder) {
        warn("Using CONFIG_PATH environment variable is deprecated. Use TARVIK__CONFIG_FOLDER instead.");
        return folder;
    }
    return file_dir && !file_dir->empty() ? file_dir : std::nullopt;
}

// Of ASCII texts only.
bool is_upper(char c)
{
    return std::isupper(static_cast<unsigned char>(c));
}
bool is_name_part(char c)
{
    return std::isalnum(static_cast<unsigned char>(c));
}

// Whether a word begins here: at the S of "smtpServer", and at the P of "HTTPProxy".
bool begins_word(std::string_view text, std::size_t at)
{
    if (at == 0 || !is_upper(text[at]) || !is_name_part(text[at - 1]))
        return false;
    // In "HTTPProxy" the second P follows a capital, so only the small r behind it makes it a
    // beginning. The first P has a capital behind it and stays with "HTTP".
    bool small_follows = at + 1 < text.size() && std::islower(static_cast<unsigned char>(text[at + 1]));
    return !is_upper(text[at - 1]) || small_follows;
}

}

std::filesystem::path resolve_config_path(const std::optional<std::filesystem::path>& file_dir,
                                          const std::string& file_name)
{
    auto folder = config_folder(file_dir);
    if (!folder)
        throw FileNotFoundError("Configuration folder is not set");
    auto path = *folder / file_name;
    if (!std::filesystem::is_regular_file(path))
        throw FileNotFoundError("Configuration file do not exist at '" + path.string() + "'");
    return path;
}

ValueMap parse_scenario_config(std::string_view yaml, const std::filesystem::path& file)
{
    try {
        Value document = parse_yaml(yaml);
        if (document.is_null())
            return {};
        // This error is caught below as well, which puts the name of the file in front of it.
        if (!document.is_map())
            throw ValueError("It must hold a mapping, such as 'robot:', not a " + document.type_name() + ".");
        return document.as_map();
    } catch (const ValueError& error) {
        throw ValueError("The file '" + file.string() + "' cannot be read. " + error.message());
    }
}

std::string safe_attribute_name(std::string_view key)
{
    std::string text = to_ascii(key);
    if (!text.empty() && std::ispunct(static_cast<unsigned char>(text.back())))
        text.pop_back();
    std::string name;
    for (std::size_t i = 0; i < text.size(); ++i) {
        bool separates = !is_name_part(text[i]) || begins_word(text, i);
        // No underscore is added at the start or behind another one, so "a - b" gives "a_b".
        if (separates && !name.empty() && name.back() != '_')
            name += '_';
        if (is_name_part(text[i]))
            name += text[i];
    }
    if (name.ends_with('_'))
        name.pop_back();
    return ascii_lower(std::move(name));
}

}
