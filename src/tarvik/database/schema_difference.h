#pragma once

#include "tarvik/database/engine.h"
#include "tarvik/database/migrations.h"

#include <string>
#include <vector>

namespace tarvik {

struct SchemaDifference
{
    std::string up, down; // SQL statements
};

// What a migration must do so that the migrations make the tables, indexes, views and triggers which the
// database has. Throws ValueError when that is no SQLite database.
SchemaDifference difference_to_migrations(const DatabaseEngine& database,
                                          const std::vector<Migration>& migrations);

}
