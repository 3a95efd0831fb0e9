#include "tarvik/database/alembic_commands.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/config/load.h"
#include "tarvik/database/migrations.h"
#include "tarvik/database/schema_difference.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <boost/property_tree/ini_parser.hpp>
#include <boost/property_tree/ptree.hpp>
#include <fmt/format.h>
#include <iostream>

namespace tarvik {

namespace {

constexpr const char* CONFIG_FILE = "alembic.ini";

// The migrations and how many of them the database has.
class Schema
{
public:
    Schema(const AlembicConfig& config, bool dry_run)
        : migrations_(migrations_in(config.script_location)),
          session_(DatabaseEngine(config.database).connect()), dry_run_(dry_run),
          made_(position(present_revision()))
    {
    }

    int made() const { return made_; }
    int target(const std::string& revision) const;
    void move_to(int target);

private:
    int count() const { return static_cast<int>(migrations_.size()); }
    std::string revision(int made) const { return made ? migrations_.at(made - 1).revision : ""; }
    std::string present_revision();
    int position(const std::string& revision) const;

    const std::vector<Migration> migrations_;
    const std::unique_ptr<soci::session> session_;
    const bool dry_run_;
    int made_;
};

std::string Schema::present_revision()
{
    if (!dry_run_)
        create_version_table(*session_);
    try {
        return schema_revision(*session_);
    } catch (const soci::soci_error&) {
        if (dry_run_) // it has no such table yet
            return "";
        throw;
    }
}

int Schema::position(const std::string& revision) const
{
    if (revision.empty())
        return 0;
    auto found = std::ranges::find(migrations_, revision, &Migration::revision);
    if (found == migrations_.end())
        throw ValueError(
            fmt::format("There is no migration '{}'. Known are {} migrations, up to '{}'. A newer version "
                        "of tarvik may have changed the database.",
                        revision, count(), this->revision(count())));
    return static_cast<int>(found - migrations_.begin()) + 1;
}

int Schema::target(const std::string& revision) const
{
    if (revision == "head")
        return count();
    if (revision == "base")
        return 0;
    auto number = number_from<int>(revision);
    if (!number || (!revision.starts_with('+') && !revision.starts_with('-')))
        return position(number ? revision_text(*number) : revision);
    int target = made_ + *number;
    if (target < 0 || target > count())
        throw ValueError(fmt::format("The database has {} of {} migrations, so it cannot move by {}.", made_,
                                     count(), revision));
    return target;
}

void Schema::move_to(int target)
{
    while (made_ != target) {
        bool up = made_ < target;
        int next = up ? made_ + 1 : made_ - 1;
        const Migration& migration = migrations_.at(std::min(made_, next));
        SchemaStep step{revision(made_), revision(next), up ? migration.up : migration.down};
        if (dry_run_)
            std::cout << printed_step(step) << std::flush;
        else
            make_step(*session_, step);
        made_ = next;
    }
}

void write_new(const std::filesystem::path& path, const std::string& comment, const std::string& statements)
{
    write_file(path, fmt::format("-- {}\n{}", comment, statements));
}

}

AlembicConfig alembic_config(std::optional<DatabaseConfig> database, const std::filesystem::path& folder)
{
    std::filesystem::path place = folder.empty() ? resource_folder() / "database" : folder;
    if (!std::filesystem::exists(place / CONFIG_FILE))
        throw FileNotFoundError(fmt::format("{} not found in {}", CONFIG_FILE, place.string()));
    boost::property_tree::ptree settings;
    boost::property_tree::read_ini((place / CONFIG_FILE).string(), settings);
    return {place / settings.get<std::string>("alembic.script_location"),
            database ? *database : load_default_config().database};
}

void alembic_upgrade(const std::string& revision, bool dry_run, const AlembicConfig& config)
{
    Schema schema(config, dry_run);
    int target = schema.target(revision);
    if (target < schema.made())
        throw ValueError(
            fmt::format("The database is beyond revision '{}' already. Downgrade it instead.", revision));
    schema.move_to(target);
}

void alembic_downgrade(const std::string& revision, bool dry_run, const AlembicConfig& config)
{
    Schema schema(config, dry_run);
    int target = schema.target(revision);
    if (target > schema.made())
        throw ValueError(
            fmt::format("The database has not reached revision '{}' yet. Upgrade it instead.", revision));
    schema.move_to(target);
}

std::filesystem::path alembic_revision(const std::string& message, bool autogenerate,
                                       const AlembicConfig& config)
{
    auto migrations = migrations_in(config.script_location);
    int last = migrations.empty() ? 0 : number_from<int>(migrations.back().revision).value_or(0);
    std::string name = revision_text(last + 1);
    for (char letter : ascii_lower(to_ascii(message)))
        if (std::isalnum(static_cast<unsigned char>(letter)))
            name += (name.size() == 4 ? "_" : "") + std::string(1, letter);
        else if (name.back() != '_')
            name += '_';
    while (name.ends_with('_'))
        name.pop_back();

    SchemaDifference difference;
    if (autogenerate)
        difference = difference_to_migrations(DatabaseEngine(config.database), migrations);
    std::string title = replace_all(message, "\n", " ");
    std::filesystem::create_directories(config.script_location);
    std::filesystem::path up = config.script_location / (name + ".up.sql");
    write_new(config.script_location / (name + ".down.sql"), "Undoes: " + title, difference.down);
    write_new(up, title, difference.up);
    return up;
}

}
