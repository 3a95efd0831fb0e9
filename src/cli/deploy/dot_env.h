#pragma once

#include "tarvik/record/mapping.h"

#include <filesystem>
#include <string>
#include <vector>

// Files of environment variables, KEY=value in each line, from which containers are started again. They hold
// passwords, so only their owner can read them.
namespace tarvik::cli {

class DotEnv
{
public:
    DotEnv(std::initializer_list<std::pair<std::string, std::string>> entries = {}) : entries_(entries) {}

    std::string get(std::string_view key) const; // empty where it is missing
    bool contains(std::string_view key) const;
    void set(const std::string& key, const std::string& value);
    std::vector<std::string> variables() const; // "KEY=value"

private:
    Mapping<std::string> entries_; // in the order of the file
};

DotEnv load_dot_env_file(const std::filesystem::path& file); // throws ValueError for a line without "="
void save_dot_env_file(const DotEnv& variables, const std::filesystem::path& file);

}
