#pragma once

#include "tarvik/record/value.h"

#include <string>

namespace tarvik {

// Gives the data of the answer. Throws HttpStatusError, or RuntimeError with the server's own errors.
Value execute_graphql_query(const std::string& endpoint, const std::string& query);

}
