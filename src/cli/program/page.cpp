#include "cli/kit/help.h"
#include "cli/program/commands.h"

#include <iostream>

// Writes all commands as a page of the docs.
int main()
{
    for (const tarvik::cli::Command& command : tarvik::cli::root_command().commands)
        std::cout << tarvik::cli::markdown(command, "tarvik " + command.name, 2);
}
