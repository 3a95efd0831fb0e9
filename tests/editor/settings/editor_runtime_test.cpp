/*
 * Checks how the configuration of the editor is put together from a file of the machine, a file of
 * the user and values that the editor insists on. The fixture points an environment variable to
 * the machine's file, and each test writes the files it needs before it asks for the configuration
 * again.
 */
#include "editor/core/settings/editor_runtime.h"
#include "editor/core/settings/storage.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

struct EditorRuntime : testing::Test
{
    static std::filesystem::path settings_of_machine() // looked up once in a program
    {
        // Static, so that the folder and the path in the environment last as long as the process
        // and not just for one test.
        static const TemporaryFolder folder;
        const std::filesystem::path file = folder.path() / "config.yaml";
        setenv("TARVIK__BACKEND_CONFIG_PATH", file.c_str(), 1);
        return file;
    }
    // Initialised with the fixture, which sets the variable before a test body first asks for a
    // configuration.
    const std::filesystem::path machine = settings_of_machine();
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "tarvik-config.yaml";
};

TEST_F(EditorRuntime, TakesTheUsersFileButKeepsItsOwnFolders)
{
    EXPECT_EQ(runtime_config(file).credentials.client_id, "") << "no file yet";
    write_file(file, "credentials: {client_id: me, api_key: '1234'}\n"
                     "logger: {logging_levels: {mine: DEBUG}, max_number_of_logs: 99}\n"
                     "streaming: {enabled: true}\n");
    const TarvikConfig config = runtime_config(file);
    EXPECT_EQ(config.credentials.client_id, "me");
    // Two, though the file names one: "mine" is added to a level that is there anyway.
    EXPECT_EQ(config.logger.logging_levels.size(), 2);
    EXPECT_EQ(*config.logger.logging_levels.find("mine"), "DEBUG");
    // The 99 of the file is overruled, as are the folders and streaming below.
    EXPECT_EQ(config.logger.max_number_of_logs, 4);
    EXPECT_EQ(config.logger.log_folder, storage().logs);
    EXPECT_EQ(config.credentials.token_folder, storage().cache);
    EXPECT_FALSE(config.streaming.enabled);
}

TEST_F(EditorRuntime, UsesTheAccountOfTheMachine)
{
    write_file(machine, "credentials: {client_id: office, api_key: '1234'}\n");
    EXPECT_EQ(runtime_config(file).credentials.client_id, "office");
    // Both files name an account now, and the user's wins.
    write_file(file, "credentials: {client_id: me}\n");
    EXPECT_EQ(runtime_config(file).credentials.client_id, "me");
}

}
}
