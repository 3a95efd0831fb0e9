/*
 * Runs whole logging sessions in a temporary folder and checks where records end up: console
 * streams, memory buffers, log files, image folders and archives. A test adjusts the configuration
 * before it passes it to a LoggingContext, logs through loggers shared by the whole process, and
 * then closes the context or lets it go out of scope. The size tests measure the folder to see old
 * runs and old lines make way for new ones. Tests of the orchestrator start this same binary again
 * as a child process, with a different environment.
 */
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/image/screen.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/metadata_files.h"

#include <array>
#include <cstdio>
#include <gmock/gmock.h>
#include <opencv2/core.hpp>
#include <thread>

using namespace tarvik;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
namespace fs = std::filesystem;

namespace {

const Screen SCREEN(cv::Mat(40, 60, CV_8UC3, cv::Scalar::all(200)));

class Context : public testing::Test
{
protected:
    // Loggers outlive a single test, so the main logger's level is put back to 0 before the next
    // one runs.
    ~Context() override { get_logger().set_level(0); }

    std::string text(const std::string& file) const { return read_file(run_ / file); }

    // Must stay declared before run_, which is built from its path. Members are destroyed in
    // reverse order, so the folder also goes last.
    const TemporaryFolder folder_;
    const fs::path run_ = folder_.path() / "run";
    std::shared_ptr<TarvikConfig> config_ = std::make_shared<TarvikConfig>();
};

}

TEST_F(Context, sends_each_record_where_it_belongs)
{
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    {
        // The inner block ends the context before the last two messages, which show what happens
        // to records when no context is active.
        LoggingContext context(config_, run_);
        auto logger = get_logger_advanced("robot", "r1");
        logger.info("a step");
        logger.info("a picture", {.image = SCREEN});
        logger.warning("careful", {.image = SCREEN});
        logger.debug("too much");
        EXPECT_EQ(context.text_buffer_handler()->buffer.entries().back().find("careful") != std::string::npos,
                  true);
        // Both pictures are buffered, whatever the level of their record.
        EXPECT_EQ(context.image_buffer_handler()->buffer.entries().size(), 2u);
    }
    get_logger().info("after the end");
    get_logger().error("trouble without a log");
    std::string output = testing::internal::GetCapturedStdout(),
                errors = testing::internal::GetCapturedStderr();
    // Standard output gets info records without a picture. Warnings go to standard error, and an
    // info message after the end goes nowhere.
    EXPECT_THAT(output, AllOf(HasSubstr("Tarvik version: "), HasSubstr("|         r1 | a step"),
                              Not(HasSubstr("picture")), Not(HasSubstr("careful")), Not(HasSubstr("after"))));
    // The line break right before the last message shows that an error logged without a context
    // still appears, but without time or robot columns.
    EXPECT_THAT(errors, AllOf(HasSubstr("| WARNING | careful -- image in debug folder"),
                              Not(HasSubstr("step")), HasSubstr("\ntrouble without a log")));
    EXPECT_THAT(text("log_MainProcess_info.txt"), AllOf(HasSubstr("a step"), Not(HasSubstr("careful"))));
    // The debug file also takes the records with pictures and the warning, yet "too much" is
    // missing because the default level keeps debug messages out.
    EXPECT_THAT(text("log_MainProcess_debug.txt"),
                AllOf(HasSubstr("a picture"), HasSubstr("careful"), Not(HasSubstr("too much"))));
    EXPECT_FALSE(fs::exists(run_ / "images"));
}

TEST_F(Context, levels_and_files_follow_the_configuration)
{
    // Levels are keyed by the full logger name, while get_logger takes the name without the
    // "tarvik." prefix.
    config_->logger.logging_levels["tarvik.chatty"] = "debug";
    config_->logger.log_to_file = false;
    config_->logger.log_images = false;
    testing::internal::CaptureStdout();
    LoggingContext context(config_, run_, "RunnerProcess_r1");
    get_logger("chatty").debug("detail");
    get_logger("quiet").debug("nothing");
    EXPECT_THAT(testing::internal::GetCapturedStdout(), Not(HasSubstr("detail")));
    // The message from "quiet" was logged later, so finding "detail" in the last entry also proves
    // that the other one was filtered out.
    EXPECT_THAT(context.text_buffer_handler()->buffer.entries().back(), HasSubstr("detail"));
    // The run folder itself must exist even with files and images turned off, since is_empty
    // throws for a missing path.
    EXPECT_TRUE(fs::is_empty(run_));
    // The fixture resets the main logger alone, so the level given to this one has to be undone
    // here.
    get_logger("chatty").set_level(0);
}

