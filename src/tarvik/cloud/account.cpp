#include "tarvik/cloud/account.h"

namespace tarvik {

namespace {

void must_be_a_folder(const std::filesystem::path& folder, Problems& problems)
{
    std::error_code ignored;
    if (!std::filesystem::is_directory(folder, ignored))
        problems.expected("an existing folder", folder.string());
}

void must_be_zoned(const DateTime& time, Problems& problems)
{
    if (!time.has_offset())
        problems.add("Expiration must be timezone aware.");
}

}

const RecordType& CloudClientOptions::record_type()
{
    static const RecordType type = RecordBuilder<CloudClientOptions>("CloudClientOptions")
        .field("host", &CloudClientOptions::host).required()
        .fields(TARVIK_MEMBERS(CloudClientOptions, client_id, api_key)).required().secret()
        .field("token_folder", &CloudClientOptions::token_folder).required().check(must_be_a_folder)
        .fields(TARVIK_MEMBERS(CloudClientOptions, user_agent_env, user_agent_version))
        .computed("token_file", [](const CloudClientOptions& options) { return Value(options.token_file().string()); });
    return type;
}

const RecordType& BearerToken::record_type()
{
    static const RecordType type = RecordBuilder<BearerToken>("BearerToken")
        .field("access_token", &BearerToken::access_token).required().secret()
        .field("expiration", &BearerToken::expiration).required().check(must_be_zoned)
        .field("token_type", &BearerToken::token_type);
    return type;
}

}
