/*
 * Declares the handlers of the database commands, which take their options parsed.
 */
#pragma once

#include "cli/kit/arguments.h"

namespace tarvik::cli {

void reset_database(const Arguments& arguments);
void upgrade_database(const Arguments& arguments);
void downgrade_database(const Arguments& arguments);
void add_revision(const Arguments& arguments);

}
