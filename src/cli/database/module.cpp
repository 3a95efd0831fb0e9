/*
 * Connects each database command with the function in schema.cpp that carries it out.
 */
#include "cli/kit/module.h"
#include "cli/database/schema.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"database reset", reset_database}, {"database upgrade", upgrade_database},
                {"database downgrade", downgrade_database}, {"database revision", add_revision})
