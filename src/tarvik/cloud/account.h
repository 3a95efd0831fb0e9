#pragma once

#include "tarvik/base/version.h"
#include "tarvik/record/record.h"

#include <filesystem>

namespace tarvik {

struct TarvikConfig;

// Where the cloud API is and who asks it.
struct CloudClientOptions
{
    std::string host; // URL
    std::string client_id;
    std::string api_key;
    std::filesystem::path token_folder;  // clients that share it share one token
    std::string user_agent_env = "core"; // or "editor"
    std::string user_agent_version = VERSION;

    static CloudClientOptions from_tarvik_config(const TarvikConfig& config);

    std::filesystem::path token_file() const { return token_folder / "api_cloud_token.json"; }

    static const RecordType& record_type();
};

struct BearerToken
{
    std::string access_token;
    DateTime expiration;
    std::string token_type = "Bearer";

    static const RecordType& record_type();
};

}
