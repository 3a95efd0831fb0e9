#include "tarvik/database/engine.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>
#include <soci/sqlite3/soci-sqlite3.h>

namespace tarvik {

namespace {

constexpr int SECONDS_TO_WAIT_FOR_WRITERS = 5;

std::string sqlite_target(std::string_view path)
{
    if (path.starts_with('/'))
        path.remove_prefix(1);
    if (path.find('"') != path.npos)
        throw ValueError(fmt::format("The path of the database must not hold quotes: {}", path));
    return fmt::format("dbname=\"{}\" timeout={}", path.empty() ? ":memory:" : path,
                       SECONDS_TO_WAIT_FOR_WRITERS);
}

class StatementLog : public soci::logger_impl
{
    void start_query(const std::string& statement) override
    {
        get_logger("core.services.database.DatabaseInterface").info(statement);
    }
    soci::logger_impl* do_clone() const override { return new StatementLog; }
};

}

DatabaseEngine::DatabaseEngine(const DatabaseConfig& config) : echo_(config.echo)
{
    const std::string& url = config.connection_url;
    std::size_t end = url.find("://");
    std::string kind = url.substr(0, std::min(url.find('+'), end)); // postgresql+driver is the same to us
    if (end == url.npos || (kind != "sqlite" && kind != "postgresql" && kind != "odbc"))
        throw ValueError(
            "The connection_url of the database must begin with sqlite://, postgresql:// or odbc://");
    std::string rest = url.substr(end + 3);
    backend_ = name_ = kind;
    if (kind == "sqlite") {
        backend_ = "sqlite3";
        name_ = url;
        target_ = sqlite_target(rest);
    } else if (kind == "postgresql") {
        // SOCI spoils an address without any option.
        target_ = kind + "://" + rest + (rest.find('?') == rest.npos ? "?application_name=tarvik" : "");
    } else {
        target_ = rest.substr(rest.starts_with('/') ? 1 : 0);
    }
}

std::unique_ptr<soci::session> DatabaseEngine::connect() const
{
    try {
        auto session = is_sqlite() ? std::make_unique<soci::session>(soci::sqlite3, target_)
                                   : std::make_unique<soci::session>(backend_, target_);
        if (echo_)
            session->set_logger(new StatementLog);
        return session;
    } catch (const soci::soci_error& error) {
        std::string reason = replace_all(error.what(), target_, name_); // some quote the address
        throw ConnectionError(fmt::format("Cannot open the database {}: {}", name_, reason));
    }
}

}
