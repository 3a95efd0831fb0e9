#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/logging/context.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"
#include "tarvik/run/steps_run_handler.h"

#include <gmock/gmock.h>
#include <regex>

namespace tarvik {
namespace {

struct TestService : ClosableService
{
    TestService(std::string name, std::string& closed, bool fails = false)
        : name(std::move(name)), closed(closed), fails(fails)
    {
    }
    void close() override
    {
        closed += name;
        if (fails)
            throw RuntimeError("stuck");
    }
    std::string text_form() const override { return name; }

    std::string name;
    std::string& closed;
    bool fails;
};

struct StubbornScenario : RunningScenario
{
    std::shared_ptr<StepsRunHandler> steps_run_handler() const override { return nullptr; }
    void close() override { throw RuntimeError("no"); }
    std::string text_form() const override { return "Stubborn"; }
};

class GlobalContextTest : public testing::Test
{
protected:
    ~GlobalContextTest() override { GlobalContext::clear(); }

    std::shared_ptr<TarvikConfig> config_in(const std::filesystem::path& log_folder)
    {
        auto config = std::make_shared<TarvikConfig>();
        config->logger.log_folder = log_folder;
        return config;
    }

    TemporaryFolder folder;
};

TEST_F(GlobalContextTest, IsOneForTheProcessUntilItIsCleared)
{
    auto first = GlobalContext::instance(config_in("a"));
    EXPECT_EQ(GlobalContext::instance(config_in("b")), first);
    EXPECT_EQ(create_global_context(), first);
    GlobalContext::clear();
    EXPECT_EQ(get_global_context(), nullptr);
    EXPECT_NE(GlobalContext::instance(config_in("b")), first);
}

TEST_F(GlobalContextTest, ClosesEverythingOnceAndInOrderWhateverFails)
{
    auto context = GlobalContext::instance(config_in(folder.path()));
    std::string closed;
    auto a = std::make_shared<TestService>("A", closed), c = std::make_shared<TestService>("C", closed);
    context->register_service(a);
    context->register_service(std::make_shared<TestService>("B", closed, true), 5);
    context->register_service(c);
    context->register_service(a);
    EXPECT_THROW(context->register_service(a, 1), ValueError);
    context->register_scenario(std::make_shared<StubbornScenario>());
    EXPECT_THROW(context->register_scenario(std::make_shared<StubbornScenario>()), RuntimeError);
    auto temporary = context->tmp_folders().root_path();
    auto logging = init_logging({}, context);

    context->close();
    context->close();
    EXPECT_EQ(closed, "BAC");
    EXPECT_EQ(context->scenario(), nullptr);
    EXPECT_TRUE(logging->main_logger().handlers().empty());
    EXPECT_FALSE(std::filesystem::exists(temporary));
    EXPECT_THAT(read_file(logging->script_run_log_folder() / "log_MainProcess_info.txt"),
                testing::AllOf(testing::HasSubstr("Scenario is still running, closing it"),
                               testing::HasSubstr("Cannot close B - exception")));
}

TEST_F(GlobalContextTest, WhatIsClosedMayAskItToClose)
{
    struct Impatient : TestService, RunningScenario
    {
        Impatient(std::string name, std::string& closed) : TestService(std::move(name), closed) {}
        std::shared_ptr<StepsRunHandler> steps_run_handler() const override { return nullptr; }
        void close() override
        {
            closed += "(";
            get_global_context()->close();
            closed += name + ")";
        }
        std::string text_form() const override { return name; }
    };
    std::string closed;
    auto context = GlobalContext::instance(config_in(folder.path()));
    context->register_scenario(std::make_shared<Impatient>("scenario", closed));
    context->register_service(std::make_shared<Impatient>("A", closed));
    context->register_service(std::make_shared<TestService>("B", closed));
    context->close();
    EXPECT_EQ(closed, "(scenario)(A)B");
}

TEST_F(GlobalContextTest, LeavesNoFolderWhenNobodyClosesIt)
{
    auto context = GlobalContext::create(config_in(folder.path()));
    auto temporary = context->tmp_folders().root_path();
    context.reset();
    EXPECT_FALSE(std::filesystem::exists(temporary));
}

TEST_F(GlobalContextTest, ClosesAtTheEndOfTheProcess)
{
    auto end_process = [&] {
        auto context = GlobalContext::instance(config_in(folder.path() / "logs"));
        std::filesystem::create_directory_symlink(context->tmp_folders().root_path(),
                                                  folder.path() / "temporary");
        init_logging(folder.path() / "run", context);
        std::exit(0);
    };
    EXPECT_EXIT(end_process(), testing::ExitedWithCode(0), testing::A<const std::string&>());
    EXPECT_TRUE(std::filesystem::is_symlink(folder.path() / "temporary"));
    EXPECT_FALSE(std::filesystem::exists(folder.path() / "temporary")) << "it still points to a folder";
}

TEST_F(GlobalContextTest, LoggingStartsOnceAndTrimsOldRuns)
{
    auto config = config_in(folder.path());
    config->logger.max_number_of_logs = 2;
    for (const char* day : {"01", "02", "03"})
        std::filesystem::create_directories(
            folder.path() / "runs" / ("run--2024_03_" + std::string(day) + "-14_05_09_123456_+0100--s--id"));
    auto context = GlobalContext::instance(config);
    EXPECT_THROW(context->script_run_log_folder(), RuntimeError);
    auto logging = init_logging({}, context);
    EXPECT_EQ(init_logging(folder.path() / "other", context), logging);
    EXPECT_EQ(context->script_run_log_folder().parent_path(), folder.path() / "runs");

    std::vector<std::string> runs;
    for (const auto& entry : std::filesystem::directory_iterator(folder.path() / "runs"))
        runs.push_back(entry.path().filename());
    EXPECT_THAT(runs, testing::UnorderedElementsAre(testing::HasSubstr("2024_03_03"),
                                                    context->script_run_log_folder().filename().string()));
    stop_logging();
    EXPECT_EQ(context->logging_context(), nullptr);
    stop_logging();
}

TEST(RobotId, IsUrlSafeAndNew)
{
    std::string id = generate_unique_robot_id("web");
    EXPECT_TRUE(std::regex_match(id, std::regex("web-[A-Za-z0-9_-]{6}"))) << id;
    EXPECT_NE(id, generate_unique_robot_id("web"));
}

}
}
