/*
 * Carries out the database commands. Those that alter the database first ask for consent, then
 * hand over to the database interface or to Alembic.
 */
#include "cli/database/schema.h"

#include "cli/kit/console.h"
#include "tarvik/database/alembic_commands.h"
#include "tarvik/database/database_interface.h"

namespace tarvik::cli {

namespace {

// With --yes the question is never put, which suits scripts. A refusal throws Aborted, so callers
// must call this before they touch anything.
void confirm_unless_told(const Arguments& arguments, const std::string& work)
{
    if (!arguments.flag("yes") && !confirm("Are you sure you want to " + work + " the database?"))
        throw Aborted();
}

}

void reset_database(const Arguments& arguments)
{
    confirm_unless_told(arguments, "reset");
    const DatabaseInterface& database = get_database_interface();
    print("Dropping database...");
    // Dropping comes first so that create_db starts from nothing.
    database.drop_db();
    print("Creating database...");
    database.create_db();
}

void upgrade_database(const Arguments& arguments)
{
    confirm_unless_told(arguments, "upgrade");
    print("Upgrading database...");
    alembic_upgrade(arguments.text("revision"), arguments.flag("dry-run"));
}

void downgrade_database(const Arguments& arguments)
{
    confirm_unless_told(arguments, "downgrade");
    print("Downgrading database...");
    alembic_downgrade(arguments.text("revision"), arguments.flag("dry-run"));
}

void add_revision(const Arguments& arguments)
{
    print("Creating migration file...");
    // Shows the user what Alembic made, as the message still has to be followed by editing or
    // checking it.
    print(alembic_revision(arguments.text("message"), arguments.flag("autogenerate")).string());
}

}
