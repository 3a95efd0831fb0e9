#pragma once

#include "tarvik/database/engine.h"

#include <optional>
#include <type_traits>
#include <utility>

namespace tarvik {

// The SQL database of the runtime. Its schema is made by migrations.
class DatabaseInterface
{
public:
    explicit DatabaseInterface(DatabaseConfig config) : config_(std::move(config)), engine_(config_) {}

    const DatabaseConfig& config() const { return config_; }
    const DatabaseEngine& engine() const { return engine_; }

    void create_db() const { run_migrations_upgrade(); }
    void drop_db() const { run_migrations_downgrade("base"); }
    void run_migrations_upgrade() const;
    void run_migrations_downgrade(const std::string& revision = "-1") const;
    bool is_db_connectable() const;

    // Does some work in a session of its own. Its changes are kept when it ends, and undone when it throws:
    //
    //   database.session_scope([&](soci::session& session) {
    //       session << "INSERT INTO users (name) VALUES (:name)", soci::use(name);
    //   });
    //
    template <class Work>
    std::invoke_result_t<Work, soci::session&> session_scope(Work&& work) const
    {
        auto session = engine_.connect();
        soci::transaction transaction(*session);
        try {
            if constexpr (std::is_void_v<std::invoke_result_t<Work, soci::session&>>) {
                work(*session);
                transaction.commit();
            } else {
                auto result = work(*session);
                transaction.commit();
                return result;
            }
        } catch (const std::exception& error) {
            log_session_error(error);
            throw;
        }
    }

private:
    static void log_session_error(const std::exception& error);

    const DatabaseConfig config_;
    const DatabaseEngine engine_;
};

// The database of this process. The first call makes it, with the runtime's configuration where none is
// given, and brings its schema up to date; later calls ignore their arguments.
DatabaseInterface& get_database_interface(const std::optional<DatabaseConfig>& db_config = {},
                                          bool disable_auto_create = false);

// Wraps a function that needs a database: called with null, it gets that of the process.
template <class Function>
auto inject_db(Function function)
{
    return [function = std::move(function)](DatabaseInterface* db, auto&&... arguments) -> decltype(auto) {
        return function(db ? *db : get_database_interface(), std::forward<decltype(arguments)>(arguments)...);
    };
}

}
