#pragma once

#include <filesystem>
#include <soci/soci.h>
#include <string>
#include <vector>

namespace tarvik {

// One step of the schema: 0001_add_users.up.sql, and 0001_add_users.down.sql, which undoes it.
struct Migration
{
    std::string revision; // "0001"
    std::filesystem::path up, down;
};

// In the order of their numbers. Throws ValueError when two have the same.
std::vector<Migration> migrations_in(const std::filesystem::path& folder);
std::string revision_text(std::size_t number);

// The statements of a file, without what is only a comment.
std::vector<std::string> sql_statements(const std::string& text);

// The table that tells how far the schema has come; an empty text = no migration was made.
void create_version_table(soci::session& session);
std::string schema_revision(soci::session& session);

// One step from one revision to the next, up or down.
struct SchemaStep
{
    std::string from, to;
    std::filesystem::path script;
};
void make_step(soci::session& session, const SchemaStep& step); // completely or not at all
std::string printed_step(const SchemaStep& step);

}
