/*
 * Runs the cache of search results against real HDF5 files in a temporary folder. Most tests save
 * and find through a new service each time, as separate runs of a robot would, and read the shared
 * metrics or the log to see what happened. Where a test has to look into the file or harm it, it
 * goes past the service and uses the HDF5 library or plain file access. The later tests cover
 * trouble from outside: damage, locks, a full disk, a folder that cannot be made and processes
 * killed while they write.
 */
#include "tarvik/cache/hdf5_cache.h"

#include "support/recording_handler.h"
#include "support/screens.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"

#include <fcntl.h>
#include <fstream>
#include <gmock/gmock.h>
#include <hdf5.h>
#include <set>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace tarvik {

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// The left edge tells the boxes of a test apart; the rest is the same unless a text is given.
BoundBox box(int left, const std::string& text = "Save")
{
    BoundBox box(left, 10, left + 30, 20, TarvikCoreElementLabels::DEFAULT, 0.5);
    box.text = text;
    return box;
}

Screen screen(int number)
{
    // The number is spread over two colour channels, so screens up to 65535 differ in their pixels
    // and with them in their hash: 50000 becomes 80 and 195.
    return plain_screen(20, 10, cv::Scalar(number % 256, number / 256, 7));
}

class Hdf5Cache : public testing::Test
{
protected:
    TemporaryFolder temporary;
    // Folder and file are built from the members above them, so the order of these declarations
    // matters.
    std::filesystem::path folder = temporary.path() / "logs" / "cache";
    std::filesystem::path file = folder / "tarvik-core_cache_v12.hdf5";
    // Shared by the services of one test, so the counts go on from one service to the next.
    std::shared_ptr<MetricsStorage> metrics = std::make_shared<MetricsStorage>();

    HDF5CacheService service() { return {"robot-1", folder, metrics}; }
    // Makes a service of its own for each call, so a save and a later find have no service object
    // in common.
    CacheContextPtr search(const Screen& screen, const std::string& label = "Save")
    {
        return service().create_text_search_context(screen, Text(label), {}, "");
    }

    // As any other program reads and writes the file.
    template <class Use>
    auto with_hdf5(Use use)
    {
        // The result is kept while the file is closed, so that services can open it afterwards.
        // For this reason use has to return a value, if only a 0, and must close what it opens
        // inside the file.
        hid_t opened = H5Fopen(file.c_str(), H5F_ACC_RDWR, H5P_DEFAULT);
        EXPECT_GE(opened, 0);
        auto result = use(opened);
        EXPECT_GE(H5Fclose(opened), 0);
        return result;
    }
    std::int64_t number(const std::string& object, const char* attribute)
    {
        return with_hdf5([&](hid_t opened) {
            // Stays -99 if the attribute cannot be read, which no test expects.
            std::int64_t number = -99;
            hid_t id = H5Aopen_by_name(opened, object.c_str(), attribute, H5P_DEFAULT, H5P_DEFAULT);
            H5Aread(id, H5T_NATIVE_INT64, &number);
            H5Aclose(id);
            return number;
        });
    }
};

TEST_F(Hdf5Cache, remembers_searches_from_one_run_to_the_next)
{
    EXPECT_FALSE(search(screen(1))->find());
    BoundBox noted = box(100);
    noted.extra_data.set("whole_text", "Don't Save");
    // The third box equals the first and is dropped; the order of the others is kept.
    search(screen(1))->save({noted, box(50), box(100)});
    // An empty result is remembered as well: it means that nothing was on the screen, which is not
    // the same as a search never made.
    search(screen(2))->save({});

    auto found = search(screen(1))->find();
    EXPECT_THAT(found, testing::Optional(testing::ElementsAre(box(100), box(50))));
    // Boxes compare equal without regard to extra data, as the match above shows, so the data is
    // checked on its own.
    EXPECT_EQ(found->at(0).score, 0.5);
    EXPECT_EQ(found->at(0).extra_data, noted.extra_data);
    EXPECT_THAT(search(screen(2))->find(), testing::Optional(testing::IsEmpty()));
    EXPECT_FALSE(search(screen(1), "Open")->find());
    EXPECT_FALSE(service().create_text_search_context(screen(1), Text("Save"), {}, "pdf")->find());
    EXPECT_FALSE(service().create_text_search_context(screen(1), Text("Save"), box(1), "")->find());

    // The finds for screens 1 and 2 count as found. The misses are the very first find and the
    // three that differ in text, in the "pdf" argument or in the area.
    EXPECT_EQ(metrics->cache_save, 2);
    EXPECT_EQ(metrics->cache_found, 2);
    EXPECT_EQ(metrics->cache_miss, 4);
    EXPECT_EQ(number("/", "repack-lifetime"), 100);
    EXPECT_EQ(number(screen(1).sha1(), "group-lifetime"), 1000);
}

