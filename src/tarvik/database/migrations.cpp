#include "tarvik/database/migrations.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>
#include <sqlite3.h>

namespace tarvik {

namespace {

bool is_only_comment(std::string_view sql)
{
    auto skip_past = [&](std::string_view end) {
        std::size_t found = sql.find(end);
        sql.remove_prefix(found == sql.npos ? sql.size() : found + end.size());
    };
    while (!sql.empty()) {
        if (sql.starts_with("--"))
            skip_past("\n");
        else if (sql.starts_with("/*"))
            skip_past("*/");
        else if (std::string_view(" \t\r\n;").find(sql.front()) != sql.npos)
            sql.remove_prefix(1);
        else
            return false;
    }
    return true;
}

}

std::string revision_text(std::size_t number)
{
    return fmt::format("{:04}", number);
}

std::vector<Migration> migrations_in(const std::filesystem::path& folder)
{
    static const std::string UP = ".up.sql";
    std::vector<Migration> migrations;
    if (!std::filesystem::exists(folder))
        return migrations;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        std::string name = file.path().filename().string();
        if (!name.ends_with(UP))
            continue;
        std::string stem = name.substr(0, name.size() - UP.size());
        migrations.push_back({stem.substr(0, stem.find('_')), file.path(), folder / (stem + ".down.sql")});
    }
    std::ranges::sort(migrations, {}, &Migration::revision);
    auto twin = std::ranges::adjacent_find(migrations, {}, &Migration::revision);
    if (twin != migrations.end())
        throw ValueError(
            fmt::format("Two migrations have the number {}: {} and {}. Give one of them the next free "
                        "number.",
                        twin->revision, twin->up.string(), std::next(twin)->up.string()));
    return migrations;
}

std::vector<std::string> sql_statements(const std::string& text)
{
    std::vector<std::string> statements;
    std::size_t start = 0;
    auto add = [&](std::string_view statement) {
        if (!is_only_comment(statement))
            statements.push_back(trim(statement));
    };
    for (std::size_t end = text.find(';'); end != text.npos; end = text.find(';', end + 1)) {
        // Semicolons also stand within texts, comments and triggers.
        std::string statement = text.substr(start, end + 1 - start);
        if (!sqlite3_complete(statement.c_str()))
            continue;
        add(statement);
        start = end + 1;
    }
    add(std::string_view(text).substr(start));
    return statements;
}

void create_version_table(soci::session& session)
{
    session << "CREATE TABLE IF NOT EXISTS alembic_version (version_num VARCHAR(32) NOT NULL PRIMARY KEY)";
}

std::string schema_revision(soci::session& session)
{
    std::string revision;
    session << "SELECT version_num FROM alembic_version", soci::into(revision);
    return session.got_data() ? revision : "";
}

void make_step(soci::session& session, const SchemaStep& step)
{
    soci::transaction transaction(session);
    if (!step.from.empty()) {
        soci::statement leave =
            (session.prepare << "DELETE FROM alembic_version WHERE version_num = :revision",
             soci::use(step.from));
        leave.execute(true);
        if (leave.get_affected_rows() != 1)
            throw RuntimeError("Another process changed the schema of the database meanwhile. Try again.");
    }
    if (!step.to.empty())
        session << "INSERT INTO alembic_version (version_num) VALUES (:revision)", soci::use(step.to);
    for (const std::string& statement : sql_statements(read_file(step.script)))
        session << statement;
    transaction.commit();
}

std::string printed_step(const SchemaStep& step)
{
    auto name = [](const std::string& revision) { return revision.empty() ? "base" : revision; };
    std::string text = fmt::format("-- {} -> {}\nBEGIN;\n", name(step.from), name(step.to));
    for (const std::string& statement : sql_statements(read_file(step.script)))
        text += statement + (statement.ends_with(';') ? "\n" : ";\n");
    return text + "COMMIT;\n";
}

}
