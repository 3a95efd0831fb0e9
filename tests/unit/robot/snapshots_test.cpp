#include "support/fake_runner_manager.h"
#include "support/fake_time.h"
#include "support/http_server.h"
#include "support/recording_handler.h"
#include "support/scene.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/image/encoding.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/robot/actions/log_buffer.h"
#include <gmock/gmock.h>
#include <zip.h>

namespace tarvik {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

using testing_support::ScriptedAnswer;
using testing_support::ScriptedServer;

const std::string UPLOAD = "/api/v1/upload-log";

// A robot whose run has a log, and the server that takes pictures of it.
class Snapshots : public testing::Test
{
protected:
    ~Snapshots() override { context_->close(); }

    void log_screens(int count) // screens 1, 2... are so many pixels high
    {
        for (int height = 1; height <= count; ++height)
            get_logger_advanced("robot").info("screen", {.image = Screen(cv::Mat(height, 40, CV_8UC3, 99))});
    }
    std::size_t images_left() const { return logging_->image_buffer_handler()->buffer.entries().size(); }

    TemporaryFolder folder_;
    ScriptedServer server_;

private:
    std::shared_ptr<const TarvikConfig> config() const
    {
        auto config = std::make_shared<TarvikConfig>();
        config->cache.enabled = false;
        config->credentials.client_id = "me";
        config->credentials.api_key = "hunter2";
        config->logger.upload_server.hostname = server_.url("/");
        config->logger.log_images = false;
        return config;
    }

    const std::shared_ptr<GlobalContext> context_ =
        GlobalContext::create(config(), {.register_at_exit_close = false});
    const std::shared_ptr<LoggingContext> logging_ =
        std::make_shared<LoggingContext>(context_->tarvik_config(), folder_.path() / "run");

protected:
    void SetUp() override { context_->register_logging_context(logging_); }

