#pragma once

#include "tarvik/config/tarvik_config.h"

#include <memory>
#include <soci/soci.h>
#include <string>

namespace tarvik {

// Opens connections to the database of an address:
//
//   sqlite:////home/me/tarvik.db    a file; three slashes for a path that begins in the current folder
//   sqlite://                       in memory
//   postgresql://user:password@host:5432/name?sslmode=require
//   odbc:///DSN=name;UID=user       what ODBC calls a connection string
//
class DatabaseEngine
{
public:
    explicit DatabaseEngine(const DatabaseConfig& config); // throws ValueError for an address of another kind

    std::unique_ptr<soci::session> connect() const; // throws ConnectionError
    bool is_sqlite() const { return backend_ == "sqlite3"; }

private:
    std::string backend_, target_; // as SOCI wants them
    std::string name_;             // for messages: an address may hold a password anywhere
    bool echo_;
};

}
