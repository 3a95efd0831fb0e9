#include "support/message_of.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/run_context.h"
#include "tarvik/run/step.h"
#include "tarvik/run/steps_run_handler.h"

#include <barrier>
#include <gmock/gmock.h>
#include <thread>

namespace tarvik {
namespace {

struct TestScenario : RunningScenario
{
    explicit TestScenario(std::shared_ptr<MetricsStorage> metrics)
        : steps(std::make_shared<StepsRunHandler>(std::move(metrics)))
    {
    }
    std::shared_ptr<StepsRunHandler> steps_run_handler() const override { return steps; }
    void close() override {}
    std::string text_form() const override { return "TestScenario"; }

    std::shared_ptr<StepsRunHandler> steps;
};

class Steps : public testing::Test
{
protected:
    Steps()
    {
        context = GlobalContext::instance(std::make_shared<TarvikConfig>());
        scenario = std::make_shared<TestScenario>(context->metrics_storage());
        context->register_scenario(scenario);
    }
    ~Steps() override { GlobalContext::clear(); }

    std::string tree() const { return scenario->steps->tree(); }

    std::shared_ptr<GlobalContext> context;
    std::shared_ptr<TestScenario> scenario;
};

const auto GOOD = step([](int value) { return value; }, {.name = "good"});
const auto WARNS =
    step([] { throw StepWarningException("no mail"); }, {.name = "warns", .metric = StepMetric{"mails"}});
const auto BREAKS = step([] { throw ValueError("no such door"); }, {.name = "breaks"});

TEST_F(Steps, AWarningFailsAStepAndItsParentsButCountsAsDone)
{
    const auto parent = step(
        [] {
            GOOD(1);
            EXPECT_THROW(WARNS(), StepWarningException);
        },
        {.name = "parent"});
    EXPECT_EQ(GOOD(5), 5);
    parent();
    scenario->steps->finish();
    EXPECT_EQ(tree(), "[] \"__root__\" (3 ⚠️) 2/2\n"
                      "├── [1] \"good\" (2 ✅)\n"
                      "└── [2] \"parent\" (3 ⚠️) 2/2\n"
                      "    ├── [2-1] \"good\" (2 ✅)\n"
                      "    └── [2-2] \"warns\" (3 ⚠️) exp=StepWarningException('no mail')");
    EXPECT_EQ(context->metrics_storage()->additional_metrics.all()["mails"].success_count, 1);
}

TEST_F(Steps, AnExceptionCrashesEveryStepThatItPasses)
{
    const auto parent = step([] { BREAKS(); }, {.name = "parent"});
    EXPECT_THROW(parent(), ValueError);
    GOOD(1);
    EXPECT_EQ(get_run_context().error_step()->name, "breaks")
        << "asked from the root, the deepest failure answers";
    EXPECT_EQ(tree(), "[] \"__root__\" (1 🔄) 1/2\n"
                      "├── [1] \"parent\" (4 ❌) 0/1 exp=ValueError('no such door')\n"
                      "│   └── [1-1] \"breaks\" (4 ❌) exp=ValueError('no such door')\n"
                      "└── [2] \"good\" (2 ✅)");

    const auto catches = step([] { EXPECT_THROW(BREAKS(), ValueError); }, {.name = "catches"});
    catches();
    EXPECT_EQ(scenario->steps->root_step()->sub_steps.back()->state, StepRunState::CRASHED);
}

TEST_F(Steps, AStepMayCallItself)
{
    std::function<int(int)> factorial;
    const auto times = step([&](int n) { return n < 2 ? 1 : n * factorial(n - 1); }, {.name = "times"});
    factorial = [&](int n) { return times(n); };
    EXPECT_EQ(times(3), 6);
    EXPECT_EQ(tree(), "[] \"__root__\" (1 🔄) 1/1\n"
                      "└── [1] \"times\" (2 ✅) 1/1\n"
                      "    └── [1-1] \"times\" (2 ✅) 1/1\n"
                      "        └── [1-1-1] \"times\" (2 ✅)");
}

TEST_F(Steps, RecordsCarryTheOpenStep)
{
    auto labels = [] {
        LogRecord record;
        fill_in_step(record);
        return record.step_run_id + "|" + record.step_name + "|" + record.step_id;
    };
    std::string inside;
    const auto outer = step(
        [&] {
            GOOD(1);
            inside = labels();
        },
        {.name = "outer"});
    EXPECT_EQ(labels(), "||");
    outer();
    EXPECT_EQ(inside, "1|outer|" + outer.id());
    EXPECT_EQ(labels(), "||");
}

TEST_F(Steps, ThreadsHaveStepsOfTheirOwn)
{
    std::barrier both(2);
    const auto robot = step(
        [&] {
            both.arrive_and_wait();
            GOOD(1);
            LogRecord record;
            fill_in_step(record);
            both.arrive_and_wait();
            return record.step_run_id;
        },
        {.name = "robot"});
    std::string logged, logged_there;
    std::thread other([&] { logged_there = robot(); });
    logged = robot();
    other.join();
    EXPECT_THAT((std::vector{logged, logged_there}), testing::UnorderedElementsAre("1", "2"));
    EXPECT_EQ(tree(), "[] \"__root__\" (1 🔄) 2/2\n"
                      "├── [1] \"robot\" (2 ✅) 1/1\n"
                      "│   └── [1-1] \"good\" (2 ✅)\n"
                      "└── [2] \"robot\" (2 ✅) 1/1\n"
                      "    └── [2-1] \"good\" (2 ✅)");
}

TEST_F(Steps, TheHandlerRefusesBrokenNesting)
{
    StepsRunHandler& steps = *scenario->steps;
    auto outer = steps.start_step(GOOD), inner = steps.start_step(GOOD);
    EXPECT_EQ(message_of<RuntimeError>([&] { steps.end_step(*outer); }),
              "Different step is finished '1', than started '1-1'");
    EXPECT_EQ(message_of<RuntimeError>([&] { steps.finish(); }), "Some steps are not finished");
    steps.end_step(*inner);
    steps.end_step(*outer);
    EXPECT_EQ(message_of<RuntimeError>([&] { steps.end_step(*outer); }),
              "Finishing __root__ step, which is not allowed");
}

TEST_F(Steps, TheTreeSurvivesItsFile)
{
    EXPECT_THROW(BREAKS(), ValueError);
    scenario->steps->finish();
    auto root = scenario->steps->root_step();
    std::string json = to_json(*root);
    EXPECT_THAT(json, testing::HasSubstr(R"("state": 4)"));
    EXPECT_EQ(from_json<StepRun>(json), *root);
    EXPECT_THROW(from_json<StepRun>(R"({"surprise": 1, )" + json.substr(1)), ValueError);
}

TEST_F(Steps, RunWithoutAScenario)
{
    context->unregister_scenario(*scenario);
    EXPECT_EQ(GOOD(7), 7);
    EXPECT_THROW(get_run_context(), RuntimeError);
    GlobalContext::clear();
    EXPECT_EQ(GOOD(8), 8);
    EXPECT_THROW(BREAKS(), ValueError);
    EXPECT_TRUE(scenario->steps->root_step()->sub_steps.empty());
}

}
}
