/*
 * Checks how log records become a tree that follows the running blocks, how that tree is stored
 * and read again, and how the editor's log file is renewed at each start. A RunLogRecorder writes
 * into a shared RunLog: push and pop move the current node, and records from the loggers are added
 * to it. Pictures lie in a store of their own, and messages refer to them by key.
 */
#include "editor/core/log/editor_log.h"
#include "editor/core/log/log_file.h"
#include "editor/core/run_log/run_log_recorder.h"
#include "support/log_outline.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/image/screen.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/image.h"

#include <gmock/gmock.h>

#include <regex>
#include <thread>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

Screen screen(int rows, int columns, int shade)
{
    return Screen(cv::Mat(rows, columns, CV_8UC3, cv::Scalar(shade, 0, 0)));
}

// The data is held apart from the recorder, so tests can look at it after the recorder is gone.
// The level of the logger is shared by the whole process and is therefore set back to 0 at the
// end.
struct RunLogs : testing::Test
{
    RunLogs() { get_logger().set_level(log_level::DEBUG); }
    ~RunLogs() override { get_logger().set_level(0); }

    std::shared_ptr<RunLog> data = std::make_shared<RunLog>();
};

TEST_F(RunLogs, FollowTheBlocksThatRun)
{
    {
        RunLogRecorder log(data);
        // No node is open yet, so this record has no place in the tree and is left out.
        get_logger("robot").info("too early");
        log.push(LogNodeType::ACTION, "loop");
        for (int pass : {0, 1}) {
            log.push(LogNodeType::ITERATION, pass);
            log.push(LogNodeType::ACTION, "click");
            get_logger("robot").info("clicked");
            // The record comes from another thread and still belongs to the block that is open in
            // the recorder. The join makes sure that it arrives before the pop.
            std::thread([] { get_editor_logger("action").warning("elsewhere"); }).join();
            log.pop();
            log.pop();
        }
        get_editor_logger("action").error("after");
        log.pop();
        // A pop without an open node must do no harm, and the record after it is left out like the
        // one before the first push.
        log.pop(); // one too many
        get_logger("robot").info("too late");
    }
    get_logger("robot").info("closed");
    EXPECT_EQ(outline(data->root), "loop([0 click(clicked elsewhere)] [1 click(clicked elsewhere)] after)");
}

TEST_F(RunLogs, KeepEachScreenshotOnceAndComeBackFromAFile)
{
    const Screen first = screen(20, 30, 10);
    {
        RunLogRecorder log(data);
        log.push(LogNodeType::ACTION, "click");
        auto robot = get_logger_advanced("robot", "web-1");
        robot.info("plain", {.image = first});
        // The point is kept as an annotation beside the picture. The pixels equal those of the
        // first picture, though they lie in other memory, so both messages share one key.
        robot.info("drawn", {.image = logging::Image(screen(20, 30, 10)).draw_point({3, 4})});
        // 30 rows of 20 pixels hold the same 1800 bytes as 20 rows of 30, so only the shape tells
        // the two pictures apart.
        robot.info("same bytes", {.image = screen(30, 20, 10)});
        robot.info("none");
    }
    const auto& keys = data->images.keys();
    // Three messages with pictures leave two stored pictures.
    ASSERT_EQ(keys.size(), 2u);
    EXPECT_EQ(keys[0].size(), 86u);
    EXPECT_EQ(keys[1], keys[0] + "_0") << "another picture with the same bytes";
    EXPECT_TRUE(Screen(data->images.get(keys[0])) == first);

    StoredWriter writer;
    const Value root = data->root.write(writer);
    const std::string document = writer.document(root);
    StoredReader reader(document);
    const LogRecordNode read = LogRecordNode::read(reader.root(), reader);
    EXPECT_EQ(outline(read), outline(data->root));
    std::vector<LogMsg> messages;
    read.visit([&](const LogMsg& message) { messages.push_back(message); });
    ASSERT_EQ(messages.size(), 4u);
    EXPECT_EQ(messages[0].image, keys[0]);
    EXPECT_EQ(messages[0].logger_name, "tarvik.robot");
    EXPECT_EQ(messages[0].level, "INFO");
    // The click node is the first child of the root and its first message the one called "plain".
    // Its time must come back from the document unchanged.
    EXPECT_EQ(messages[0].time, std::get<LogMsg>(std::get<1>(data->root.children[0])->children[0]).time);
    ASSERT_EQ(messages[1].annotation.size(), 1u);
    EXPECT_EQ(std::get<logging::MethodDrawPoint>(messages[1].annotation[0]).point, (logging::Pixel{3, 4}));
    EXPECT_EQ(messages[3].image, "");
}

