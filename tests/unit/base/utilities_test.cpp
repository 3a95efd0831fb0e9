/*
 * Tests small helpers that have little in common: a dictionary of limited size, waiting for
 * conditions, paths made of text, and work with files and folders. Waiting runs on a fake clock,
 * so it takes no real time, while the file tests work on real temporary folders.
 */
#include "support/fake_time.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/limited_size_dict.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/str_path.h"
#include "tarvik/base/waiting.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

// Joins the keys in the order of iteration, which is also the order in which entries are dropped.
std::string keys(const LimitedSizeDict<char, int>& dict)
{
    std::string keys;
    for (const auto& [key, value] : dict)
        keys += key;
    return keys;
}

TEST(LimitedSizeDict, OnlyUseMakesAnEntryYoungAgain)
{
    LimitedSizeDict<char, int> dict(2);
    dict.store('a', 1);
    dict.store('b', 2);
    EXPECT_EQ(dict.use('a'), 1);
    dict.store('c', 3);
    // The use of 'a' left 'b' as the oldest entry, so 'b' had to make room for 'c'.
    EXPECT_EQ(keys(dict), "ac");
    EXPECT_EQ(*dict.find('a'), 1);
    dict.store('a', 4);
    dict.store('d', 5);
    // Neither find nor a new value for 'a' made it young again, so 'd' pushes it out.
    EXPECT_EQ(keys(dict), "cd");
    EXPECT_THROW(dict.use('a'), KeyError);
    EXPECT_EQ(dict.find('a'), nullptr);
}

TEST(WaitForConditions, WaitsWhileAllHold)
{
    FakeTime time;
    int looks = 0;
    // The second condition holds for two looks and fails at the third, so there are two waits of
    // half a second.
    wait_for_conditions({[] { return true; }, [&] { return ++looks < 3; }}, 10, "late");
    EXPECT_THAT(time.slept, ElementsAre(0.5, 0.5));

    time.slept.clear();
    try {
        wait_for_conditions({[] { return true; }}, 1, "still there");
        FAIL();
    } catch (const TimeoutError& error) {
        EXPECT_EQ(error.message(), "still there");
        // The looks at 0, 0.5 and 1.0 seconds are each followed by a wait; the one at 1.5 gives
        // up.
        EXPECT_EQ(time.slept.size(), 3u) << "exactly one second is not yet too late";
    }
}

TEST(StrPath, SplitsTextsAndComparesParts)
{
    StrPath path = StrPath("a//b/") / "c";
    EXPECT_THAT(path.parts(), ElementsAre("a", "b", "c"));
    EXPECT_EQ(printed(path), "StrPath(a/b/c)");
    StrPath dotted("a.b/c", ".");
    // The right path is split by its own separator into "x" and "y.z", then joined with the
    // separator of the left one.
    EXPECT_EQ((dotted / StrPath("x/y.z")).text(), "a.b/c.x.y.z");
    // Equality looks at the parts and not at the separator, and the hash has to agree with it.
    EXPECT_EQ(StrPath("a", "\\"), StrPath("a"));
    EXPECT_EQ(std::hash<StrPath>()(StrPath("a", "\\")), std::hash<StrPath>()(StrPath("a")));
}

TEST(Files, FindsFreeNames)
{
    TemporaryFolder folder;
    EXPECT_EQ(generate_file_name(folder.path(), "video", "mp4").filename(), "video_0.mp4");
    write_file(folder.path() / "video_0.mp4", "x");
    EXPECT_EQ(generate_file_name(folder.path(), "video", ".mp4").filename(), "video_1.mp4");
    // Without an ending the name is free, since the existing file is called video_0.mp4.
    EXPECT_EQ(generate_file_name(folder.path(), "video").filename(), "video_0");
}

TEST(PrivateFolder, BelongsToItsUserAlone)
{
    const TemporaryFolder folder;
    using std::filesystem::perms, std::filesystem::status;
    const std::filesystem::path old = folder.path() / "old", made = old / "tarvik/runs/";
    create_directory(old);
    const perms before = status(old).permissions();
    create_private_folder(made);
    // A folder that is already there is no error.
    create_private_folder(made);
    // A folder that existed before keeps its permissions; the two that were made are open to their
    // owner only.
    EXPECT_EQ(status(old).permissions(), before);
    EXPECT_EQ(status(old / "tarvik").permissions(), perms::owner_all);
    EXPECT_EQ(status(made).permissions(), perms::owner_all);
    write_file(folder.path() / "file", "");
    // A plain file stands where a parent folder would be needed.
    EXPECT_THROW(create_private_folder(folder.path() / "file/runs"), OSError);
}

TEST(Files, MeasuresAndRemovesFoldersButNotWhatLinksPointTo)
{
    TemporaryFolder folder;
    auto inside = folder.path() / "inside", outside = folder.path() / "outside";
    std::filesystem::create_directories(inside / "deep");
    std::filesystem::create_directory(outside);
    write_file(inside / "a", "12345");
    write_file(inside / "deep" / "b", "67");
    write_file(outside / "precious", "8");
    std::filesystem::create_directory_symlink(outside, inside / "link");
    // The two files have 5 and 2 bytes; the one behind the link is not counted.
    EXPECT_EQ(calculate_size(inside), 7u);
    EXPECT_EQ(calculate_size(inside / "a"), 5u);
    EXPECT_EQ(calculate_size(folder.path() / "missing"), 0u);
    remove_path(inside);
    // Removing what is already gone does nothing.
    remove_path(inside);
    EXPECT_FALSE(std::filesystem::exists(inside));
    EXPECT_TRUE(std::filesystem::exists(outside / "precious"));
}

}
}