TEST_F(Context, lines_of_several_threads_never_mix)
{
    testing::internal::CaptureStdout();
    LoggingContext context(config_, run_);
    {
        // The threads are joined when this block ends, so all 800 messages are logged before the
        // context closes.
        std::vector<std::jthread> threads;
        for (char name : {'a', 'b', 'c', 'd'})
            threads.emplace_back([name] {
                for (int i = 0; i < 200; ++i)
                    get_logger(std::string("thread.") + name).info(std::string(100, name));
            });
    }
    context.close();
    std::string log = text("log_MainProcess_debug.txt"), output = testing::internal::GetCapturedStdout();
    for (char name : {'a', 'b', 'c', 'd'}) {
        std::string end = " | " + std::string(100, name) + "\n";
        // Splitting at 200 intact line ends gives 201 parts. A line broken up by another thread
        // would no longer match and would lower the count.
        EXPECT_EQ(split(log, end).size(), 201u);
        EXPECT_EQ(split(output, end).size(), 201u);
    }
}

TEST_F(Context, a_child_process_writes_its_debug_file_only)
{
    testing::internal::CaptureStdout();
    // The process name becomes part of the file name, and a name other than the main process gets
    // no info file.
    LoggingContext context(config_, run_, "RunnerProcess_r1");
    testing::internal::GetCapturedStdout();
    EXPECT_TRUE(fs::exists(run_ / "log_RunnerProcess_r1_debug.txt"));
    EXPECT_FALSE(fs::exists(run_ / "log_RunnerProcess_r1_info.txt"));
}

TEST_F(Context, that_cannot_start_leaves_no_handler_behind)
{
    config_->logger.logging_levels["tarvik"] = "loud";
    // No destructor runs for an object whose constructor throws, so the constructor itself has to
    // take back the handlers it added. The last check covers both failures of this test.
    EXPECT_THROW(LoggingContext(config_, run_), ValueError);
    config_->logger.logging_levels = {};
    // A folder in the place of the log file makes opening it fail, after the levels have been
    // accepted.
    fs::create_directories(run_ / "log_MainProcess_info.txt");
    EXPECT_THROW(LoggingContext(config_, run_), OSError);
    EXPECT_TRUE(get_logger().handlers().empty());
}

TEST_F(Context, close_draws_and_archives_even_after_a_broken_picture)
{
    config_->logger.log_compression = true;
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    LoggingContext context(config_, run_);
    auto logger = get_logger_advanced("robot");
    logger.info("a picture", {.image = SCREEN});
    logger.info("another", {.image = Screen(cv::Mat(9, 9, CV_8UC3, cv::Scalar::all(1)))});
    fs::path broken;
    // Directory order is unspecified, so either of the two pictures may be the one that gets
    // damaged; the test works with both.
    for (const auto& entry : fs::directory_iterator(run_ / "images_metadata"))
        if (entry.path().extension() == ".png")
            broken = entry.path();
    write_file(broken, "no picture");
    context.close(true);
    // The damaged file is named on standard error, and closing still goes on to archive the run
    // and remove its folder.
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr(broken.filename().string()));
    testing::internal::GetCapturedStdout();
    EXPECT_TRUE(get_logger().handlers().empty());
    EXPECT_TRUE(fs::exists(run_.string() + ".zip"));
    EXPECT_FALSE(fs::exists(run_));
}

