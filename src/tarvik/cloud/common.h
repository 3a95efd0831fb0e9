#pragma once

#include "tarvik/cloud/record.h"

namespace tarvik::cloud {

struct LLMUsage
{
    std::int64_t tokens_in = 0, tokens_out = 0;

    std::int64_t total_tokens() const { return tokens_in + tokens_out; }

    static const RecordType& record_type();
};

struct VarReference // to a variable of the scenario
{
    std::string name;
    std::optional<std::string> path;

    static const RecordType& record_type();
};

// A value that keeps its type on the way: {"value": "2026-03-01", "data_type": "date"}. The items of lists
// and mappings travel as variables too. What a secret holds is never sent.
struct Variable
{
    static constexpr const char* SECRET_PLACEHOLDER = "__SECRET_PLACEHOLDER";

    Value value;
    std::string data_type;

    Variable() : Variable(Value()) {}
    explicit Variable(Value value) : value(std::move(value)), data_type(this->value.type_name()) {}

    static const RecordType& record_type();
};

}