TEST_F(Hdf5Cache, is_kept_by_robots_that_close_after_the_end_of_main)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a process that has not used HDF5 yet
    // Static, because the exit handler below captures nothing and must still reach it.
    static std::function<void()> close;
    auto end_process = [&] {
        close = [&] { service().close(); };
        // Handlers run in reverse order. This one is registered before the first use of HDF5, so
        // it runs after the library has cleaned up, and closing the service must cope with that.
        std::atexit([] { close(); });
        search(screen(1))->save({box(50)});
        std::exit(0);
    };
    EXPECT_EXIT(end_process(), testing::ExitedWithCode(0), Not(HasSubstr("corrupted")));
}

TEST_F(Hdf5Cache, keeps_the_first_result_of_a_search)
{
    search(screen(1))->save({box(1)});
    RecordingHandler log;
    search(screen(1))->save({box(2)});
    EXPECT_THAT(log.messages(), Contains("Saving new box-records into already existing dataset is forbidden. "
                                         "Saving process will be skipped."));
    EXPECT_THAT(search(screen(1))->find(), testing::Optional(testing::ElementsAre(box(1))));
    // The skipped save is not counted.
    EXPECT_EQ(metrics->cache_save, 1);
}

TEST_F(Hdf5Cache, names_searches_as_earlier_files_do)
{
    RecordingHandler log;
    // Reads the identifier of a search from the message that find logs. The log keeps growing, so
    // the loop goes through all messages and the last match wins.
    auto name = [&](const CacheContextPtr& context) {
        context->find();
        std::string start = "Searching in cache using HDF5CacheContextData(identifier='", name;
        for (const std::string& message : log.messages())
            if (message.starts_with(start))
                name = message.substr(start.size(), message.find("', ") - start.size());
        return name;
    };
    HDF5CacheService cache = service();
    BoundBox area = box(5);
    Image picture(screen(3), 0.8);
    // The parts are joined by semicolons, with None for a missing area and nothing for an empty
    // text. Files on disk hold these names, so a change in the format would leave their entries
    // unfound.
    EXPECT_EQ(name(cache.create_text_search_context(screen(1), Button("Save"), {}, "")),
              "button;None;;FindMethod.AUTO-1;Save;False");
    EXPECT_EQ(name(cache.create_text_search_context(
                  screen(1), Button("Save", FindMethod::EQUAL | FindMethod::EXCLUSIVE), {}, "pdf")),
              "button;None;pdf;FindMethod.EQUAL|EXCLUSIVE-132;Save;False");
    EXPECT_EQ(name(cache.create_text_search_context(screen(1), Text("保存"), {}, "")),
              "text;None;;FindMethod.AUTO-1;;False")
        << "not the search for any text";
    // Area and picture enter the name by their hashes, so the same picture from another source is
    // the same search.
    EXPECT_EQ(name(cache.create_image_search_context(screen(1), picture, area, "")),
              "sub-image;" + area.sha1_hash() + ";;" + screen(3).sha1() + ";0.8");
    // The extra texts are added at the end in the order given.
    EXPECT_EQ(name(cache.create_search_context(screen(1), UIElementType::EMPTY_SPACE, {}, "", {"5", "3"})),
              "empty-space;None;;5;3");
}

TEST(CacheText, covers_what_tells_searches_apart)
{
    // Nested lists are flattened, and numbers look as Python writes them: 1.0 keeps its zero and
    // 1e-5 becomes 1e-05.
    EXPECT_EQ(cache_text(ValueList{true, 3, 0.8, 1.0, 1e-5, nullptr, ValueList{1, ValueList{2, 3}}}),
              "True;3;0.8;1.0;1e-05;None;1;2;3");
    EXPECT_EQ(cache_text(ValueMap{{"is_checked", false}, {"category", "mail"}}),
              "is_checked-False;category-mail");
    // A value without a fixed form here is refused rather than given a name that might clash.
    EXPECT_THROW(cache_text(Date(2026, 1, 2)), ValueError);
}