    ServiceFactory services_{std::make_shared<FakeRunnerManager>(), context_};
    FakeTime time_;
};

struct ZipEntry
{
    std::string name, content;
    bool stored;
};

std::vector<ZipEntry> entries_of(const std::filesystem::path& archive)
{
    int error = 0;
    zip_t* zip = zip_open(archive.c_str(), ZIP_RDONLY, &error);
    if (!zip)
        throw std::runtime_error("no archive");
    std::vector<ZipEntry> entries;
    for (zip_int64_t i = 0; i < zip_get_num_entries(zip, 0); ++i) {
        zip_stat_t about;
        zip_stat_index(zip, zip_uint64_t(i), 0, &about);
        std::string content(about.size, '\0');
        zip_file_t* file = zip_fopen_index(zip, zip_uint64_t(i), 0);
        zip_fread(file, content.data(), content.size());
        zip_fclose(file);
        entries.push_back({about.name, content, about.comp_method == ZIP_CM_STORE});
    }
    zip_discard(zip);
    return entries;
}

int height_of(const ZipEntry& picture)
{
    return decode_image(
               {reinterpret_cast<const std::uint8_t*>(picture.content.data()), picture.content.size()})
        .rows;
}

TEST_F(Snapshots, ArchiveTheNewestPicturesAndOtherFiles)
{
    std::vector<std::filesystem::path> files;
    for (std::string name : {"a/notes.txt", "b/notes.txt"}) {
        files.push_back(folder_.path() / name);
        std::filesystem::create_directories(files.back().parent_path());
        write_file(files.back(), name);
    }
    log_screens(4);
    auto snapshot = EmitImageLoggerBuffer{
        .number_of_images_to_emit = 2, .save_locally = true, .include_files = files}(services_);
    EXPECT_EQ(images_left(), 0);

    std::vector<ZipEntry> entries = entries_of(folder_.path() / "run/snapshot_0.zip");
    ASSERT_THAT(entries, SizeIs(4));
    EXPECT_EQ(height_of(entries[0]), 4);
    EXPECT_EQ(height_of(entries[1]), 3);
    EXPECT_THAT(entries[0].name, EndsWith("_INFO.png"));
    EXPECT_EQ(entries[2].name, "notes.txt");
    EXPECT_EQ(entries[3].name, "notes_1.txt");
    EXPECT_EQ(entries[3].content, "b/notes.txt");
    for (const ZipEntry& entry : entries)
        EXPECT_TRUE(entry.stored);

    const std::filesystem::path file = snapshot->snapshot_file();
    EXPECT_TRUE(std::filesystem::exists(file));
    snapshot.reset();
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(Snapshots, CountPicturesAsAsked)
{
    const std::filesystem::path file = folder_.path() / "notes.txt";
    write_file(file, "");
    struct Case
    {
        std::optional<int> number;
        std::size_t entries;
    };
    for (const Case& c : std::vector<Case>{{{}, 4}, {20, 4}, {3, 4}, {1, 2}, {0, 4}, {-1, 1}}) {
        log_screens(3);
        auto snapshot =
            EmitImageLoggerBuffer{.number_of_images_to_emit = c.number, .include_files = {{file}}}(services_);
        EXPECT_THAT(entries_of(snapshot->snapshot_file()), SizeIs(c.entries)) << c.number.value_or(99);
    }
    EXPECT_THROW(EmitImageLoggerBuffer{.number_of_images_to_emit = 0}(services_), ValueError);
}

TEST_F(Snapshots, AreNumberedAcrossTheirKinds)
{
    EXPECT_EQ(CreateGif{}(services_), nullptr); // nothing to show, and no number used
    log_screens(1);
    EXPECT_EQ(EmitImageLoggerBuffer{}(services_)->snapshot_file().filename(), "snapshot_0.zip");
    log_screens(2);
    std::filesystem::path gif = CreateGif{.save_locally = true}(services_)->snapshot_file().filename();
    EXPECT_EQ(gif, "snapshot_1.gif");
    EXPECT_THAT(read_file(folder_.path() / "run" / gif), testing::StartsWith("GIF89a"));
}

TEST_F(Snapshots, KeepTheBufferWhenAFileDoesNotFit)
{
    log_screens(2);
    EXPECT_THROW(CreateGif{.include_files = {{"notes.txt"}}}(services_), ValueError);
    EXPECT_THROW(EmitImageLoggerBuffer{.include_files = {{"no such file"}}}(services_), FileNotFoundError);
    EXPECT_EQ(images_left(), 2);
}

TEST_F(Snapshots, KeepGivenNamesInsideTheArchive)
{
    log_screens(1);
    auto snapshot = EmitImageLoggerBuffer{}(services_);
    const cv::Mat picture(5, 5, CV_8UC3, 9);
    snapshot->add_image(picture, "../../up.png").add_image(picture, "up.png").add_image(picture, "..");
    std::vector<std::string> names;
    for (const ZipEntry& entry : entries_of(snapshot->snapshot_file()))
        names.push_back(entry.name);
    EXPECT_THAT(names, ElementsAre(EndsWith("_INFO.png"), "up.png", "up_1.png", "...png"));
}

TEST_F(Snapshots, AreUploadedOnce)
{
    server_.answer(UPLOAD, {{.body = R"({"file_url": "/files/7"})"}});
    log_screens(1);
    RecordingHandler log;
    auto snapshot = EmitImageLoggerBuffer{.upload = true}(services_);
    snapshot->upload();

    ASSERT_THAT(server_.requests(), SizeIs(1));
    const httplib::Request request = server_.requests()[0];
    EXPECT_EQ(request.get_header_value("Authorization"), "me hunter2");
    EXPECT_EQ(request.get_file_value("file").filename, "snapshot_0.zip");
    EXPECT_EQ(request.get_file_value("file").content, read_file(snapshot->snapshot_file()));
    EXPECT_THAT(log.messages(), Contains("Download images at " + server_.url("/files/7")));
    EXPECT_THAT(log.messages(), Contains("File was already uploaded."));
    EXPECT_THAT(log.messages(), Each(Not(HasSubstr("hunter2"))));
}

TEST_F(Snapshots, AreSentAgainWhereThatMayHelp)
{
    struct Case
    {
        ScriptedAnswer answer;
        std::vector<double> waits;
        bool counts_as_uploaded = false;
    };
    for (const Case& c : std::vector<Case>{
             {{.status = 500}, {2, 2, 4, 8, 16, 32, 64, 120, 120}},
             {{.status = 413}, {}},
             {{.status = 302}, {}},
             {{.status = 200, .body = "hello"}, {}},
             {{.status = 204}, {}, true},
         }) {
        SCOPED_TRACE(c.answer.status);
        server_.answer(UPLOAD, {c.answer});
        time_.slept.clear();
        RecordingHandler log;
        log_screens(1);
        auto snapshot = EmitImageLoggerBuffer{.upload = true}(services_);
        EXPECT_EQ(time_.slept, c.waits);
        snapshot->upload();
        EXPECT_EQ(testing::Value(log.messages(), Contains("File was already uploaded.")),
                  c.counts_as_uploaded);
    }
}

}
}
