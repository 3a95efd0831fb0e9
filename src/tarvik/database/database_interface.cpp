#include "tarvik/database/database_interface.h"

#include "tarvik/config/load.h"
#include "tarvik/database/alembic_commands.h"
#include "tarvik/logging/logger.h"

#include <mutex>

namespace tarvik {

namespace {

Logger& logger()
{
    return get_logger("core.services.database.DatabaseInterface");
}

}

void DatabaseInterface::run_migrations_upgrade() const
{
    alembic_upgrade("head", false, alembic_config(config_));
}

void DatabaseInterface::run_migrations_downgrade(const std::string& revision) const
{
    alembic_downgrade(revision, false, alembic_config(config_));
}

bool DatabaseInterface::is_db_connectable() const
{
    try {
        engine_.connect();
        return true;
    } catch (const std::exception& error) {
        logger().exception("Cannot connect to database", error);
        return false;
    }
}

void DatabaseInterface::log_session_error(const std::exception& error)
{
    logger().exception("Session scope error", error);
}

DatabaseInterface& get_database_interface(const std::optional<DatabaseConfig>& db_config,
                                          bool disable_auto_create)
{
    static std::mutex mutex;
    static std::unique_ptr<DatabaseInterface> instance;
    std::scoped_lock lock(mutex);
    if (!instance) {
        auto made =
            std::make_unique<DatabaseInterface>(db_config ? *db_config : load_default_config().database);
        if (!disable_auto_create)
            made->create_db();
        instance = std::move(made);
    }
    return *instance;
}

}
