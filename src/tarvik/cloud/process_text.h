#pragma once

#include "tarvik/cloud/common.h"

// Data taken out of a text in the form of a given JSON Schema.
namespace tarvik::cloud {

struct ProcessTextExample
{
    std::string input;
    std::string output; // JSON

    static const RecordType& record_type();
};

struct ProcessTextContext
{
    std::string instructions;
    std::vector<ProcessTextExample> examples;
    std::string output_schema; // JSON Schema

    static const RecordType& record_type();
};

struct ProcessTextResponse
{
    std::string response; // JSON
    std::optional<LLMUsage> model_usage;

    Value response_dict() const { return parse_json(response); }

    static const RecordType& record_type();
};

}
