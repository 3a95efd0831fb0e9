/*
 * Keeps environment variables in order and moves them between memory, KEY=value files and the
 * variables of a child process.
 */
#include "cli/deploy/dot_env.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

namespace tarvik::cli {

std::string DotEnv::get(std::string_view key) const
{
    // A missing key and an empty value look alike here; contains tells them apart.
    const std::string* value = entries_.find(key);
    return value ? *value : "";
}

bool DotEnv::contains(std::string_view key) const
{
    return entries_.contains(key);
}

void DotEnv::set(const std::string& key, const std::string& value)
{
    entries_[key] = value;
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
        // Counts blank lines and comments too, so the number in the message is that of the file.
        ++number;
        const std::string line = trim(written);
        if (line.empty() || written.starts_with("#"))
            continue;
        const auto equals = line.find('=');
        if (equals == line.npos)
            throw ValueError("Line " + std::to_string(number) + " of '" + file.string() +
                             "' holds no KEY=value.");
        // Splits at the first "=": A=b=c gives the key A and the value b=c, and A= an empty value.
        // Of two lines with one key the later wins.
        variables.set(line.substr(0, equals), line.substr(equals + 1));
    }
    return variables;
}

void save_dot_env_file(const DotEnv& variables, const std::filesystem::path& file)
{
    std::string text;
    for (const std::string& line : variables.variables()) {
        // A line break would turn the rest of a value into a line of its own. The message names
        // just the key, which keeps the value off the screen, and nothing has been written yet.
        if (line.find_first_of("\r\n") != line.npos)
            throw ValueError("The value of " + line.substr(0, line.find('=')) +
                             " must not hold a line break.");
        text += line + "\n";
    }
    write_file(file, text, FileAccess::owner_only);
}

}
