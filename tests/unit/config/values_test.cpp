#include "support/recorded_warnings.h"
#include "tarvik/base/errors.h"
#include "tarvik/config/disk_size.h"
#include "tarvik/config/http_url.h"
#include "tarvik/config/paths.h"
#include "tarvik/config/user_config.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(DiskSize, ReadsNumbersWithSiPrefixes)
{
    std::pair<Value, std::int64_t> cases[] = {
        {60'000'000'000, 60'000'000'000},
        {"60GB", 60'000'000'000},
        {"1.5 G", 1'500'000'000},
        {"60 kB", 60'000},
        {"2e3", 2000},
        {" 7 ", 7},
        {"1500 m", 1},
        {"900µ", 0},
        {"0", 0},
        {2.5e9, 2'500'000'000},
        {"9.2E", 9'200'000'000'000'000'000},
    };
    for (const auto& [value, size] : cases)
        EXPECT_EQ(parse_disk_size(value, 1000, "size", false), size) << printed(value);
    for (const Value& value : {Value(-1), Value("-1"), Value("60KB"), Value("10E"), Value("1Z"),
                               Value("1e999"), Value(""), Value("GB"), Value("5 6"), Value(true), Value()})
        EXPECT_THROW(parse_disk_size(value, 1000, "size", false), ValueError) << printed(value);
}

TEST(DiskSize, IsNeverUnlimitedInDocker)
{
    RecordedWarnings warnings;
    EXPECT_EQ(parse_disk_size("0", 5000, "max_disk_size", true), 5000);
    EXPECT_THAT(warnings.take(),
                testing::ElementsAre("Max disk size for max_disk_size in docker is not allowed to be "
                                     "unlimited. Setting the value to 5000."));
    EXPECT_EQ(parse_disk_size(6000, 5000, "max_disk_size", true), 6000);
    EXPECT_THROW(parse_disk_size(1, 0, "max_disk_size", true), ValueError);
}

TEST(DiskSize, IsWrittenInDecimalUnits)
{
    std::pair<std::int64_t, std::string> cases[] = {
        {0, "0"}, {999, "999 B"}, {1000, "1.00 KB"}, {1'234'567, "1.23 MB"}, {60'000'000'000, "60.00 GB"}};
    for (const auto& [size, text] : cases)
        EXPECT_EQ(format_byte_size(size), text);
}

TEST(HttpUrl, HasOneForm)
{
    std::pair<std::string, std::string> cases[] = {
        {"http://localhost:6400", "http://localhost:6400/"},
        {" HTTPS://User:Pass@API.Example:443?a=B", "https://User:Pass@api.example/?a=B"},
        {"http://[::1]:80/X/", "http://[::1]/X/"},
        {"https://host:80/v1", "https://host:80/v1"},
    };
    for (const auto& [given, url] : cases)
        EXPECT_EQ(normalized_http_url(given), url);
    for (std::string given : {"", "localhost:80", "ftp://x", "http://", "http:///x", "http://a b",
                              "http://a:99999", "http://a:b", "http://x\ny"})
        EXPECT_THROW(normalized_http_url(given), ValueError) << given;
}

TEST(ConfigPaths, FollowThePlatform)
{
    struct Case
    {
        std::string system;
        Environment environment;
        std::string home_dir;
    };
    for (const auto& [system, environment, home_dir] : {
             Case{"linux", {{"HOME", "/home/ann"}}, "/home/ann/.config/tarvik"},
             Case{"linux", {{"HOME", "/home/ann"}, {"XDG_CONFIG_HOME", "/etc/ann"}}, "/etc/ann/tarvik"},
             Case{"darwin", {{"HOME", "/Users/ann"}}, "/Users/ann/Library/Application Support/tarvik"},
             Case{"windows", {{"APPDATA", "C:/Data"}}, "C:/Data/tarvik"},
             Case{"windows", {{"USERPROFILE", "C:/ann"}}, "C:/ann/.tarvik/tarvik"},
             Case{"linux", {{"HOME", "/home/ann"}, {"TARVIK__HOME_DIR", "~/robots"}}, "/home/ann/robots"},
         }) {
        ConfigPaths paths = config_paths_of(system, environment, "/project");
        EXPECT_EQ(paths.home_dir, home_dir);
        EXPECT_EQ(paths.backend_config, home_dir + "/config.yaml");
        EXPECT_EQ(paths.user_config, "/project/config.yaml");
    }
    EXPECT_THROW(config_paths_of("plan9", {}, "/"), RuntimeError);
}

TEST(UserConfig, KeepsTheOldValueWhenTheNewOneFails)
{
    UserConfig config;
    config.set_text_similarity_threshold(0.5);
    for (double threshold : {0.0, 1.0})
        EXPECT_THROW(config.set_text_similarity_threshold(threshold), ValueError);
    EXPECT_EQ(config.text_similarity_threshold(), 0.5);

    config.set_text_normalization([](const std::string& text) { return text + "!"; });
    EXPECT_THROW(
        config.set_text_normalization([](const std::string&) -> std::string { throw TypeError("no"); }),
        TypeError);
    EXPECT_EQ(config.text_normalization()("a"), "a!");
    config.set_text_normalization({});
    EXPECT_FALSE(config.text_normalization());
}

}
}
