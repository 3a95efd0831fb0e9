/*
 * Defines the records for taking data out of a text. Examples, schemas and responses stay JSON
 * texts, and their syntax is checked as the records are read.
 */
#include "tarvik/cloud/process_text.h"

namespace tarvik::cloud {

namespace {

// Parses only to see whether it works and drops the result: {"a": 1 without its closing brace is
// reported. Whether the JSON fits the schema isn't checked.
void validate_json_string(const std::string& text, Problems& problems)
{
    try {
        parse_json(text);
    } catch (const ValueError&) {
        problems.add("Invalid json string.");
    }
}

}

// clang-format off
const RecordType& ProcessTextExample::record_type()
{
    static const RecordType type = RecordBuilder<ProcessTextExample>("ProcessTextExample")
        .field("input", &ProcessTextExample::input).required().length(1, 16384)
        .field("output", &ProcessTextExample::output).required().check(validate_json_string);
    return type;
}

const RecordType& ProcessTextContext::record_type()
{
    // Examples may be left out, but more than 32 are refused.
    static const RecordType type = RecordBuilder<ProcessTextContext>("ProcessTextContext")
        .field("instructions", &ProcessTextContext::instructions).required().length(1, 32768)
        .field("examples", &ProcessTextContext::examples).length(0, 32)
        .field("output_schema", &ProcessTextContext::output_schema).required().check(validate_json_string);
    return type;
}

const RecordType& ProcessTextResponse::record_type()
{
    // response_dict parses the text anew at each call; the check on response means that a record
    // that was read doesn't fail there.
    static const RecordType type = RecordBuilder<ProcessTextResponse>("ProcessTextResponse")
        .field("response", &ProcessTextResponse::response).required().check(validate_json_string)
        .field("model_usage", &ProcessTextResponse::model_usage)
        .computed("response_dict", &ProcessTextResponse::response_dict);
    return type;
}
// clang-format on

}
