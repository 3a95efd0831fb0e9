#include "editor/core/archive/log_source.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/image/screen.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/image.h"

#include <gmock/gmock.h>

#include <thread>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

Screen screen(int shade)
{
    return Screen(cv::Mat(40, 60, CV_8UC3, cv::Scalar::all(shade)));
}

std::vector<std::string> messages(const LogContext& log)
{
    std::vector<std::string> messages;
    for (const LogRow& row : log.records)
        messages.push_back(row.msg);
    return messages;
}

TEST(FolderLog, ShowsWhatTheRuntimeWrote)
{
    const TemporaryFolder folder;
    const auto run = folder.path() / "run-1";
    {
        LoggingContext context(std::make_shared<TarvikConfig>(), run);
        auto robot = get_logger_advanced("robot", "web-1");
        robot.info("before every picture");
        for (int shade : {10, 20, 30}) {
            robot.info("looks", {.image = logging::Image(screen(shade)).draw_point({30, 20})});
            robot.info("first | second\n  more");
            std::this_thread::sleep_for(std::chrono::milliseconds(2)); // pictures are named after their time
        }
    }
    get_logger().set_level(0);

    for (bool drawn : {false, true}) {
        const LogContext log = load_log_source(run, {}, {.generate_images = drawn});
        EXPECT_EQ(log.root_action, nullptr);
        EXPECT_EQ(log.properties.scenario_name, "run-1");
        ASSERT_EQ(log.ordered_images.size(), 3u);
        std::vector<int> shades;
        for (const LogRow& row : log.records) {
            if (row.msg != "first | second\nmore")
                continue;
            EXPECT_EQ(row.level, "INFO");
            EXPECT_EQ(row.robot_id, "web-1");
            EXPECT_EQ(row.logger_name, "tarvik.robot");
            ASSERT_NE(row.image, "") << row.time;
            const cv::Mat image = log.get_image(row.image);
            shades.push_back(image.at<cv::Vec3b>(0, 0)[0]);
            const bool has_cross = image.at<cv::Vec3b>(20, 30) == cv::Vec3b(0, 0, 255);
            EXPECT_EQ(has_cross, drawn);
        }
        EXPECT_THAT(shades, ElementsAre(10, 20, 30));
    }
}

TEST(FolderLog, ReadsLinesOfEveryKind)
{
    const TemporaryFolder folder;
    EXPECT_THROW(load_log_source(folder.path()), FileNotFoundError);
    write_file(folder.path() / "log_MainProcess_debug.txt",
               "\n  Warning of a library\r\n"
               "2024-10-17 01:05:23.123+02:00 |  | web-1 | ln  12 |    INFO | tarvik.robot | a | b \n"
               "   Traceback\n\n  ValueError\n"
               "2024-10-17 01:05:23.124+02:00 |  | web-1 | ln  12 | VERBOSE | tarvik.robot | chatter\n"
               "2024-10-17 01:05:23,200 | s1 |  | ln 1 | error | tarvik | \n");
    const LogContext log = load_log_source(folder.path());
    ASSERT_THAT(messages(log),
                ElementsAre("Warning of a library", HasSubstr("a | b\nTraceback\n\nValueError\n2024"), ""));
    EXPECT_EQ(log.records[0].time, "");
    EXPECT_EQ(log.records[1].time, "2024-10-17 01:05:23.123+02:00");
    EXPECT_EQ(log.records[1].line_info, "ln  12");
    EXPECT_EQ(log.records[2].level, "ERROR");
    EXPECT_EQ(log.records[2].step_id, "s1");
}

// The names of pictures tell the milliseconds without leading zeros.
TEST(FolderLog, LinksRecordsToTheLastPictureBeforeThem)
{
    const TemporaryFolder folder;
    const auto pictures = folder.path() / "images_metadata";
    auto line = [](const std::string& milliseconds) {
        return "2024-10-17 01:05:23." + milliseconds + "+02:00 |  |  |  | INFO | tarvik | " + milliseconds +
               "\n";
    };
    write_file(folder.path() / "log_MainProcess_debug.txt",
               line("006") + line("007") + line("049") + line("050") + line("399") + line("400"));
    std::filesystem::create_directories(pictures);
    std::filesystem::create_directories(folder.path() / "out");
    for (const std::string milliseconds : {"7", "50", "400"})
        write_file(folder.path() / "out" / ("2024-10-17_01-05-23-" + milliseconds + "_tarvik_INFO.png"), "x");
    write_file(folder.path() / "out" / "somebody else's.png", "x");

    const LogContext log = load_log_source(folder.path());
    EXPECT_EQ(log.ordered_images.front(), "somebody else's");
    EXPECT_TRUE(log.get_image(log.ordered_images.front()).empty());
    std::vector<std::string> linked;
    for (const LogRow& row : log.records)
        linked.push_back(row.image.empty() ? "" : row.image.substr(20, row.image.find("_tarvik") - 20));
    EXPECT_THAT(linked, ElementsAre("", "7", "7", "50", "50", "400"));
}

}
