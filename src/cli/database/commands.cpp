/*
 * Describes the database commands as data: their names, help, options and defaults. Nothing is
 * carried out here; the functions in schema.cpp read the values by the long name of an option
 * without its dashes, such as "dry-run", so both places must change together.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

// Skips the question that reset, upgrade and downgrade ask first.
const Option YES{.names = "-y, --yes", .takes = Takes::NOTHING, .help = "Don't ask."};
// Offered where migrations run; reset doesn't read it.
const Option DRY_RUN{.names = "-n, --dry-run",
                     .takes = Takes::NOTHING,
                     .help = "Only print the SQL statements that would be executed."};

}

// The defaults differ in reach: upgrade goes on to the newest migration, downgrade takes back a
// single one. The revision command has no --yes because it asks nothing, and its message is
// required as the handler reads it unconditionally.
Command database_commands()
{
    return {.name = "database",
            .help = "Make, change and reset the tables of the database.",
            .commands = {
                {.name = "reset", .help = "Reset database to initial state", .options = {YES}},
                {.name = "upgrade",
                 .help = "Upgrade database to latest version",
                 .options = {YES,
                             {.names = "-r, --revision",
                              .help = "How far to upgrade: the number of a migration, +1 for one more, or "
                                      "head for the newest.",
                              .otherwise = "head"},
                             DRY_RUN}},
                {.name = "downgrade",
                 .help = "Downgrade database to previous version",
                 .options = {YES,
                             {.names = "-r, --revision",
                              .help = "How far to downgrade: the number of a migration, -1 for one less, or "
                                      "base for an empty database.",
                              .otherwise = "-1"},
                             DRY_RUN}},
                {.name = "revision",
                 .help = "Create a new migration file",
                 .options = {{.names = "-m, --message", .help = "Revision message.", .is_required = true},
                             {.names = "-a, --autogenerate",
                              .takes = Takes::NOTHING,
                              .help = "Autogenerate the revision file from the current database state."}}},
            }};
}

}
