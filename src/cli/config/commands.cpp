/*
 * Describes the config command and its subcommands as plain data: names, help texts and what the
 * options take. Nothing is executed here. The functions that carry the commands out read the
 * options by their long name without dashes, so "--client-id" is asked for as "client-id"; an
 * option renamed here must be renamed there too.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

// Shared by several subcommands below. A short letter has meaning only within its own subcommand:
// -v is --verbose for validate and print but --value for set, and -k is --key for set and get but
// --api-key for login.
constexpr const char *VERBOSE = "-v, --verbose", *KEY = "-k, --key", *OUTPUT = "-o, --output";

// Login and logout share this option, so that both write to the same default place. It is not
// required: an empty path leads get_output_file to the backend configuration.
Option credentials_file()
{
    return {.names = OUTPUT,
            .takes = Takes::FILE_OR_FOLDER,
            .help = "Output file or directory where to store newly configured credentials. Default is "
                    "'{BACKEND_CONFIG}'"};
}

}

Command config_commands()
{
    // The two --config options differ: validate expects a file, remove the folder that holds the
    // token. --key may be repeated, and the order counts, as each further key goes one level
    // deeper: --key logger --key max_disk_size names max_disk_size inside logger.
    return {.name = "config",
            .help = "Settings of tarvik, and the account at the cloud service.",
            .commands = {
                {.name = "login",
                 .help = "Sets API credentials & validates them",
                 .options = {{.names = "-c, --client-id",
                              .help = "Client ID of your Tarvik account",
                              .is_required = true},
                             {.names = "-k, --api-key",
                              .takes = Takes::SECRET,
                              .help = "API key of your Tarvik account",
                              .is_required = true},
                             credentials_file()}},
                {.name = "logout",
                 .help = "Clears API credentials and removes API Bearer token from the cache",
                 .options = {credentials_file()}},
                {.name = "validate",
                 .help = "Validates API credentials",
                 .options = {{.names = "-c, --config",
                              .takes = Takes::FILE,
                              .help = "Path to the user config file. Default is '{USER_CONFIG}'"},
                             {.names = VERBOSE,
                              .takes = Takes::NOTHING,
                              .help = "Prints out additional information in case of failure"}}},
                {.name = "remove",
                 .help = "Removes API Bearer token from the cache",
                 .options = {{.names = "-c, --config",
                              .takes = Takes::FOLDER,
                              .help = "Directory where to remove the token from. Default is '{HOME_DIR}'"}}},
                {.name = "print",
                 .help = "Output Tarvik global-config",
                 .options = {{.names = VERBOSE, .takes = Takes::NOTHING, .help = "Print also unset values"},
                             {.names = "-r, --raw",
                              .takes = Takes::NOTHING,
                              .help = "Print raw config without formatting"}}},
                {.name = "set",
                 .help = "Set value of a key in Tarvik global-config",
                 .options = {{.names = KEY,
                              .help = "Key to set, use --key multiple times to set nested keys",
                              .is_required = true,
                              .is_repeatable = true},
                             {.names = "-v, --value", .help = "Value to set", .is_required = true},
                             {.names = OUTPUT,
                              .takes = Takes::FILE_OR_FOLDER,
                              .help = "Output file or directory where to store key and value. Default is "
                                      "'{BACKEND_CONFIG}'"}}},
                {.name = "get",
                 .help = "Get value of a key in Tarvik global-config",
                 .options = {{.names = KEY,
                              .help = "Key to get, use --key multiple times to get nested keys",
                              .is_required = true,
                              .is_repeatable = true}}},
                {.name = "paths", .help = "Show paths to Tarvik configuration files"},
            }};
}

}
