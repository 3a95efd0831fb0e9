#pragma once

#include "editor/core/values/parameter_value.h"

#include <functional>

namespace tarvik::editor {

// How a client for mail signs in; some blocks hold it, the others use accounts of the vault.
Parameter email_client_parameter(std::string name, std::string label);

// Throws ValueError for the first thing that a server can't do without.
void verify_credentials(const ParameterValue& client,
                        const std::function<bool(const ParameterValue&)>& is_blank);

}
