#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::cli {

// Something was typed that the command doesn't take. The tool shows how to use it, and ends with status 2.
struct UsageError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// Names the option as the user knows it: "Invalid value for '-r' / '--run': ...".
UsageError bad_value(const std::string& names, const std::string& reason);

// What was typed behind a command, checked and with the defaults filled in. Options are known by their last
// names without hyphens.
class Arguments
{
public:
    bool flag(std::string_view name) const;
    std::string text(std::string_view name) const; // empty where there is none
    std::filesystem::path path(std::string_view name) const;
    std::optional<int> integer(std::string_view name) const;
    std::vector<std::string> texts(std::string_view name) const; // of an option that may be repeated
    std::vector<std::filesystem::path> paths(std::string_view name) const;
    bool has(std::string_view name) const;

    std::map<std::string, std::vector<std::string>, std::less<>> values; // of every option of the command

private:
    const std::vector<std::string>& of(std::string_view name) const;
};

}
