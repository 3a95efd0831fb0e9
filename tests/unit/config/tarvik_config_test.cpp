#include "tarvik/config/tarvik_config.h"

#include "support/recorded_warnings.h"
#include "tarvik/base/errors.h"
#include "tarvik/record/yaml.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

TarvikConfig config(const std::string& yaml)
{
    return from_value<TarvikConfig>(parse_yaml(yaml));
}

std::string mistake(const std::string& yaml)
{
    try {
        config(yaml);
        return "none";
    } catch (const ValidationError& error) {
        return error.message();
    }
}

TEST(TarvikConfig, IsCompleteWhenEmpty)
{
    TarvikConfig empty = config("{}");
    EXPECT_EQ(empty.logger.log_folder, "logs");
    EXPECT_EQ(empty.notification.hostname, "http://localhost:9001/");
    EXPECT_EQ(empty.streaming.access_token.size(), 24u);
    EXPECT_EQ(empty, TarvikConfig()) << "two random tokens must not make two configurations differ";
    EXPECT_NE(empty.streaming.access_token, TarvikConfig().streaming.access_token);
    EXPECT_EQ(from_json<TarvikConfig>(to_json(empty)), empty);
}

TEST(TarvikConfig, RefusesWhatIsOutOfBounds)
{
    std::string message =
        mistake("cross_validation_retries: -1\n"
                "vision_server: {max_cache: 0, ocr_model: newest, hostname: 'ftp://ann:s3cret@x'}\n"
                "streaming: {pause_timeout: 0, port: 70000}\n"
                "credentials: {client_id: 81549300, token_folder: /no/such/folder}\n"
                "logger: {buffer: {image_limit: 0}, max_disk_size: 60KB}\n");
    EXPECT_THAT(message,
                AllOf(HasSubstr("cross_validation_retries: must be at least 0, not -1"),
                      HasSubstr("vision_server.max_cache: must be at least 1"),
                      HasSubstr("vision_server.ocr_model: must be one of 'stable', 'latest', not 'newest'"),
                      HasSubstr("vision_server.hostname: must be an address that begins with http"),
                      HasSubstr("streaming.pause_timeout: must be more than 0"),
                      HasSubstr("streaming.port: must be at most 65535"),
                      HasSubstr("credentials.client_id: must be a text"),
                      HasSubstr("credentials.token_folder: must be an existing folder")));
    EXPECT_THAT(message, AllOf(HasSubstr("logger.buffer.image_limit: must be at least 1"),
                               HasSubstr("Value for `max_disk_size` could not be parsed")));
    EXPECT_THAT(message, AllOf(Not(HasSubstr("s3cret")), Not(HasSubstr("81549300"))));
}

TEST(TarvikConfig, UnderstandsOldKeysWithAWarningEach)
{
    RecordedWarnings warnings;
    TarvikConfig old = config("vision_server: {api_url: 'https://cloud.example'}\n"
                              "notification: {api_url: 'Run.example:443/x', protocol: https}\n"
                              "cache: {enable: no}\n"
                              "logger: {generate_images: {enable: no, enabled: yes}}\n");
    EXPECT_EQ(old.vision_server.hostname, "https://cloud.example/");
    EXPECT_EQ(old.notification.hostname, "https://run.example/x");
    EXPECT_FALSE(old.cache.enabled);
    EXPECT_TRUE(old.logger.generate_images.enabled) << "the current key counts";
    EXPECT_THAT(
        warnings.take(),
        ElementsAre(
            "Field 'api_url' and 'protocol' is deprecated in vision-server-configuration, use 'hostname' "
            "instead",
            "Field 'enable' is deprecated in cache-configuration, use 'enabled' instead",
            "Field 'enable' is deprecated in logging-generate-image-configuration, use 'enabled' instead",
            "Field 'api_url' and 'protocol' is deprecated in notification-server-configuration, use "
            "'hostname' instead"));
}

TEST(TarvikConfig, ShowsNoSecretToPeople)
{
    TarvikConfig account = config("credentials: {client_id: ann, api_key: k3y}\n"
                                  "streaming: {access_token: t0ken}\n"
                                  "logger: {max_disk_size: 60GB}\n"
                                  "database: {connection_url: 'postgresql://ann:s3cret@host/db'}\n");
    std::string shown = to_json(account, {.mask_values = true, .human_readable = true});
    for (const std::string& text : {printed(account), shown})
        EXPECT_THAT(text, AllOf(Not(HasSubstr("k3y")), Not(HasSubstr("t0ken")), Not(HasSubstr("s3cret"))));
    EXPECT_THAT(shown,
                AllOf(HasSubstr(R"("api_key": "********")"), HasSubstr(R"("max_disk_size": "60.00 GB")"),
                      HasSubstr("postgresql://ann:********@host/db")));
    EXPECT_EQ(from_json<TarvikConfig>(to_json(account)).credentials.api_key, "k3y");
}

TEST(TarvikConfig, ChecksCredentialsBeforeTheyAreTried)
{
    RecordedWarnings warnings;
    auto check = [](const std::string& client, std::size_t key_size) {
        CredentialsConfig credentials = from_value<CredentialsConfig>(
            ValueMap{{"client_id", client}, {"api_key", std::string(key_size, 'k')}});
        try {
            credentials.validate_credentials();
            return std::string("fine");
        } catch (const ValueError& error) {
            return error.message();
        }
    };
    EXPECT_EQ(check("ann", 171), "fine");
    EXPECT_THAT(warnings.take(), IsEmpty());
    EXPECT_EQ(check("ann", 86), "fine");
    EXPECT_THAT(warnings.take(), ElementsAre("Type of your API Key is deprecated, please ask for a new one"));
    EXPECT_EQ(check("ann", 100), "API Key must be 86 or 171 characters long, not 100");
    EXPECT_EQ(check("", 171), "Client ID is required");
}

TEST(TarvikConfig, GivesTheWebdriverOfTheRunningSystemOnly)
{
    RecordedWarnings warnings;
    TarvikConfig old = config("webdriver: {linux: /opt/driver}");
    EXPECT_EQ(old.webdriver_path("windows"), std::nullopt);
    EXPECT_THAT(warnings.take(), IsEmpty());
    EXPECT_EQ(old.webdriver_path("linux"), "/opt/driver");
    EXPECT_EQ(warnings.take().size(), 1u);
}

// The environment is read once in a process, so this needs a process of its own.
TEST(TarvikConfigDeathTest, LeavesLessOnADockerDisk)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("TARVIK_ENV", "docker", 1);
    EXPECT_EXIT(
        {
            LoggingConfig logger = config("logger: {max_disk_size: '0'}").logger;
            bool right = !logger.generate_images.enabled && logger.generate_images.last_n_images == 20 &&
                         logger.max_disk_size == 20'000'000'000 && logger.stats.retention_disk_size == 0;
            std::exit(right ? 0 : 1);
        },
        testing::ExitedWithCode(0),
        "Max disk size for max_disk_size in docker is not allowed to be unlimited");
    unsetenv("TARVIK_ENV");
}

}
}
