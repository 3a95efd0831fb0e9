#pragma once

#include "tarvik/record/value.h"

#include <optional>
#include <string>

namespace tarvik {

// What the Czech register of companies (ARES) knows of a company with this number; nothing for one that it
// does not know, and for what is no such number. Asks once for each number, and goes on asking a server that
// is busy for about half a minute; then it throws HttpError, and for ten minutes nobody waits like that
// again.
//
// TARVIK__BUSINESS_REGISTER in the environment names another server.
std::optional<Value> get_company_data_from_ares(const std::string& identification_number);

}
