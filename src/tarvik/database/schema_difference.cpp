#include "tarvik/database/schema_difference.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

struct SchemaObject
{
    std::string type, name, sql;

    // The database that was compared has it already.
    std::string create() const
    {
        std::string word = ascii_upper(type) + " ", text = sql;
        if (std::size_t at = text.find(word); at != text.npos)
            text.insert(at + word.size(), "IF NOT EXISTS ");
        return text + ";\n";
    }
    std::string drop() const
    {
        return fmt::format("DROP {} IF EXISTS \"{}\";\n", ascii_upper(type), replace_all(name, "\"", "\"\""));
    }
    bool operator==(const SchemaObject&) const = default;
};

std::vector<SchemaObject> objects_of(soci::session& session)
{
    std::vector<SchemaObject> objects;
    soci::rowset<soci::row> rows =
        (session.prepare
         << "SELECT type, name, sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE "
            "'sqlite_%' AND tbl_name <> 'alembic_version' ORDER BY rowid");
    for (const soci::row& row : rows)
        objects.push_back({row.get<std::string>(0), row.get<std::string>(1), row.get<std::string>(2)});
    return objects;
}

}

SchemaDifference difference_to_migrations(const DatabaseEngine& database,
                                          const std::vector<Migration>& migrations)
{
    if (!database.is_sqlite())
        throw ValueError(
            "Only the schema of an SQLite database can be turned into a migration. Write this one by "
            "hand.");
    auto expected_session = DatabaseEngine({.connection_url = "sqlite://"}).connect();
    for (const Migration& migration : migrations)
        for (const std::string& statement : sql_statements(read_file(migration.up)))
            *expected_session << statement;
    auto expected = objects_of(*expected_session), present = objects_of(*database.connect());

    SchemaDifference difference;
    for (const SchemaObject& object : present) {
        auto before = std::ranges::find(expected, object.name, &SchemaObject::name);
        if (before == expected.end()) {
            difference.up += object.create();
            difference.down = object.drop() + difference.down;
        } else if (*before != object)
            difference.up += fmt::format("-- Changed, write the statements for it by hand:\n-- {}\n",
                                         replace_all(object.sql, "\n", "\n-- "));
    }
    for (const SchemaObject& object : expected)
        if (std::ranges::find(present, object.name, &SchemaObject::name) == present.end()) {
            difference.up += object.drop();
            difference.down += object.create();
        }
    return difference;
}

}
