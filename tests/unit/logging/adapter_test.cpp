/*
 * Exercises logger adapters, command wrapping and scoped settings. The logging tests create a
 * RecordingHandler before they log, then compare the names, messages or attached data it kept. The
 * setting test needs no logger and counts how often its setup and cleanup callbacks run.
 */
#include "support/recording_handler.h"
#include "tarvik/base/errors.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/command.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/scoped_setting.h"

#include <gmock/gmock.h>

using namespace tarvik;
using testing::ElementsAre;

namespace {

const Screen SCREEN(cv::Mat(4, 6, CV_8UC3, cv::Scalar(10, 20, 30)));

}

TEST(Adapter, stamps_the_robot_and_shares_the_picture)
{
    RecordingHandler log;
    auto logger = get_logger_advanced("core.actions", "r1");
    // The robot attached here must win over the r1 given at creation. The note about the debug
    // folder is added to the message by the logger.
    logger.attach_robot_id("r2").info("-> click", {.image = SCREEN});

    ASSERT_EQ(log.records().size(), 1u);
    const LogRecord& record = log.records()[0];
    EXPECT_EQ(record.name, "tarvik.core.actions");
    EXPECT_EQ(record.robot_id, "r2");
    EXPECT_EQ(record.message, "-> click -- image in debug folder");
    // Equal data pointers mean the record refers to the same pixels; a deep copy would fail here
    // even with equal values.
    EXPECT_EQ(record.image->screen().image().data, SCREEN.image().data);
    EXPECT_THAT(record.where.file, testing::EndsWith("adapter_test.cpp"));
}

TEST(Adapter, prints_data_one_element_a_line_and_leaves_out_what_is_empty)
{
    RecordingHandler log;
    auto logger = get_logger_advanced("test");
    const std::vector<std::vector<int>> nested = {{1, 2}, {3}};
    // Later elements go on a new line, two columns past the bracket of their own list: counted
    // from 0, the bracket after 'items' is at column 11, so True starts at 13.
    const Value map = ValueMap{{"name", "x"}, {"items", ValueList{1, true}}};
    logger.debug("nested", {.data = nested});
    logger.debug("map", {.data = map});
    logger.debug("boxes", {.data = std::vector{BoundBox(1, 2, 3, 4)}});
    logger.debug("path", {.data = std::filesystem::path("/a/b")});
    logger.debug("secret", {.data = Value(ValueList{Secret("hunter2")})});
    // Empty, zero and false data leave the bare message. These five values and the empty vector
    // below give the six "empty" entries.
    for (const Value& nothing : {Value(), Value(ValueList{}), Value(0), Value(""), Value(false)})
        logger.debug("empty", {.data = nothing});
    logger.debug("empty", {.data = std::vector<int>{}});

    EXPECT_THAT(log.messages(), ElementsAre("nested\n[ [ 1,\n    2],\n  [ 3]]",
                                            "map\n{ 'name': 'x',\n  'items': [ 1,\n             True]}",
                                            "boxes\n[ <BoundBox N/A [1, 2],[3, 4] '' .../>]", "path\n'/a/b'",
                                            "secret\n[ Secret('********')]", "empty", "empty", "empty",
                                            "empty", "empty", "empty"));
}

TEST(Command, is_logged_and_names_its_class_in_failed_assertions)
{
    RecordingHandler log;
    const auto logger = get_logger_advanced("test");
    EXPECT_EQ(command_wrapper(logger, "Mask", [] { return 7; }), 7);
    EXPECT_THAT(log.messages(), ElementsAre("[COMMAND] [start] Mask", "[COMMAND] [finished] Mask"));

    try {
        command_wrapper(logger, "Mask", [] { throw AssertionError("no screen"); });
        FAIL();
    } catch (const AssertionError& error) {
        EXPECT_STREQ(error.what(), "Mask: no screen");
    }
    // Two start lines and one finish line: the command that threw is not reported as finished.
    EXPECT_EQ(log.messages().size(), 3u);
}

TEST(ScopedSetting, stays_until_cleaned_and_is_undone_once)
{
    int setups = 0, cleanups = 0;
    auto counted = [&] {
        return make_setting(
            "Counted", [&] { ++setups; }, [&] { ++cleanups; });
    };
    counted();
    EXPECT_EQ(setups, 1);
    EXPECT_EQ(cleanups, 0) << "a dropped setting stays in force";

    // Setup ran once for the dropped setting, runs again on this creation and a third time when
    // the scope is entered.
    auto setting = counted();
    EXPECT_THROW(
        {
            SettingScope scope(setting);
            EXPECT_EQ(setups, 3);
            throw ValueError("x");
        },
        ValueError);
    EXPECT_EQ(cleanups, 1);
    // The exception left the scope and so cleaned up already; another call must change nothing.
    setting->clean();
    EXPECT_EQ(cleanups, 1);
}
