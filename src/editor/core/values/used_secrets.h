#pragma once

#include "editor/core/values/parameter_value.h"

#include <set>
#include <string>
#include <vector>

namespace tarvik::editor {

// An entry of the vault that a block can't do without.
struct UsedSecret
{
    enum class Kind
    {
        entry,
        named,       // by an expression, as a variable is
        hidden_text, // whose key tells people nothing
        mail_account,
    };

    std::string key;
    std::string field; // the label of the parameter that needs it
    Kind kind = Kind::entry;
};

// What the values of a block or of a value with fields need. An expression may call an entry by its name as
// it does a variable, so those are found only among `entries`.
std::vector<UsedSecret> used_secrets(const ParameterTable& parameters, const ParameterValues& values,
                                     const std::vector<std::string>& entries = {});

}
