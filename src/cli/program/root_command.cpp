/*
 * Builds the command tree of the tool, with version first and the groups after it.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

const Command& root_command()
{
    // Built at the first call and then kept until the program ends, so pointers into the tree stay
    // valid.
    static const Command root = [] {
        Command tool{.name = "tarvik",
                     .help = "Settings, tests and tools of the robots.",
                     .commands = {{.name = "version",
                                   .help = "Print the version of tarvik.",
                                   .section = "Miscellaneous Commands"}}};
        // Each group is copied, as the elements of an initializer list are const and could be
        // neither changed nor moved.
        for (Command group : {log_commands(), create_commands(), reader_commands(), deploy_commands(),
                              config_commands(), test_connection_commands(), database_commands()}) {
            group.section = "Action Commands";
            tool.commands.push_back(std::move(group));
        }
        return tool;
    }();
    return root;
}

}
