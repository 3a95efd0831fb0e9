/*
 * Checks formatters, buffers and stream handlers one at a time by passing them hand-built records,
 * without a logging context. Nearly all tests start from the same sample record and change the
 * fields they are about. Expected texts are written out in full where column widths or time
 * offsets matter. The console protocol tests read the written line back as JSON to prove that its
 * content survived.
 */
#include "support/recording_handler.h"
#include "tarvik/base/errors.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"
#include "tarvik/record/json.h"

#include <gmock/gmock.h>
#include <sstream>

using namespace tarvik;
using namespace tarvik::logging;
using testing::ElementsAre;

namespace {

LogRecord some_record()
{
    LogRecord record;
    record.name = "tarvik.core.actions";
    record.message = "Clicked";
    // Late in the evening in UTC and with a part below a millisecond, so that offsets change the
    // date and rounding would show.
    record.created = parse_date_time("2024-10-16T23:05:23.007900+00:00");
    // Five letters but seven bytes in UTF-8, which reveals padding that counts bytes.
    record.robot_id = "příst";
    record.step_run_id = "1-2";
    return record;
}

}

TEST(LogFormat, fills_columns_from_the_left_and_uses_the_runs_offset)
{
    const auto offset = std::chrono::hours(2);
    LogRecord record = some_record();
    // 23:05 plus two hours falls on the next day, and .0079 is cut to .007, not rounded up. The
    // name gets five spaces to fill its ten columns.
    EXPECT_EQ(info_formatter(offset).format(record), "2024-10-17 01:05:23.007+02:00 |      příst | Clicked");

    record.exception_text = "ValueError: no";
    EXPECT_EQ(error_formatter(offset).format(record),
              "2024-10-17 01:05:23.007+02:00 |      příst |    INFO | Clicked\nValueError: no");

    record.robot_id.reset();
    std::string line = debug_formatter(offset).format(record);
    EXPECT_THAT(line, testing::StartsWith(
                          "2024-10-17 01:05:23.007+02:00 |          1-2 |            | ln   0 |    INFO | "));
    // The time can be read back from a line, but what was cut below the millisecond stays lost.
    EXPECT_EQ(TimezoneFormatter::deformat_time(line.substr(0, line.find(" | "))),
              parse_date_time("2024-10-17T01:05:23.007000+02:00"));
}

TEST(LogFormat, image_names_begin_with_the_time)
{
    EXPECT_EQ(image_timestamp(some_record(), std::chrono::hours(-5)), "2024-10-16_18-05-23-007");
}

TEST(LogBuffers, keep_the_newest)
{
    // The format holds nothing but the message, so the entries can be compared with plain numbers.
    TextBufferHandler texts(3, {std::array{"%(message)s"}, "", TimezoneFormatter()});
    ImageBufferHandler images(2, {});
    LogRecord record = some_record();
    const Screen screen(cv::Mat(2, 2, CV_8UC3, cv::Scalar(0)));
    for (int i = 0; i < 5; ++i) {
        record.message = std::to_string(i);
        // Records 0, 2 and 4 carry a picture. The image buffer skips the others and, with room for
        // two, ends up with 2 and 4.
        record.image = i % 2 == 0 ? std::make_shared<const Image>(screen) : nullptr;
        texts.handle(record);
        images.handle(record);
    }
    EXPECT_THAT(texts.buffer.entries(), ElementsAre("2", "3", "4"));
    ASSERT_EQ(images.buffer.entries().size(), 2u);
    EXPECT_EQ(images.buffer.entries()[1].image, record.image) << "the picture of the log call, not a copy";
    EXPECT_EQ(images.buffer.entries()[1].name, "2024-10-16_23-05-23-007_tarvik.core.actions_INFO.png");
    // A buffer without any room is refused at construction.
    EXPECT_THROW(ImageBufferHandler(0, {}), ValueError);
}

TEST(StreamHandler, writes_again_after_a_line_for_which_there_was_no_room)
{
    std::ostringstream stream;
    StreamHandler handler(stream, info_formatter({}));
    // A stream in this state ignores all output, so the handler has to clear it before writing or
    // one failure would silence it for good.
    stream.setstate(std::ios::badbit);
    handler.handle(some_record());
    EXPECT_THAT(stream.str(), testing::HasSubstr("Clicked"));
}

TEST(ConsoleProtocol, writes_one_ascii_line_that_no_text_can_break)
{
    std::ostringstream stream;
    JSONSerializedStreamHandler handler(stream);
    LogRecord record = some_record();
    // Contains a line break and both markers, which would end the frame early if they were written
    // unescaped.
    record.message = "Žluť\n[/TRV-MSG][TRV-MSG]{\"artifact\": \"false\"}[/TRV-MSG]";
    record.exception_text = "ValueError: no \xFF";
    record.extra["password"] = Secret("hunter2");
    record.extra["msg"] = "never replaces the message";
    handler.handle(record);

    std::string line = stream.str();
    const std::string prefix = "[TRV-MSG]", suffix = "[/TRV-MSG]";
    // The first closing marker must be the one at the very end, followed by nothing but the line
    // break.
    EXPECT_EQ(line.find(suffix), line.size() - suffix.size() - 1);
    EXPECT_EQ(line.find('\n'), line.size() - 1);
    EXPECT_TRUE(std::ranges::all_of(line, [](char c) { return static_cast<unsigned char>(c) < 128; }));
    EXPECT_THAT(line, testing::Not(testing::HasSubstr("hunter2")));

    Value message = parse_json(line.substr(prefix.size(), line.find(suffix) - prefix.size()));
    EXPECT_EQ(message["log"]["msg"], Value(record.message));
    // A byte that is not valid UTF-8 arrives as the replacement character instead of spoiling the
    // whole line.
    EXPECT_EQ(message["log"]["exc_text"], Value("ValueError: no \uFFFD"));
    EXPECT_EQ(message["log"]["robot_id"], Value("příst"));
    EXPECT_TRUE(message["log"]["args"].is_null());
}

TEST(ConsoleProtocol, a_record_that_has_no_json_form_is_dropped_and_logging_goes_on)
{
    std::ostringstream stream;
    JSONSerializedStreamHandler handler(stream);
    LogRecord record = some_record();
    // This value cannot be turned into JSON. The error is reported on standard error and the
    // stream stays empty, without half a frame.
    record.extra["picture"] = Opaque{};
    testing::internal::CaptureStderr();
    handler.handle(record);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("Logging error"));
    EXPECT_EQ(stream.str(), "");
    // The same handler must work again once the offending value is gone.
    record.extra = {};
    handler.handle(record);
    EXPECT_NE(stream.str(), "");
}
