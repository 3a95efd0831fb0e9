#include "cli/deploy/dot_env.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik::cli {

std::string DotEnv::get(std::string_view key) const
{
    auto found = std::ranges::find(entries_, key, &std::pair<std::string, std::string>::first);
    return found == entries_.end() ? "" : found->second;
}

bool DotEnv::contains(std::string_view key) const
{
    return std::ranges::find(entries_, key, &std::pair<std::string, std::string>::first) != entries_.end();
}

void DotEnv::set(const std::string& key, const std::string& value)
{
    auto found = std::ranges::find(entries_, key, &std::pair<std::string, std::string>::first);
    if (found == entries_.end())
        entries_.emplace_back(key, value);
    else
        found->second = value;
}

std::vector<std::string> DotEnv::variables() const
{
    std::vector<std::string> lines;
    for (const auto& [key, value] : entries_)
        lines.push_back(key + "=" + value);
    return lines;
}

DotEnv load_dot_env_file(const std::filesystem::path& file)
{
    DotEnv variables;
    int number = 0;
    for (const std::string& written : split(read_file(file), "\n")) {
        ++number;
        const std::string line = trim(written);
        if (line.empty() || written.starts_with("#"))
            continue;
        const auto equals = line.find('=');
        if (equals == line.npos)
            throw ValueError("Line " + std::to_string(number) + " of '" + file.string() +
                             "' holds no KEY=value.");
        variables.set(line.substr(0, equals), line.substr(equals + 1));
    }
    return variables;
}

void save_dot_env_file(const DotEnv& variables, const std::filesystem::path& file)
{
    std::string text;
    for (const std::string& line : variables.variables()) {
        if (line.find_first_of("\r\n") != line.npos)
            throw ValueError("The value of " + line.substr(0, line.find('=')) +
                             " must not hold a line break.");
        text += line + "\n";
    }
    write_file(file, text, FileAccess::owner_only);
}

}
