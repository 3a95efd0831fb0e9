#include "editor/core/blocks/families.h"
#include "editor/ui/window/run_session.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

// A scenario that sleeps for so long. What is no time fails.
BlockPtr sleeps(const Value& seconds)
{
    const BlockPtr block = Block::create(*find_block_type({"tarvik_editor.actions.other", "SleepAction"}));
    block->set("timeout", wrap_value(seconds));
    return Block::create(action_block(), {}, {block});
}

struct RunSessionTest : testing::Test
{
    RunSessionTest()
    {
        need_python();
        on(&run, &RunSession::ended, &run, [this](const std::optional<RunFailure>& failure) {
            ends.push_back(failure ? failure->summary.toStdString() : "");
        });
        on(&run, &RunSession::saved, &run, [this] { ++saved; });
    }

    void start(const BlockPtr& scenario)
    {
        run.start({.blocks = {scenario},
                   .variables = dict_of({}),
                   .wait_after = 0,
                   .kept = ScenarioRunProperties{.scenario_name = "orders"}});
    }

    ScenarioEndStatus kept_status()
    {
        EXPECT_TRUE(shows([&] { return saved > 0; }));
        const std::filesystem::path archive = std::filesystem::directory_iterator(folder.path())->path();
        EXPECT_THAT(archive.filename().string(), testing::StartsWith("orders_"));
        return ScenarioRunStorage::load_properties(archive).status;
    }

    const TemporaryFolder folder;
    RunSession run{folder.path()};
    std::vector<std::string> ends;
    int saved = 0;
};

TEST_F(RunSessionTest, TellsAndKeepsThatAScenarioHasFailed)
{
    start(sleeps("long"));
    EXPECT_TRUE(run.is_running());
    ASSERT_TRUE(shows([&] { return !ends.empty(); }));
    EXPECT_NE(ends.front(), "");
    EXPECT_FALSE(run.is_running());
    EXPECT_EQ(kept_status(), ScenarioEndStatus::FAILURE);

    start(sleeps(0));
    ASSERT_TRUE(shows([&] { return ends.size() == 2; }));
    EXPECT_EQ(ends.back(), "") << "the failure was the last run's";
}

// Two editors work on the same scenarios, and their runs may end at once.
TEST_F(RunSessionTest, KeepsEachOfTheRunsThatEndInTheSameSecond)
{
    constexpr std::size_t RUNS = 3;
    RunSession other(folder.path());
    std::size_t ended = 0;
    for (RunSession* session : {&run, &other})
        on(session, &RunSession::saved, session, [&] { ++ended; });
    for (std::size_t i = 0; i < RUNS; ++i) {
        const bool fails = i == 0;
        for (RunSession* session : {&run, &other})
            session->start({.blocks = {sleeps(fails ? Value("long") : Value(0))},
                            .variables = dict_of({}),
                            .wait_after = 0,
                            .kept = ScenarioRunProperties{.scenario_name = "orders"}});
        ASSERT_TRUE(shows([&] { return !run.is_running() && !other.is_running(); }));
    }
    ASSERT_TRUE(shows([&] { return ended == 2 * RUNS; }));
    std::vector<ScenarioEndStatus> kept;
    for (const auto& file : std::filesystem::directory_iterator(folder.path()))
        kept.push_back(ScenarioRunStorage::load_properties(file).status);
    EXPECT_EQ(kept.size(), 2 * RUNS);
    EXPECT_EQ(std::ranges::count(kept, ScenarioEndStatus::FAILURE), 2);
}

TEST_F(RunSessionTest, LetsTheUserGoOnAfterAnEndByForce)
{
    const BlockPtr scenario = sleeps(300);
    start(scenario);
    EXPECT_THROW(start(sleeps(0)), RuntimeError) << "there is one run at a time";
    ASSERT_TRUE(shows([&] { return scenario->children()[0]->state() == ExecuteState::RUNNING; }));
    run.stop_by_force();
    EXPECT_TRUE(run.is_released());
    ASSERT_TRUE(shows([&] { return !run.is_running(); }));
    EXPECT_EQ(kept_status(), ScenarioEndStatus::FORCE_CANCELLED);
}

}
}
