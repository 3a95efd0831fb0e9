#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/database/alembic_commands.h"
#include "tarvik/database/database_interface.h"
#include "tarvik/database/migrations.h"

#include <fstream>
#include <gmock/gmock.h>

namespace tarvik {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Database : public testing::Test
{
protected:
    TemporaryFolder temporary;
    std::filesystem::path file = temporary.path() / "my = data.db";
    DatabaseConfig database{.connection_url = "sqlite:///" + file.string()};
    AlembicConfig config{temporary.path() / "migrations", database};

    void migration(const std::string& name, const std::string& up, const std::string& down)
    {
        std::filesystem::create_directories(config.script_location);
        std::ofstream(config.script_location / (name + ".up.sql")) << up;
        std::ofstream(config.script_location / (name + ".down.sql")) << down;
    }
    void two_migrations()
    {
        migration(
            "0001_users",
            "-- people; and more\nCREATE TABLE users (name TEXT);\n"
            "CREATE TABLE log (name TEXT);\n"
            "CREATE TRIGGER note AFTER INSERT ON users BEGIN INSERT INTO log VALUES (';' || new.name); END;\n"
            "/* the end */",
            "DROP TABLE users; DROP TABLE log;");
        migration("0002_doors", "CREATE TABLE doors (name TEXT)", "DROP TABLE doors");
    }
    std::vector<std::string> tables()
    {
        std::vector<std::string> names;
        DatabaseInterface(database).session_scope([&](soci::session& session) {
            soci::rowset<std::string> rows =
                (session.prepare << "SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name");
            names.assign(rows.begin(), rows.end());
        });
        return names;
    }
};

TEST_F(Database, moves_its_schema_up_and_down)
{
    two_migrations();
    alembic_upgrade("+1", false, config);
    EXPECT_THAT(tables(), ElementsAre("alembic_version", "log", "users"));
    alembic_upgrade("head", false, config);
    alembic_upgrade("head", false, config);
    EXPECT_THAT(tables(), ElementsAre("alembic_version", "doors", "log", "users"));
    alembic_downgrade("-1", false, config);
    EXPECT_THAT(tables(), ElementsAre("alembic_version", "log", "users"));
    alembic_upgrade("2", false, config);
    alembic_downgrade("0001", false, config);
    alembic_downgrade("base", false, config);
    EXPECT_THAT(tables(), ElementsAre("alembic_version"));

    for (const char* revision : {"+3", "-1", "0007", "heads"})
        EXPECT_THROW(alembic_upgrade(revision, false, config), ValueError) << revision;
    EXPECT_THROW(alembic_downgrade("0001", false, config), ValueError);
}

TEST_F(Database, only_prints_in_a_dry_run)
{
    two_migrations();
    testing::internal::CaptureStdout();
    alembic_upgrade("head", true, config);
    std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_THAT(printed, HasSubstr("CREATE TABLE users (name TEXT);"));
    EXPECT_THAT(printed, HasSubstr("CREATE TABLE doors (name TEXT);"));
    EXPECT_THAT(tables(), ElementsAre());
}

TEST_F(Database, undoes_a_migration_that_fails)
{
    two_migrations();
    migration("0003_broken", "CREATE TABLE windows (name TEXT); CREATE TABLE users (name TEXT);", "");
    EXPECT_THROW(alembic_upgrade("head", false, config), std::exception);
    EXPECT_THAT(tables(), ElementsAre("alembic_version", "doors", "log", "users"));
    migration("0003_broken", "CREATE TABLE windows (name TEXT);", "");
    alembic_upgrade("head", false, config);
    EXPECT_THAT(tables(), testing::Contains("windows"));
}

TEST_F(Database, refuses_migrations_that_it_cannot_order)
{
    two_migrations();
    migration("0002_windows", "", "");
    EXPECT_THROW(alembic_upgrade("head", false, config), ValueError);
    std::filesystem::remove(config.script_location / "0002_windows.up.sql");
    alembic_upgrade("head", false, config);
    std::filesystem::remove(config.script_location / "0002_doors.up.sql");
    EXPECT_THROW(alembic_upgrade("head", false, config),
                 ValueError); // the database is newer than the program
}

TEST_F(Database, writes_new_migrations)
{
    two_migrations();
    alembic_upgrade("head", false, config);
    EXPECT_EQ(alembic_revision("Přidej klíče!", false, config).filename(), "0003_pridej_klice.up.sql");
    DatabaseInterface(database).session_scope([](soci::session& session) {
        session << "CREATE TABLE keys (name TEXT)";
        session << "CREATE INDEX by_name ON keys (name)";
        session << "DROP TABLE doors";
    });
    auto script = alembic_revision("keys", true, config);
    EXPECT_EQ(script.filename(), "0004_keys.up.sql");
    EXPECT_THAT(sql_statements(read_file(script)),
                ElementsAre(testing::HasSubstr("CREATE TABLE IF NOT EXISTS keys (name TEXT);"),
                            "CREATE INDEX IF NOT EXISTS by_name ON keys (name);",
                            "DROP TABLE IF EXISTS \"doors\";"));
    alembic_upgrade("head", false, config);
    alembic_downgrade("-1", false, config);
    EXPECT_THAT(tables(), ElementsAre("alembic_version", "doors", "log", "users"));
}

TEST_F(Database, keeps_a_session_whole)
{
    DatabaseInterface interface(database);
    std::string name = "O'Brien'); DROP TABLE users; --";
    interface.session_scope([&](soci::session& session) {
        session << "CREATE TABLE users (name TEXT)";
        session << "INSERT INTO users VALUES (:name)", soci::use(name);
    });
    RecordingHandler log;
    EXPECT_THROW(interface.session_scope([](soci::session& session) {
        session << "DELETE FROM users";
        throw KeyError("no such key");
    }),
                 KeyError);
    EXPECT_THAT(log.messages(), ElementsAre("Session scope error"));
    EXPECT_EQ(interface.session_scope([](soci::session& session) {
        std::string found;
        session << "SELECT name FROM users", soci::into(found);
        return found;
    }),
              name);
}

TEST_F(Database, tells_whether_it_can_be_reached)
{
    EXPECT_TRUE(DatabaseInterface(database).is_db_connectable());
    for (auto [address, reason] : {std::pair("postgresql://me:hush-hush@127.0.0.1:1/data", "127.0.0.1"),
                                   {"postgresql://127.0.0.1:1/data?password=hush", "127.0.0.1"},
                                   {"postgresql://me:hush@[::1]x/data", "unexpected character"}}) {
        RecordingHandler log;
        EXPECT_FALSE(DatabaseInterface({.connection_url = address}).is_db_connectable());
        ASSERT_THAT(log.messages(), ElementsAre("Cannot connect to database"));
        EXPECT_THAT(log.records()[0].exception_text, HasSubstr(reason));
        EXPECT_THAT(log.records()[0].exception_text, testing::Not(HasSubstr("hush")));
    }
    EXPECT_THROW(DatabaseInterface({.connection_url = "data.db"}), ValueError);
}

TEST_F(Database, logs_statements_on_request)
{
    database.echo = true;
    RecordingHandler log;
    tables();
    EXPECT_THAT(log.messages(), testing::Contains(HasSubstr("FROM sqlite_master")));
}

TEST_F(Database, is_one_for_the_process)
{
    DatabaseConfig unreachable{.connection_url =
                                   "sqlite:///" + (temporary.path() / "no" / "folder.db").string()};
    EXPECT_THROW(get_database_interface(unreachable), ConnectionError);
    DatabaseInterface& first = get_database_interface(database);
    EXPECT_EQ(first.config().connection_url, database.connection_url);
    EXPECT_THAT(tables(), testing::Contains("alembic_version"));
    EXPECT_EQ(&get_database_interface(unreachable), &first);

    DatabaseInterface own(database);
    auto used = inject_db([](DatabaseInterface& db) { return &db; });
    EXPECT_EQ(used(nullptr), &first);
    EXPECT_EQ(used(&own), &own);
}

TEST_F(Database, needs_its_configuration_file)
{
    EXPECT_THROW(
        {
            try {
                alembic_config(database, temporary.path());
            } catch (const FileNotFoundError& error) {
                EXPECT_EQ(error.message(), "alembic.ini not found in " + temporary.path().string());
                throw;
            }
        },
        FileNotFoundError);
    EXPECT_EQ(alembic_config(database).database.connection_url, database.connection_url);
}

}

}
