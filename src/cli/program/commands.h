#pragma once

#include "cli/kit/command.h"

// What can be typed. The tables stand beside the commands that they describe.
namespace tarvik::cli {

Command log_commands();
Command create_commands();
Command reader_commands();
Command deploy_commands();
Command config_commands();
Command test_connection_commands();
Command database_commands();

// The whole tool.
const Command& root_command();

}
