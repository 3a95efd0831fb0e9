/*
 * Checks how old run folders are trimmed by number, size and age. The fixture creates runs whose
 * names carry a date and an id, trim_run_logs deletes from a real temporary folder, and the ids
 * that remain are compared. Runs are judged from the newest to the oldest, so one broken limit
 * also removes what is older.
 */
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/logging/run_logs.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

class TrimRunLogs : public testing::Test
{
protected:
    // A run of so many days ago whose log has a size of 10 bytes.
    std::filesystem::path add_run(int days_ago)
    {
        // The age has to be in the name, since the folders themselves are all created now.
        auto date =
            format_time(DateTime::now_local() - std::chrono::days(days_ago), "%Y_%m_%d-%H_%M_%S_%f_%z");
        auto path = folder.path() / ("run--" + date + "--script--id" + std::to_string(days_ago));
        std::filesystem::create_directory(path);
        write_file(path / "log.txt", "0123456789");
        return path;
    }

    // The days of the runs that are left.
    std::vector<int> left(int runs) const
    {
        // Ids from 0 up to but not including runs are looked for. The name must end in the id, so
        // a renamed folder or an archive is not counted.
        std::vector<int> days;
        for (const auto& entry : std::filesystem::directory_iterator(folder.path())) {
            auto name = entry.path().filename().string();
            for (int day = 0; day < runs; ++day)
                if (name.ends_with("--id" + std::to_string(day)))
                    days.push_back(day);
        }
        std::ranges::sort(days);
        return days;
    }

    TemporaryFolder folder;
};

TEST_F(TrimRunLogs, DeletesTheFirstThatBreaksALimitAndAllOlderOnes)
{
    struct Case
    {
        RunLogLimits limits;
        std::vector<int> left;
    };
    // With 10 bytes a run, 25 bytes hold two and 30 hold exactly three, so reaching a limit is
    // allowed. The run of four days ago is slightly older than that once trimmed, so it breaks
    // max_days_old = 4.
    for (const Case& test : std::vector<Case>{{{}, {0, 1, 2, 3, 4}},
                                              {{.max_number_of_logs = 3}, {0, 1, 2}},
                                              {{.max_disk_size = 25}, {0, 1}},
                                              {{.max_disk_size = 30}, {0, 1, 2}},
                                              {{.max_days_old = 4}, {0, 1, 2, 3}},
                                              {{.max_disk_size = 45, .max_number_of_logs = 2}, {0, 1}}}) {
        for (int day = 4; day >= 0; --day)
            add_run(day);
        // A folder that does not exist is passed over without an error.
        trim_run_logs({folder.path(), folder.path() / "missing"}, test.limits);
        EXPECT_EQ(left(5), test.left);
        for (const auto& entry : std::filesystem::directory_iterator(folder.path()))
            remove_path(entry.path());
    }
}

// The running log alone exceeds the 5 bytes, yet it stays. The older run and the one-byte archive
// go, because the limit is already broken when their turn comes.
TEST_F(TrimRunLogs, NeverDeletesARunThatGoesOnNorFilesOfTheUser)
{
    add_run(2);
    auto running = add_run(1);
    auto archive = add_run(3);
    std::filesystem::rename(archive, archive.string() + ".folder");
    write_file(archive.string() + ".zip", "x");
    write_file(folder.path() / "run-tests.sh", "mine");
    // Marks the run as in use for the lifetime of this object, so it must outlive the trimming.
    RunInUse in_use(running);
    trim_run_logs({folder.path()}, {.max_disk_size = 5});
    EXPECT_THAT(left(4), ElementsAre(1));
    EXPECT_FALSE(std::filesystem::exists(archive.string() + ".zip"));
    EXPECT_TRUE(std::filesystem::exists(folder.path() / "run-tests.sh"));
}

TEST_F(TrimRunLogs, FoldersWithoutADateCountByTheirLastChange)
{
    auto path = folder.path() / "run-backup";
    std::filesystem::create_directory(path);
    auto age = std::chrono::abs(DateTime::now_utc() - get_date_from_run_folder_name(path));
    EXPECT_LT(age, std::chrono::minutes(1));
    // A missing folder gives a time in the far past instead of an exception, so it sorts as the
    // oldest.
    EXPECT_LT(get_date_from_run_folder_name(folder.path() / "run-gone"),
              DateTime::now_utc() - std::chrono::days(500000));
}

}
}
