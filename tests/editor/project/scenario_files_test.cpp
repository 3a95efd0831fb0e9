/*
 * Checks two operations on real folders below a temporary root: preparing a scenario's temporary
 * folder, and moving one tree into another that already holds some of the same names. The write
 * helper gives files an age, so no test has to wait for one file to become older than another.
 */
#include "support/temporary_folder.h"

#include "editor/core/project/scenario_files.h"
#include "tarvik/base/files.h"

#include <chrono>
#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using namespace std::chrono_literals;
namespace fs = std::filesystem;

void write(const fs::path& file, const std::string& text, std::chrono::seconds age = 0s)
{
    fs::create_directories(file.parent_path());
    write_file(file, text);
    // Comes last, because writing the file sets its time to now.
    fs::last_write_time(file, fs::file_time_type::clock::now() - age);
}

TEST(ScenarioFolder, IsClearedForAWholeRunOnly)
{
    TemporaryFolder root;
    write(root.path() / "other" / "kept", "");
    write(root.path() / "outside", "");
    const fs::path folder = prepare_scenario_temp_dir(root.path(), "", false);
    EXPECT_EQ(folder, root.path() / "default"); // clearing the root would clear those of all scenarios
    write(folder / "sub" / "file", "");
    fs::create_directory_symlink(root.path() / "other", folder / "link");

    prepare_scenario_temp_dir(root.path(), "", false);
    EXPECT_TRUE(fs::exists(folder / "sub" / "file"));
    // The link goes with the rest, but what it points to must stay.
    prepare_scenario_temp_dir(root.path(), "", true);
    EXPECT_TRUE(fs::is_empty(folder));
    EXPECT_TRUE(fs::exists(root.path() / "other" / "kept"));
}

TEST(MergedFolders, KeepTheNewerFiles)
{
    TemporaryFolder root;
    const fs::path from = root.path() / "from", to = root.path() / "to";
    write(from / "a" / "older", "source", 60s);
    // Age 0 against 60 seconds: the destination is newer and wins.
    write(to / "a" / "older", "destination");
    write(from / "a" / "newer", "source");
    write(to / "a" / "newer", "destination", 60s);
    write(from / "b" / "new", "source");

    move_and_merge(from, to);
    EXPECT_FALSE(fs::exists(from));
    EXPECT_EQ(read_file(to / "a" / "older"), "destination");
    EXPECT_EQ(read_file(to / "a" / "newer"), "source");
    EXPECT_EQ(read_file(to / "b" / "new"), "source");

    // The first move left a file at to/b/new, which cannot take in a folder. The source must
    // survive the failure.
    write(from / "b" / "new" / "inner", "source"); // a folder where a file stands
    EXPECT_THROW(move_and_merge(from, to), fs::filesystem_error);
    EXPECT_TRUE(fs::exists(from / "b" / "new" / "inner"));
}

}
}
