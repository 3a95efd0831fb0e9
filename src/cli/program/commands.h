#pragma once

#include "cli/kit/command.h"

// What can be typed. The tables stand beside the commands that they describe.
namespace tarvik::cli {

Command config_commands();

// The whole tool.
const Command& root_command();

}
