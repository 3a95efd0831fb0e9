#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <utility>
#include <vector>

namespace tarvik::editor {

// What the blocks of a scenario wrote, to be made into a script by the package's script.py.
struct ScriptParts
{
    std::string body;
    std::vector<std::pair<std::string, std::string>> pictures;     // names, and files of numpy
    std::vector<std::pair<std::string, std::string>> code_modules; // names, and code of the user
    int animation_timeout = 0;
    int implicit_wait_timeout = 0;
    std::string locale_name;
    ValueMap locale_formats;
    std::vector<std::string> robots; // that can do what the blocks do: "DesktopRobot", "WebRobot", "RDPRobot"
    std::string vault;               // the id of its scenario
    std::vector<std::pair<std::string, std::string>> secrets; // keys in it, and the blocks that need them
    std::vector<std::string> vault_entries;                   // that expressions may name
};

std::string write_script(const ScriptParts& parts);
std::string write_statements(const ScriptParts& parts); // without the function around them

}