TEST(LogTree, ReadsDrawingsOfOtherVersions)
{
    // The list is JSON within a JSON string, and the raw literal keeps the backslashes that this
    // needs. The first drawing gives its method under "name", the second under "method_name" and
    // with a method that the reader has to pass over.
    const std::string drawings =
        R"([{\"name\": \"_process_draw_point\", \"args\": [[1, 2], [0, 0, 255]]}, {\"method_name\": \"draw_star\"}])";
    // Each "__class__" is a key into "__mapping__", which tells the reader what type the object
    // has.
    StoredReader reader(
        R"({"obj": {"idx": null, "type_": "root", "children": [{"logger_name": "a", "msg": "m", "level": "INFO",
            "time": {"isoformat": "2025-01-31T14:05:09+01:00", "__class__": "0x2"},
            "metadata": {"image": "k", "annotation": {"metadata": ")" +
        drawings + R"(", "__class__": "0x3"}}, "__class__": "0x1"}], "__class__": "0x0"},
            "__mapping__": {"0x0": ["src.log", "LogRecordNode"], "0x1": ["src.log", "LogMsg"],
                            "0x2": ["datetime", "datetime"], "0x3": ["src.log", "TarvikMetadataHolder"]}})");
    const auto root = LogRecordNode::read(reader.root(), reader);
    const auto& message = std::get<LogMsg>(root.children.at(0));
    ASSERT_EQ(message.annotation.size(), 1u);
    EXPECT_EQ(std::get<logging::MethodDrawPoint>(message.annotation[0]).point, (logging::Pixel{1, 2}));
}

TEST(EditorLog, BeginsANewFileWithEachStart)
{
    TemporaryFolder folder;
    const auto file = folder.path() / "logs" / "editor.log";
    Logger& logger = get_editor_logger();
    for (int start = 1; start <= 4; ++start) {
        // From the second start on, the former file must have been moved away by now, or the next
        // check would find it.
        setup_logging(file, {.max_logs_kept = 2});
        EXPECT_FALSE(std::filesystem::exists(file)) << "made with the first record";
        get_editor_logger("vault").debug("start " + std::to_string(start));
        for (const auto& handler : logger.handlers())
            logger.remove_handler(handler.get());
    }
    logger.set_level(0);
    // The match covers the whole file, so it must hold exactly one record, that of the last start.
    const std::regex form(
        R"([\d-]{10} [\d:]{8},\d{3} - \[MainThread\(\d+\)\] - tarvik_editor.vault - DEBUG - start 4\n)");
    EXPECT_TRUE(std::regex_match(read_file(file), form)) << read_file(file);
    // With two old files kept, four starts leave 4 in editor.log, 3 in editor.1.log and 2 in
    // editor.2.log, while the first is gone.
    EXPECT_THAT(read_file(file.parent_path() / "editor.1.log"), HasSubstr("start 3"));
    EXPECT_THAT(read_file(file.parent_path() / "editor.2.log"), HasSubstr("start 2"));
    EXPECT_FALSE(std::filesystem::exists(file.parent_path() / "editor.3.log"));
}

}
