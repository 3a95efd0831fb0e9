#pragma once

#include "tarvik/database/engine.h"

#include <filesystem>
#include <optional>
#include <string>

namespace tarvik {

// Where the migrations lie, and the database that they change.
struct AlembicConfig
{
    std::filesystem::path script_location;
    DatabaseConfig database;
};

// Reads the file alembic.ini of a folder; throws FileNotFoundError when there is none. Without a database it
// is that of the runtime's configuration.
AlembicConfig alembic_config(std::optional<DatabaseConfig> database = {},
                             const std::filesystem::path& folder = {}); // default: the runtime's own

// A revision is "head", "base", a number of steps such as "+2" or "-1", or the number of a migration. A dry
// run prints the SQL statements and changes nothing. Throws ValueError for a revision that does not exist.
void alembic_upgrade(const std::string& revision = "head", bool dry_run = false,
                     const AlembicConfig& config = alembic_config());
void alembic_downgrade(const std::string& revision = "-1", bool dry_run = false,
                       const AlembicConfig& config = alembic_config());

// Makes the two files of a new migration, up and down. `autogenerate` fills them with what the database has
// and the migrations do not make, for SQLite.
std::filesystem::path alembic_revision(const std::string& message = {}, bool autogenerate = false,
                                       const AlembicConfig& config = alembic_config());

}