TEST_F(Hdf5Cache, forgets_screens_that_are_not_seen_for_a_thousand_closes)
{
    HDF5CacheService cache = service();
    search(screen(1))->save({box(1)});
    search(screen(2))->save({box(2)});
    // Each close lowers the counter of the file and that of each screen by one. A hundred closes
    // bring the file from 100 to 0, and the next one writes it anew and starts again at 100.
    for (int i = 0; i < 100; ++i)
        cache.close();
    EXPECT_EQ(number("/", "repack-lifetime"), 0);
    cache.close();
    EXPECT_EQ(number("/", "repack-lifetime"), 100); // the file was written anew
    // 1000 less the 101 closes so far.
    EXPECT_EQ(number(screen(1).sha1(), "group-lifetime"), 899);

    // Brings both screens from 899 to 0, where they are still kept.
    for (int i = 0; i < 899; ++i)
        cache.close();
    EXPECT_TRUE(search(screen(2))->find());
    // Being found sets the counter back to 1000, so the next close drops screen 1 alone.
    EXPECT_EQ(number(screen(2).sha1(), "group-lifetime"), 1000);
    cache.close();
    EXPECT_FALSE(search(screen(1))->find());
    EXPECT_TRUE(search(screen(2))->find());
}

TEST_F(Hdf5Cache, gives_the_space_of_forgotten_screens_back)
{
    HDF5CacheService cache = service();
    for (int i = 0; i < 300; ++i)
        search(screen(i))->save({box(i, std::string(1000, 'x'))});
    auto full = std::filesystem::file_size(file);
    with_hdf5([&](hid_t opened) {
        // Screen 0 stays. Deleting a link in HDF5 does not make the file smaller; that takes a new
        // file, which the closes below bring about.
        for (int i = 1; i < 300; ++i)
            H5Ldelete(opened, screen(i).sha1().c_str(), H5P_DEFAULT);
        return 0;
    });
    // A hundred closes use up the lifetime of the file and the last one rewrites it.
    for (int i = 0; i < 101; ++i)
        cache.close();
    // One of 300 screens is left, so a twentieth of the old size leaves ample room for what the
    // file itself needs.
    EXPECT_LT(std::filesystem::file_size(file), full / 20);
    EXPECT_TRUE(search(screen(0))->find());
}