TEST_F(Context, a_run_without_end_does_not_fill_the_disk)
{
    config_->logger.log_folder = folder_.path();
    config_->logger.max_disk_size = 400'000;
    // The date in the name makes this run older than the one generated below. With 300'000 of the
    // 400'000 bytes in use, it has to be deleted soon.
    const fs::path former = folder_.path() / "runs/run--2024_03_15-14_05_09_123456_+0100--script--id";
    const fs::path run = ScriptRunFolderHierarchy::generate_new(folder_.path()).root_folder();
    fs::create_directories(former);
    write_file(former / "log.txt", std::string(300'000, 'x'));
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();

    LoggingContext context(config_, run);
    auto logger = get_logger_advanced("robot");
    cv::Mat noise(40, 60, CV_8UC3);
    std::uintmax_t largest = 0;
    for (int step = 0; step < 400; ++step) {
        // Random pixels hardly compress: one picture holds 40 * 60 * 3 = 7200 bytes, so 400 of
        // them far exceed the limit.
        cv::randu(noise, 0, 255);
        // A cv::Mat shares its pixels when copied and randu fills them in place, so without the
        // clone earlier screens would change with each step.
        Screen screen(noise.clone());
        logger.info("step " + std::to_string(step), {.image = screen});
        logger.info("again " + std::to_string(step), {.image = screen});
        // Measured after every step, because the limit has to hold during the run and not just at
        // its end.
        largest = std::max(largest, calculate_size(folder_.path()));
    }
    std::string warnings = testing::internal::GetCapturedStderr();
    // Two parts mean that the warning appeared exactly once, however often something was deleted.
    EXPECT_EQ(split(warnings, "oldest ones are deleted").size(), 2u) << warnings;
    EXPECT_FALSE(fs::exists(former));
    EXPECT_THAT(read_file(run / "log_MainProcess_debug.txt"), HasSubstr("again 399"));
    context.close(true);
    testing::internal::GetCapturedStdout();
    // Closing draws images into the run folder, so the size is taken once more afterwards.
    EXPECT_LE(std::max(largest, calculate_size(folder_.path())), 400'000u);

    auto screenshots = logging::find_metadata_files(run / "images_metadata", {}, {}, 0);
    // The first file found carries the last message, so the newest screenshots are the ones that
    // were kept.
    EXPECT_THAT(read_file(screenshots.front().path), HasSubstr("again 399"));
    EXPECT_FALSE(fs::is_empty(run / "images"));
}

TEST_F(Context, a_run_keeps_its_lines_until_the_logs_really_reach_their_limit)
{
    config_->logger.log_folder = folder_.path();
    config_->logger.max_disk_size = 400'000;
    const fs::path former = folder_.path() / "runs/run--2024_03_15-14_05_09_123456_+0100--script--id";
    const fs::path run = ScriptRunFolderHierarchy::generate_new(folder_.path()).root_folder();
    fs::create_directories(former);
    write_file(former / "log.txt", std::string(200'000, 'x'));
    testing::internal::CaptureStdout();
    LoggingContext context(config_, run);
    int line = 0;
    auto write_lines = [&](int until) {
        for (; line < until; ++line)
            get_logger().info("line " + std::to_string(line) + ".");
        return read_file(run / "log_MainProcess_debug.txt");
    };

    std::string all = write_lines(1000);
    // Together with the 200'000 bytes of the former run this passes the limit, so that run must go
    // while this one keeps even its first line.
    EXPECT_GT(calculate_size(run), 200'000u);
    EXPECT_FALSE(fs::exists(former)) << "the oldest runs go first";
    EXPECT_THAT(all, AllOf(HasSubstr("line 0."), Not(HasSubstr("were deleted"))));

    std::string rest = write_lines(10'000);
    EXPECT_LE(calculate_size(folder_.path()), 400'000u);
    // Once no older run is left, the run loses its own oldest lines, and a notice takes their
    // place at the top of the file.
    EXPECT_THAT(rest.substr(0, rest.find('\n')), HasSubstr("were deleted, since the logs have reached"));
    auto first = rest.find("line ") + 5;
    for (int i = std::stoi(rest.substr(first)); i < line; ++i)
        ASSERT_THAT(rest, HasSubstr("line " + std::to_string(i) + "."));
    testing::internal::GetCapturedStdout();
}

TEST_F(Context, a_run_that_cannot_be_archived_is_kept)
{
    config_->logger.log_compression = true;
    config_->logger.generate_images.enabled = false;
    // A folder already occupies the archive's path, so the archive cannot be written. Closing must
    // report this without throwing and leave the logs in place.
    fs::create_directories(run_.string() + ".zip");
    testing::internal::CaptureStdout();
    LoggingContext context(config_, run_);
    context.close(true);
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("was not compressed"));
    EXPECT_TRUE(fs::exists(run_ / "log_MainProcess_debug.txt"));
}

TEST(DisableLogger, silences_until_the_last_block_ends)
{
    RecordingHandler log;
    auto one_thread = std::make_unique<DisabledLogger>(get_logger("noisy"));
    {
        auto another = disable_logger("noisy");
        // The first block ends while the second still holds the logger, so "x" must stay silent;
        // "y" comes after both are gone.
        one_thread.reset();
        get_logger("noisy").error("x");
    }
    get_logger("noisy").error("y");
    EXPECT_THAT(log.messages(), testing::ElementsAre("y"));
}

// The orchestrator is known by the environment that a process starts with, so these run in a child.
namespace {

// Runs one test of this binary in a child process and returns what it wrote to standard error; the
// child must exit with 0.
std::string stderr_under_prefect(const std::string& test)
{
    // The parent's process id is needed because /proc/self would mean the shell that popen starts.
    // The redirections work from left to right: standard error is joined to the pipe first, then
    // standard output is discarded. In the opposite order both would be lost.
    std::string command = "PREFECT__X=1 /proc/" + std::to_string(getpid()) +
                          "/exe --gtest_also_run_disabled_tests --gtest_filter=" + test + " 2>&1 >/dev/null";
    FILE* child = popen(command.c_str(), "r");
    std::string output;
    std::array<char, 4096> part;
    // Reads until the child closes its end, so that a full pipe cannot block it before pclose
    // waits for it.
    while (std::size_t count = fread(part.data(), 1, part.size(), child))
        output.append(part.data(), count);
    EXPECT_EQ(pclose(child), 0) << output;
    return output;
}

struct OrchestratorHost : Host
{
    std::string orchestrator_version() const override { return "3.1.0"; }
};

}

// The DISABLED_ prefix keeps this out of normal runs, where the variable is not set. The child
// process enables it by flag.
TEST_F(Context, DISABLED_logs_under_prefect)
{
    LoggingContext context(config_, run_);
    auto logger = get_logger_advanced("robot");
    logger.info("a step");
    logger.info("a picture", {.image = SCREEN});
}

TEST_F(Context, DISABLED_logs_under_prefect_3)
{
    set_host(std::make_unique<OrchestratorHost>());
    // The second round has a handler factory that throws. The context must start regardless, and
    // its message must not reach standard error.
    for (bool flow_runs : {true, false}) {
        set_orchestrator_handlers([&]() -> std::vector<std::shared_ptr<LogHandler>> {
            if (!flow_runs)
                throw RuntimeError("no flow runs");
            // Writes to standard error because that is the one stream the parent process reads.
            return {std::make_shared<logging::StreamHandler>(std::cerr, logging::info_formatter({}))};
        });
        LoggingContext context(config_, run_);
        get_logger().info(flow_runs ? "during a flow" : "outside a flow");
    }
}

TEST_F(Context, under_an_orchestrator_the_console_speaks_its_language)
{
    std::string frames = stderr_under_prefect("Context.DISABLED_logs_under_prefect");
    EXPECT_THAT(frames, AllOf(testing::StartsWith("[TRV-MSG]{\"log\""), HasSubstr("\"a step\""),
                              Not(HasSubstr("picture"))));
    // Both children get the same environment variable; the host that reports version 3.1.0 is what
    // replaces the framed messages with the orchestrator's own handlers.
    EXPECT_THAT(stderr_under_prefect("Context.DISABLED_logs_under_prefect_3"),
                AllOf(HasSubstr("| during a flow"), Not(HasSubstr("outside")), Not(HasSubstr("TRV-MSG"))));
}
