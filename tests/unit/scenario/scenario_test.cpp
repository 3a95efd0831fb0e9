/*
 * Runs a small scenario from start to close and checks what it leaves on disk. The work is passed
 * in as a function, so each test decides whether the run succeeds, fails or is interrupted.
 * Results are read back from the stats and error folders inside a temporary folder, not from the
 * objects in memory. A scenario has to be closed before its stats are read.
 */
#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/interruption.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/run/scenario_run.h"
#include "tarvik/run/step.h"
#include "tarvik/scenario/base_scenario.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

// Stands for a stop that is not an ordinary error. Its message and its trace differ on purpose,
// because the last assertions look for one in the stats and the other in the log.
struct PowerCut : Interruption
{
    std::string type_name() const override { return "PowerCut"; }
    std::string message() const override { return "dark"; }
    std::string trace() const override { return "PowerCut: dark"; }
    bool is_trouble() const override { return true; }
};

class Invoices final : public BaseScenario
{
public:
    Invoices(std::function<void()> work, std::shared_ptr<GlobalContext> context)
        : BaseScenario("Invoices", {{"report_builder", ValueMap{{"title", "Invoices"}}}},
                       {.global_context = context}),
          work_(std::move(work))
    {
    }

private:
    void run() override
    {
        // The step wraps the work and is called at once. When the work throws, the exception
        // leaves run here and the report is never marked as successful.
        step(work_, {.name = "work"})();
        report_builder()->successful("done");
    }

    const std::function<void()> work_;
};

class ScenarioTest : public testing::Test
{
protected:
    // The context is shared through a static instance, so it is cleared for the next test. The
    // destructor's body runs before the folder member is destroyed.
    ~ScenarioTest() override { GlobalContext::clear(); }

    std::shared_ptr<GlobalContext> context_in(const std::filesystem::path& log_folder)
    {
        auto config = std::make_shared<TarvikConfig>();
        config->logger.log_folder = log_folder;
        return GlobalContext::instance(config);
    }

    // Of the only run.
    ScenarioRun stats() const
    {
        // Takes the first entry of the stats folder, so exactly one run must have been saved there
        // before the call.
        return ScenarioRun::load_from_stats_folder(
            *std::filesystem::directory_iterator(folder.path() / "stats"));
    }

    TemporaryFolder folder;
};

TEST_F(ScenarioTest, RunsInAProgram)
{
    auto scenario = std::make_shared<Invoices>([] {}, context_in(folder.path()));
    scenario->start();
    scenario->close();
    EXPECT_EQ(stats().step_run->state, StepRunState::COMPLETED);
    EXPECT_EQ(stats().step_run->sub_steps.at(0)->name, "work");
    EXPECT_TRUE(stats().scenario_info.end_time);
}

TEST_F(ScenarioTest, KeepsTheFailureOfARunBeforeTheNext)
{
    // One context serves all three runs, so their stats gather in the same folder.
    auto context = context_in(folder.path());
    for (bool fails : {true, false, false}) {
        auto scenario = std::make_shared<Invoices>(
            [fails] {
                if (fails)
                    throw RuntimeError("no paper");
            },
            context);
        // A failure is passed on to the caller of start; it is caught here so that the scenario
        // can still be closed and its run counted.
        try {
            scenario->start();
        } catch (const RuntimeError&) {
        }
        scenario->close();
        EXPECT_ANY_THROW(scenario->close()); // makes no run of its own
    }
    const auto month = calculate_monthly_metrics(folder.path());
    ASSERT_EQ(month->runs.size(), 3u);
    // Only the first of the three runs fails, and the later successes must not overwrite it.
    EXPECT_DOUBLE_EQ(month->success_rate(), 2.0 / 3);
}

TEST_F(ScenarioTest, KeepsTheLastMomentsBeforeAnInterruption)
{
    auto scenario = std::make_shared<Invoices>([] { throw PowerCut(); }, context_in(folder.path()));
    // The interruption reaches the caller with its own type, and the run can still be closed and
    // saved afterwards.
    EXPECT_THROW(scenario->start(), PowerCut);
    scenario->close();
    EXPECT_EQ(stats().step_run->exception->message, "dark");
    auto errors = *std::filesystem::directory_iterator(scenario->error_handler().main_folder());
    EXPECT_THAT(read_file(errors.path() / "text_log.txt"), testing::EndsWith("\nPowerCut: dark"));
}

TEST_F(ScenarioTest, KeepsAllFailuresOfOneSecond)
{
    auto scenario = std::make_shared<Invoices>([] {}, context_in(folder.path()));
    scenario->logger().info("before both");
    // Two failures follow each other immediately, so anything named only by the second would
    // collide and lose one of them.
    scenario->error_handler().collect("first");
    scenario->error_handler().collect("second");
    std::string text;
    // Directory entries come in no fixed order, so the logs are joined and searched by content.
    // Each expected text lies within one log.
    for (const auto& errors : std::filesystem::directory_iterator(scenario->error_handler().main_folder()))
        text += read_file(errors.path() / "text_log.txt");
    EXPECT_THAT(text, testing::HasSubstr("before both\nfirst"));
    EXPECT_THAT(text, testing::HasSubstr("\nsecond"));
}

}
}
