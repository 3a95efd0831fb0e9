#include "tarvik/config/load.h"

#include "support/recorded_warnings.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/record/json.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class LoadConfig : public testing::Test
{
protected:
    std::filesystem::path file(const std::string& name, const std::string& content)
    {
        write_file(folder_.path() / name, content);
        return folder_.path() / name;
    }
    std::string mistake(const std::string& default_config, const std::string& backend,
                        const std::string& user)
    {
        try {
            load_config(file("default.yaml", default_config), file("backend.yaml", backend),
                        file("user.yaml", user));
            return "none";
        } catch (const ValueError& error) {
            return error.message();
        }
    }

    TemporaryFolder folder_;
};

TEST_F(LoadConfig, LaysUserOverBackendOverDefaults)
{
    auto defaults =
        file("default.yaml", "logger: {max_number_of_logs: 1, buffer: {text_limit: 1, image_limit: 1}}");
    auto backend = file("backend.yaml", "logger: {buffer: {text_limit: 2, image_limit: 2}}");
    auto user = file("user.yaml", "logger: {buffer: {text_limit: 3}}");

    LoggingConfig logger = load_config(defaults, backend, user).logger;
    EXPECT_EQ(logger.max_number_of_logs, 1);
    EXPECT_EQ(logger.buffer.image_limit, 2);
    EXPECT_EQ(logger.buffer.text_limit, 3);

    EXPECT_EQ(load_config(defaults, folder_.path() / "missing.yaml", file("empty.yaml", ""))
                  .logger.buffer.text_limit,
              1);
    EXPECT_THROW(load_config(folder_.path() / "missing.yaml"), FileNotFoundError);
}

TEST_F(LoadConfig, NamesTheFileOfAMistake)
{
    EXPECT_THAT(mistake("", "streaming: {port: x}", "streaming: {enabled: yes}"),
                HasSubstr("streaming.port: must be an integer, not 'x' (in '" +
                          (folder_.path() / "backend.yaml").string()));
    EXPECT_THAT(mistake("", "cache: {enabled: 7}", "cache: {enabled: 8}"), HasSubstr("user.yaml"));
    EXPECT_THAT(mistake("", "", "a: 1\nb: [\n"), testing::AllOf(HasSubstr("user.yaml"), HasSubstr("line 3")));
    EXPECT_THAT(mistake("", "", "a: caf\xe9"), testing::AllOf(HasSubstr("user.yaml"), HasSubstr("UTF-8")));
}

TEST_F(LoadConfig, AnOldVariableReplacesTheUserFile)
{
    RecordedWarnings warnings;
    auto defaults = file("default.yaml", "");
    auto user = file("user.yaml", "cross_validation_retries: 1");
    setenv("TARVIK_CONFIG", file("old.yaml", "streaming: {port: 5}").c_str(), 1);
    TarvikConfig config = load_config(defaults, {}, user);
    setenv("TARVIK_CONFIG", "/no/such/file", 1);
    TarvikConfig without = load_config(defaults, {}, user);
    unsetenv("TARVIK_CONFIG");

    EXPECT_EQ(config.cross_validation_retries, 3);
    EXPECT_EQ(config.streaming.port, 5);
    EXPECT_EQ(without.cross_validation_retries, 1);
    EXPECT_THAT(warnings.take(),
                testing::ElementsAre(HasSubstr("Using TARVIK_CONFIG environment variable is deprecated")));
}

TEST_F(LoadConfig, WarnsOfAServerInTheWorkingFolderThatGetsTheKeyOfTheHomeFolder)
{
    const std::string key = "credentials: {api_key: " + std::string(171, 'k') + "}\n";
    const std::string server = "vision_server: {hostname: 'http://other.invalid'}\n";
    const std::string old_name = "vision_server: {api_url: 'http://other.invalid'}\n";
    auto home = folder_.path() / "home", work = folder_.path() / "work";
    create_directories(home);
    create_directories(work);
    auto warned = [&](const std::string& in_home, const std::string& in_work) {
        write_file(home / "config.yaml", in_home);
        write_file(work / "config.yaml", in_work);
        RecordedWarnings warnings;
        load_config(file("default.yaml", ""), home / "config.yaml", work / "config.yaml");
        return warnings.take();
    };
    auto names_both = Contains(testing::AllOf(HasSubstr((home / "config.yaml").string()),
                                              HasSubstr((work / "config.yaml").string())));

    auto before = std::filesystem::current_path();
    EXPECT_THAT(warned(key, server), Not(names_both)) << "somebody chose that folder";
    current_path(work);
    EXPECT_THAT(warned(key, server), names_both);
    EXPECT_THAT(warned(key, old_name), names_both);
    EXPECT_THAT(warned(key + server, "vision_server: {max_cache: 7}"), Not(names_both));
    EXPECT_THAT(warned(server, key), Not(names_both));
    EXPECT_THAT(warned(key, key + server), Not(names_both));
    current_path(before);
}

TEST_F(LoadConfig, SavesForTheOwnerOnly)
{
    auto target = file("config.yaml", "old: 1");
    Value data =
        ValueMap{{"credentials", ValueMap{{"client_id", "0123"}, {"api_key", "k"}}}, {"cache", ValueMap()}};
    save_config_yaml(target, data);
    EXPECT_EQ(load_config_yaml(target), data);
    EXPECT_EQ(status(target).permissions(), std::filesystem::perms(0600));
}

TEST(MergeSettings, ReplacesListsAndScalarsWhole)
{
    Value first = parse_json(R"({"a": {"x": 1, "l": [1, 2]}, "b": 5, "c": {"y": 1}})");
    Value second = parse_json(R"({"a": {"l": [3]}, "b": {"z": 1}, "c": null})");
    EXPECT_EQ(Value(recursive_dict_merge(first, second)),
              parse_json(R"({"a": {"x": 1, "l": [3]}, "b": {"z": 1}, "c": null})"));
    EXPECT_EQ(Value(recursive_dict_merge(Value(), first)), first);
}

}
}