TEST_F(Hdf5Cache, starts_anew_before_it_fills_the_disk)
{
    search(screen(1))->save({box(1)});
    // Makes the file one byte longer than 1,000,000,000. Finding still works at this size; it is
    // the next save that starts a new file, and so the result for screen 1 is gone afterwards.
    std::filesystem::resize_file(file, 1'000'000'001);
    EXPECT_TRUE(search(screen(1))->find());
    search(screen(2))->save({box(2)});
    EXPECT_LT(std::filesystem::file_size(file), 100'000u);
    EXPECT_FALSE(search(screen(1))->find());
    EXPECT_TRUE(search(screen(2))->find());
}

TEST_F(Hdf5Cache, replaces_a_damaged_file)
{
    std::string whole;
    // The contents are functions because two of them need whole, which is read only inside the
    // loop.
    auto damage = std::vector<std::pair<std::string, std::function<std::string()>>>{
        {"empty", [] { return ""; }},
        {"another kind of file", [] { return std::string(5000, 'x'); }},
        {"truncated", [&] { return whole.substr(0, whole.size() / 2); }},
        {"overwritten", [&] { return whole.substr(0, 300) + std::string(whole.size() - 300, 'x'); }},
    };
    for (const auto& [name, content] : damage) {
        SCOPED_TRACE(name);
        for (int i = 0; i < 20; ++i)
            search(screen(i))->save({box(i)});
        // Made before the damage, so that find is the first to meet it and not the check at the
        // start of a service.
        HDF5CacheService cache = service();
        whole = read_file(file);
        // The stream is a temporary, so the file is written and closed by the end of this
        // statement.
        std::ofstream(file) << content();
        RecordingHandler log;
        EXPECT_FALSE(cache.create_text_search_context(screen(1), Text("Save"), {}, "")->find());
        EXPECT_THAT(log.messages(), Contains("Cache file is corrupted. Rebuilding cache - find"));
        EXPECT_THAT(log.messages(), Contains("Corrupted cache file was rebuilt"));
        search(screen(1))->save({box(1)});
        EXPECT_TRUE(search(screen(1))->find());
        // The next kind of damage starts from a new file.
        std::filesystem::remove(file);
    }
}

// HDF5 keeps no checksum of texts and of their places, and follows wrong ones to its end.
TEST_F(Hdf5Cache, survives_every_damaged_byte_around_its_texts)
{
    search(screen(1))->save({box(1), box(2)});
    const std::string whole = read_file(file);
    // A set, since the ranges collected below may overlap and each byte need be tried only once.
    std::set<std::size_t> bytes;
    // HDF5 marks each block that holds texts of variable length with "GCOL". The first 40 bytes of
    // each block are taken.
    for (auto texts = whole.find("GCOL"); texts != whole.npos; texts = whole.find("GCOL", texts + 1)) {
        for (std::size_t byte = texts; byte < texts + 40; ++byte)
            bytes.insert(byte);
        // The position of the block as it is stored in the file, byte for byte. Where it occurs
        // again, something refers to the block, and the 4 bytes before and after these 8 are taken
        // as well.
        std::string address(reinterpret_cast<const char*>(&texts), sizeof texts);
        for (auto place = whole.find(address); place != whole.npos; place = whole.find(address, place + 1))
            for (std::size_t byte = place - 4; byte < place + 12; ++byte)
                bytes.insert(byte);
    }
    // Without this check the test would pass if no block had been found.
    ASSERT_GT(bytes.size(), 100u);
    DisabledLogger silent = disable_logger("core.cache.HDF5CacheStorageService");
    for (std::size_t byte : bytes) {
        std::string damaged = whole;
        // Inverts all bits of one byte; the next round starts from the whole file again.
        damaged[byte] = static_cast<char>(~damaged[byte]);
        std::ofstream(file) << damaged;
        auto found = search(screen(1))->find();
        // Finding nothing is acceptable, and so is the right result. Other boxes, an error that
        // gets out or a crash are not.
        EXPECT_TRUE(!found || *found == std::vector({box(1), box(2)})) << "byte " << byte;
    }
}

TEST_F(Hdf5Cache, works_without_a_file_that_another_process_holds)
{
    search(screen(1))->save({box(1)});
    HDF5CacheService cache = service();
    // Service and context exist before the lock is taken, so the calls below are the first to run
    // into it.
    auto context = cache.create_text_search_context(screen(1), Text("Save"), {}, "");
    int other = open(file.c_str(), O_RDWR);
    // A flock belongs to the opened file and not to the process, so a second open in this same
    // process shuts the cache out as another program would.
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    RecordingHandler log;
    EXPECT_FALSE(context->find());
    context->save({box(2)});
    cache.close();
    // A service that starts now cannot check the version and has to go on without it.
    service();
    RecordingHandler later(get_logger(), log_level::WARNING);
    // Lets go of the lock after 30 milliseconds, while the find below is already trying. Closing
    // the descriptor releases it.
    std::jthread soon([other] {
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        close(other);
    });
    EXPECT_TRUE(context->find()) << "it takes only a moment as a rule";
    EXPECT_THAT(later.messages(), testing::IsEmpty());
    for (const char* operation : {"find", "save", "close", "_validate_cache_version"})
        EXPECT_THAT(log.messages(),
                    Contains(std::string("Cache is locked. Skipping cache operation - ") + operation));
    // A search skipped because of the lock says nothing about the cache and is not counted as a
    // miss.
    EXPECT_EQ(metrics->cache_miss, 0);
    // The save during the lock was skipped, so the first result is still there.
    EXPECT_THAT(context->find(), testing::Optional(testing::ElementsAre(box(1))));
}

TEST_F(Hdf5Cache, keeps_what_it_has_when_the_disk_is_full)
{
    for (int i = 0; i < 50; ++i)
        search(screen(i))->save({box(i)});
    HDF5CacheService cache = service();
    RecordingHandler log;

    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // A write beyond the limit raises SIGXFSZ, which would end the process. When it is ignored,
    // the write fails with an error, as on a full disk.
    auto signal_before = signal(SIGXFSZ, SIG_IGN);
    // Leaves room for 100 more bytes, while each save below brings a text of 100,000.
    rlimit full{std::filesystem::file_size(file) + 100, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    for (int i = 100; i < 103; ++i)
        search(screen(i))->save({box(i, std::string(100'000, 'x'))});
    for (int i = 0; i < 101; ++i)
        cache.close(); // the last one cannot write a smaller file either
    // Limit and signal handler hold for the whole process, so they are put back before anything
    // else is written.
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, signal_before);

    EXPECT_THAT(log.messages(), Contains("Cache cannot be used. Skipping cache operation - save"));
    // A full disk must not be taken for damage, since a damaged file is replaced and its results
    // are lost.
    EXPECT_THAT(log.messages(), Not(Contains(HasSubstr("corrupted"))));
    for (int i = 0; i < 50; ++i)
        EXPECT_TRUE(search(screen(i))->find());
    // The failed saves left nothing behind that would block the same screen now.
    search(screen(100))->save({box(100)});
    EXPECT_TRUE(search(screen(100))->find());
}

TEST_F(Hdf5Cache, needs_no_folder_that_it_can_write_to)
{
    std::filesystem::create_directories(folder);
    RecordingHandler log;
    // No folder can be made under /proc, yet the service can be used: saving does nothing and
    // finding gives no result. The log mentions it once and not for each operation.
    HDF5CacheService cache("robot-1", "/proc/no/such/folder", metrics);
    auto context = cache.create_text_search_context(screen(1), Text("Save"), {}, "");
    context->save({box(1)});
    EXPECT_FALSE(context->find());
    cache.close();
    EXPECT_THAT(log.messages(), Contains(StartsWith("Searches are not remembered")).Times(1));

    std::ofstream(folder / "file") << "text";
    // A folder that cannot be made is tolerated, but a plain file in its place is an error.
    EXPECT_THROW(HDF5CacheService("robot-1", folder / "file"), NotADirectoryError);
    EXPECT_THROW(open_hdf5_storage("robot-1", folder), FileNotFoundError);
}

TEST_F(Hdf5Cache, tells_of_another_version)
{
    service();
    with_hdf5([&](hid_t opened) { return H5Adelete(opened, "__CACHE_VERSION__"); });
    // In its own file a new service puts the missing version back.
    service();
    EXPECT_TRUE(with_hdf5([&](hid_t opened) { return H5Aexists(opened, "__CACHE_VERSION__"); }));

    std::filesystem::path other = folder / "searches_v11.hdf5";
    std::filesystem::copy_file(file, other);
    // Points the helper at the copy, so the version is now deleted there.
    file = other;
    with_hdf5([&](hid_t opened) { return H5Adelete(opened, "__CACHE_VERSION__"); });
    RecordingHandler log;
    // Without the attribute the version comes from the file name, v11, and the result is a
    // warning, not an error.
    open_hdf5_storage("robot-1", other);
    EXPECT_THAT(log.messages(), Contains("Invalid version of cache detected! Cache may not work correctly! "
                                         "Expected 'v12', got 'v11'"));
}

// Several processes search, and each of them is killed at some moment.
TEST_F(Hdf5Cache, survives_processes_that_die_while_they_write)
{
    // The child processes stay below 22000, as 2 * 10000 + 19 * 100 + 99 is 21999, so they never
    // touch this screen or those from 60000 on.
    search(screen(50'000))->save({box(7)});
    for (int round = 0; round < 20; ++round) {
        std::vector<pid_t> others;
        for (int process = 0; process < 3; ++process) {
            others.push_back(fork());
            if (others.back() == 0) {
                DisabledLogger silent = disable_logger("core.cache.HDF5CacheStorageService");
                // A child has no way out of this loop and is ended by the signal, so it never goes
                // on with the test of its parent.
                for (int i = 0;; ++i) {
                    search(screen(process * 10'000 + round * 100 + i % 100))->save({box(i % 100)});
                    if (i % 10 == 0)
                        service().close();
                }
            }
        }
        // From 3 milliseconds in the first round to 60 in the last, so the children die at
        // different points of their work.
        usleep(3000 * (round + 1));
        for (pid_t other : others) {
            kill(other, SIGKILL);
            // Waits until the child is really gone and its locks with it, before the parent uses
            // the file.
            waitpid(other, nullptr, 0);
        }
        EXPECT_THAT(search(screen(50'000))->find(), testing::Optional(testing::ElementsAre(box(7))));
        // A screen not used in earlier rounds, which shows that the file can still be written to
        // and not just read.
        auto context = search(screen(60'000 + round));
        context->save({box(round)});
        EXPECT_THAT(context->find(), testing::Optional(testing::ElementsAre(box(round))));
    }
}

}

}
