#include "tarvik/cloud/account.h"

#include "tarvik/config/field_rules.h"
#include "tarvik/config/tarvik_config.h"

namespace tarvik {

namespace {

void must_be_zoned(const DateTime& time, Problems& problems)
{
    if (!time.has_offset())
        problems.add("Expiration must be timezone aware.");
}

}

// clang-format off
const RecordType& CloudClientOptions::record_type()
{
    static const RecordType type = RecordBuilder<CloudClientOptions>("CloudClientOptions")
        .field("host", &CloudClientOptions::host).required().convert(config_rules::http_url())
        .fields(TARVIK_MEMBERS(CloudClientOptions, client_id, api_key)).required().secret()
        .field("token_folder", &CloudClientOptions::token_folder).required()
            .check(config_rules::must_be_a_folder)
        .fields(TARVIK_MEMBERS(CloudClientOptions, user_agent_env, user_agent_version))
        .computed("token_file", [](const CloudClientOptions& options) {
            std::filesystem::path file = options.token_file();
            return codec<std::filesystem::path>().write(&file, {.objects = true});
        });
    return type;
}
// clang-format on

CloudClientOptions CloudClientOptions::from_tarvik_config(const TarvikConfig& config)
{
    return from_value<CloudClientOptions>(ValueMap{
        {"host", config.vision_server.hostname},
        {"client_id", config.credentials.client_id},
        {"api_key", config.credentials.api_key},
        {"token_folder", config.credentials.token_folder.string()},
        {"user_agent_env", config.vision_server.user_agent_env},
        {"user_agent_version", config.vision_server.user_agent_version},
    });
}

// clang-format off
const RecordType& BearerToken::record_type()
{
    static const RecordType type = RecordBuilder<BearerToken>("BearerToken")
        .field("access_token", &BearerToken::access_token).required().secret()
        .field("expiration", &BearerToken::expiration).required().check(must_be_zoned)
        .field("token_type", &BearerToken::token_type);
    return type;
}
// clang-format on

}
