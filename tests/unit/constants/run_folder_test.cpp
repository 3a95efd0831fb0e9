#include "tarvik/constants/run_folder.h"

#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

const DateTime AFTERNOON({2024, 3, 15, 14, 5, 9, 123456}, std::chrono::hours(-5));

TEST(LogRunFolder, KeepsItsContentInItsName)
{
    LogRunFolder folder{AFTERNOON, "invoices", "abc", 2, "logs/runs"};
    EXPECT_EQ(folder.full_path(), "logs/runs/run--2024_03_15-14_05_09_123456_-0500--invoices--abc--2");
    EXPECT_EQ(LogRunFolder::from_path(folder.full_path()), folder);
    EXPECT_EQ(LogRunFolder::from_path(folder.full_path() / ""), folder);
    EXPECT_EQ(from_json<LogRunFolder>(to_json(folder)), folder);
    EXPECT_THROW(from_json<LogRunFolder>(R"({"date": "2024-03-15T14:05:09", "script_name": "s", "run_id": "",
                                             "run_index": 0, "root_folder": "x"})"),
                 ValidationError);
}

TEST(LogRunFolder, ScriptNamesCannotBreakTheName)
{
    for (std::string script : {"a--b", "a----b-", "-a-", "--"}) {
        LogRunFolder folder{AFTERNOON, script, "id", 1};
        EXPECT_EQ(LogRunFolder::from_path(folder.name()).run_id, "id") << script;
        EXPECT_EQ(filter_run_folders({}, {}, script, {folder.name()}).size(), 1u) << script;
    }
}

TEST(LogRunFolder, ReadsNamesOfOldVersions)
{
    struct Case
    {
        std::string name;
        int index;
        std::string script;
    };
    for (const auto& [name, index, script] :
         {Case{"run-2021_05_06-07_08_09-3-my-script", 3, "my-script"},
          Case{"run-2021_05_06-07_08_09-my-script", 0, "my-script"},
          Case{"run-2021_05_06-07_08_09-7", 0, "7"},
          Case{"run--2021_05_06-07_08_09--my-script--id", 0, "my-script"}}) {
        LogRunFolder folder = LogRunFolder::from_path(name);
        EXPECT_EQ(folder.run_index, index) << name;
        EXPECT_EQ(folder.script_name, script) << name;
        EXPECT_EQ(folder.date, DateTime({2021, 5, 6, 7, 8, 9}).as_local()) << name;
    }
}

TEST(LogRunFolder, SaysWhatOtherNamesLack)
{
    auto message = [](const std::string& path) {
        try {
            LogRunFolder::from_path(path);
            return std::string("read");
        } catch (const ValueError& error) {
            return error.message();
        }
    };
    EXPECT_EQ(message("logs/xrun--a--b--c"),
              "logs/xrun--a--b--c doesn't match run log, missing prefix 'run'");
    EXPECT_EQ(message("logs/runner"), "runner doesn't match run log, missing delimiter '-'");
    EXPECT_EQ(message("run--2024_03_15-14_05_09--s"),
              "run--2024_03_15-14_05_09--s doesn't match run log, missing delimiter '--'");
    EXPECT_NE(message("run--2024_03_15-14_05_09--s--id--x"), "read");
    EXPECT_NE(message("run--2024_13_15-14_05_09--s--id"), "read");
}

TEST(LogRunFolder, FilterGoesOnBehindLaterFoldersToOldNames)
{
    std::vector<std::filesystem::path> folders{
        "run-2021_05_06-07_08_09-s", "notes", "run--2024_03_15-14_05_09_000000_+0000--s--id",
        "run--2020_03_15-14_05_09_000000_+0000--s--id", "run--2021_03_15-14_05_09_000000_+0000--other--id"};
    auto found = filter_run_folders(DateTime({2020, 6, 1}, std::chrono::seconds(0)),
                                    DateTime({2022, 1, 1}, std::chrono::seconds(0)), "s", folders);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].date.fields().year, 2021);
    EXPECT_THROW(filter_run_folders(DateTime({2020, 6, 1}), {}, {}, folders), TypeError); // of which zone?
}

TEST(ScriptRunFolderHierarchy, NamesThePlacesOfANewRun)
{
    auto run = ScriptRunFolderHierarchy::generate_new("logs/");
    EXPECT_EQ(run.root_folder().parent_path(), "logs/runs");
    EXPECT_EQ(LogRunFolder::from_path(run.root_folder()).script_name, "test_constants");
    EXPECT_EQ(run.text_logs_file("main_info"), run.root_folder() / "log_main_info.txt");
    EXPECT_EQ(run.image_metadata_folder().filename(), "images_metadata");
}

}
}
