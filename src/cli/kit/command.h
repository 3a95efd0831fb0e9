#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tarvik::cli {

enum class Takes
{
    NOTHING, // a switch
    TEXT,
    SECRET, // a text that is asked for, unseen, where it is missing
    INTEGER,
    FILE,
    FOLDER,
    FILE_OR_FOLDER,
    NEW_FOLDER, // which need not exist
};

struct Option
{
    std::string names; // "-o, --output"; the last one is what `Arguments` knows it by
    Takes takes = Takes::TEXT;
    std::string help;      // {HOME_DIR}, {BACKEND_CONFIG} and {USER_CONFIG} are filled in when it is shown
    std::string otherwise; // its value where it is not given, unless empty
    bool is_required = false;
    bool is_repeatable = false;

    std::vector<std::string> all_names() const; // "-o", "--output"
    std::string name() const;                   // "output"
};

// What can be typed, and what the help and the docs say of it. A command with commands is a group.
struct Command
{
    std::string name;
    std::string help;
    std::vector<Option> options;
    std::vector<Command> commands;
    std::string section = "Commands"; // under which the help of its group lists it

    const Command* find(std::string_view name) const;
};

const Option& help_option();

}
