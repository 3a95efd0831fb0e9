#pragma once

#include "tarvik/base/version.h"
#include "tarvik/config/logging_config.h"
#include "tarvik/config/paths.h"
#include "tarvik/record/record.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// The account at the cloud service.
struct CredentialsConfig : RemembersGiven
{
    std::string client_id;
    std::string api_key;
    std::filesystem::path token_folder = config_paths().home_dir;

    // Throws ValueError for what cannot be an account, before anybody tries it.
    void validate_credentials() const;

    static const RecordType& record_type();
};

#define TARVIK_RECOGNITION_MODELS(X) X(STABLE, "stable") X(LATEST, "latest")
TARVIK_TEXT_ENUMERATION(RecognitionModel, TARVIK_RECOGNITION_MODELS)

struct VisionServerConfig : RemembersGiven
{
    std::string hostname = "https://api.tarvik.invalid/"; // nobody's: credentials go nowhere by default
    RecognitionModel ouir_model = RecognitionModel::STABLE;
    RecognitionModel ocr_model = RecognitionModel::STABLE;
    int max_cache = 5; // screens whose recognition is remembered
    std::string user_agent_env = "core";
    std::string user_agent_version = VERSION;

    static const RecordType& record_type();
};

struct CacheConfig : RemembersGiven
{
    bool enabled = true;
    std::filesystem::path folder = std::filesystem::path(DEFAULT_LOGS_FOLDER).parent_path();

    static const RecordType& record_type();
};

// The live picture of what a robot sees.
struct StreamingConfig : RemembersGiven
{
    bool enabled = true;
    std::string ip_address = "localhost";
    std::optional<int> port;       // nothing = a free one
    std::optional<int> print_port; // shown in place of `port`
    std::string access_token = random_token();
    bool pause_until_client = false;
    int pause_timeout = 60; // seconds

    static std::string random_token();
    static const RecordType& record_type();
};

struct NotificationServerConfig : RemembersGiven
{
    std::string hostname = "http://localhost:9001/";

    static const RecordType& record_type();
};

struct DatabaseConfig : RemembersGiven
{
    std::string connection_url =
        "sqlite:///" + std::filesystem::absolute(config_paths().home_dir / "tarvik.db").string();
    bool echo = false; // logs every statement

    static const RecordType& record_type();
};

// Everything that can be set from outside. An empty file is a complete configuration.
struct TarvikConfig : RemembersGiven
{
    int cross_validation_retries = 3;
    CredentialsConfig credentials;
    VisionServerConfig vision_server;
    CacheConfig cache;
    LoggingConfig logger;
    StreamingConfig streaming;
    NotificationServerConfig notification;
    DatabaseConfig database;
    Mapping<std::string> webdriver; // deprecated

    // The entry of `webdriver` for a system, with a warning; nothing where there is none.
    std::optional<std::filesystem::path> webdriver_path(std::string_view system = SYSTEM_NAME) const;

    static const RecordType& record_type();
};

}
