#include "tarvik/config/tarvik_config.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/config/field_rules.h"

namespace tarvik {

using namespace config_rules;

namespace {

constexpr std::size_t OLD_API_KEY_SIZE = 86;
constexpr std::size_t API_KEY_SIZE = 171;

// "postgresql://ann:secret@host/db" with the password masked.
Value written_connection(const std::string& url, const WriteStyle& style)
{
    auto start = url.find("://");
    auto end = url.rfind('@');
    if (!style.mask_values || start == url.npos || end == url.npos)
        return url;
    auto colon = url.find(':', start + 3);
    return colon < end ? url.substr(0, colon + 1) + "********" + url.substr(end) : url;
}

}

void CredentialsConfig::validate_credentials() const
{
    if (client_id.empty())
        throw ValueError("Client ID is required");
    if (api_key.size() != OLD_API_KEY_SIZE && api_key.size() != API_KEY_SIZE)
        throw ValueError("API Key must be 86 or 171 characters long, not " + std::to_string(api_key.size()));
}

std::string StreamingConfig::random_token()
{
    return to_url_safe_base64(uuid4_bytes());
}

std::optional<std::filesystem::path> TarvikConfig::webdriver_path(std::string_view system) const
{
    const std::string* path = webdriver.find(system);
    if (!path)
        return {};
    warn_deprecated(
        "Setting the webdriver path in the configuration file is deprecated. Please add the path to the "
        "webdriver to the PATH environment variable (see https://www.w3.org/TR/webdriver2/) or give it to "
        "create_web_robot as an argument.");
    return *path;
}

// clang-format off
const RecordType& CredentialsConfig::record_type()
{
    static const RecordType type = RecordBuilder<CredentialsConfig>(
        "CredentialsConfig", "The account at the recognition server.")
        .fields(TARVIK_MEMBERS(CredentialsConfig, client_id)).secret().doc("the name of the account")
        .fields(TARVIK_MEMBERS(CredentialsConfig, api_key)).secret().doc("the account's key; no log shows it")
        .fields(TARVIK_MEMBERS(CredentialsConfig, token_folder)).check(must_be_a_folder)
            .doc("a folder that exists, for the token that the server gives out")
        .after([](CredentialsConfig& credentials, Problems&) {
            if (credentials.api_key.size() == OLD_API_KEY_SIZE)
                warn_deprecated("Type of your API Key is deprecated, please ask for a new one");
        });
    return type;
}

const RecordType& VisionServerConfig::record_type()
{
    static const RecordType type = RecordBuilder<VisionServerConfig>(
        "VisionServerConfig", "The server that recognises texts and controls.")
        .fields(TARVIK_MEMBERS(VisionServerConfig, hostname)).convert(http_url()).doc("its address, with http or https")
        .fields(TARVIK_MEMBERS(VisionServerConfig, ouir_model)).doc("the model that finds buttons, inputs and icons")
        .fields(TARVIK_MEMBERS(VisionServerConfig, ocr_model)).doc("the model that reads texts")
        .fields(TARVIK_MEMBERS(VisionServerConfig, max_cache)).min(1).doc("how many recognised screens to remember")
        .fields(TARVIK_MEMBERS(VisionServerConfig, user_agent_env)).doc("what kind of program asks, for the server's log")
        .fields(TARVIK_MEMBERS(VisionServerConfig, user_agent_version)).doc("the version of that program")
        .renamed("api_url", "hostname", api_url_warning("vision-server"));
    return type;
}

const RecordType& CacheConfig::record_type()
{
    static const RecordType type = RecordBuilder<CacheConfig>(
        "CacheConfig", "What earlier runs have found, which makes the next ones faster.")
        .fields(TARVIK_MEMBERS(CacheConfig, enabled)).doc("whether to remember it")
        .fields(TARVIK_MEMBERS(CacheConfig, folder)).doc("where to keep it; a gigabyte at most")
        .renamed("enable", "enabled", renamed_warning("enable", "cache", "enabled"));
    return type;
}

const RecordType& StreamingConfig::record_type()
{
    static const RecordType type = RecordBuilder<StreamingConfig>(
        "StreamingConfig", "The live picture of what a robot sees.")
        .fields(TARVIK_MEMBERS(StreamingConfig, enabled)).doc("whether there is one")
        .fields(TARVIK_MEMBERS(StreamingConfig, ip_address))
            .doc("how viewers reach this machine: the host in the address of the stream")
        .fields(TARVIK_MEMBERS(StreamingConfig, port)).min(1).max(65535).doc("the port to serve it on; nothing = a free one")
        .fields(TARVIK_MEMBERS(StreamingConfig, print_port)).min(1).max(65535)
            .doc("the port that viewers are told, for use behind a proxy")
        .fields(TARVIK_MEMBERS(StreamingConfig, access_token)).secret().not_compared()
            .doc("what a viewer must know; a new one for each run unless it is given")
        .fields(TARVIK_MEMBERS(StreamingConfig, pause_until_client)).doc("starts the run when the first viewer is there")
        .fields(TARVIK_MEMBERS(StreamingConfig, pause_timeout)).more_than(0).doc("seconds to wait for that viewer")
        .renamed("enable", "enabled", renamed_warning("enable", "streaming", "enabled"));
    return type;
}

const RecordType& NotificationServerConfig::record_type()
{
    static const RecordType type = RecordBuilder<NotificationServerConfig>(
        "NotificationServerConfig", "The server that sends reports to people.")
        .fields(TARVIK_MEMBERS(NotificationServerConfig, hostname)).convert(http_url())
            .doc("its address, with http or https")
        .before(hostname_from_api_url("notification-server"));
    return type;
}

const RecordType& DatabaseConfig::record_type()
{
    static const RecordType type = RecordBuilder<DatabaseConfig>(
        "DatabaseConfig", "The database of the runs.")
        .fields(TARVIK_MEMBERS(DatabaseConfig, connection_url)).secret().written_as(written_connection)
            .doc("where it is; without one, `tarvik.db` beside the machine's configuration")
        .fields(TARVIK_MEMBERS(DatabaseConfig, echo)).doc("logs every statement");
    return type;
}

const RecordType& TarvikConfig::record_type()
{
    static const RecordType type = RecordBuilder<TarvikConfig>("TarvikConfig")
        .fields(TARVIK_MEMBERS(TarvikConfig, cross_validation_retries)).min(0)
            .doc("how often to search when what was found moves meanwhile")
        .fields(TARVIK_MEMBERS(TarvikConfig, credentials, vision_server, cache, logger, streaming, notification,
                               database))
        .fields(TARVIK_MEMBERS(TarvikConfig, webdriver))
            .doc("deprecated: the browser's driver for each system; put it on the PATH, or give it to create_web_robot()");
    return type;
}
// clang-format on

}
