/*
 * Runs small block trees through ActionExecutor and checks how the runs end: by success, failure,
 * a stop, or Python code that tries to leave or never returns. The order is start(), then ends(),
 * which turns an event loop until the finished signal or a time limit, and only then the look at
 * block states, failures and log. The first tests pass no session, as their blocks need no robot;
 * the last one clicks in a real window and reads the log back from disk.
 */
#include "editor/core/archive/log_source.h"
#include "editor/core/blocks/families.h"
#include "editor/core/run/action_executor.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "support/desktop_window.h"
#include "support/log_outline.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/virtual_desktop.h"
#include "tarvik/robot/service_factory.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <QEventLoop>
#include <QTimer>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Clicks in the window, with the time to wait for what follows it.
BlockPtr click(int x, int y, const ParameterValue& wait)
{
    // The area reaches one pixel to each side of the point, so its middle is the point itself: x =
    // 100 gives 99 to 101, and the window is later expected to get the click at 100.
    ParameterValue area(values::search_object("Area"));
    for (const auto& [side, place] : {std::pair("x_min", x - 1), std::pair("x_max", x + 1),
                                      std::pair("y_min", y - 1), std::pair("y_max", y + 1)})
        area.fields().set(side, wrap_value(place));
    ParameterValues set;
    set.set("search_object", area);
    set.set("wait", wait);
    return Block::create(*find_block_type({"tarvik_editor.actions.mouse_actions", "ClickAction"}),
                         std::move(set));
}

// True when the run has ended before the time has.
bool ends(ActionExecutor& executor, int milliseconds)
{
    // is_running() is asked before the loop starts, because a finished signal sent before the
    // connection would not come again. The loop is the context of both lambdas, so a late timer or
    // signal can't reach it after this function has returned.
    QEventLoop loop;
    QObject::connect(&executor, &ActionExecutor::finished, &loop, [&] { loop.exit(0); });
    QTimer::singleShot(milliseconds, &loop, [&] { loop.exit(1); });
    return !executor.is_running() || loop.exec() == 0;
}

BlockPtr code(const char* text)
{
    BlockPtr block = Block::create(*find_block_type({"tarvik_editor.actions.other", "PythonCodeBlock"}));
    block->set("code", wrap_value(text));
    return block;
}

TEST(ActionExecutor, EndsWaitsWithTheFirstStop)
{
    need_python();
    BlockPtr sleeps = Block::create(*find_block_type({"tarvik_editor.actions.other", "SleepAction"}));
    sleeps->set("timeout", wrap_value(300));
    // Both blocks would last 300 s, one in a SleepAction and one inside Python code, so an end
    // within 5 s can only come from stop().
    for (const BlockPtr& waits :
         {sleeps, code("import time\ndef run(robot, variables):\n    time.sleep(300)\n")}) {
        ActionExecutor executor({waits}, nullptr, dict_of({}), {}, 0);
        executor.start();
        EXPECT_FALSE(ends(executor, 300));
        executor.stop();
        EXPECT_TRUE(ends(executor, 5'000));
        EXPECT_EQ(waits->state(), ExecuteState::STOPPED);
        EXPECT_TRUE(executor.context().collected_exceptions().empty()) << "to stop is no failure";
    }
}

TEST(ActionExecutor, OutlivesTheCodeOfUsers)
{
    need_python();
    // sys.exit() raises SystemExit, which does not derive from Python's Exception, so a handler
    // for Exception alone would let it through. Here it has to end as an error of the block.
    BlockPtr leaves = code("import sys\ndef run(robot, variables):\n    sys.exit()\n");
    ActionExecutor first({leaves}, nullptr, dict_of({}), {}, 0);
    first.start();
    ASSERT_TRUE(ends(first, 10'000));
    EXPECT_EQ(leaves->state(), ExecuteState::ERROR);
    EXPECT_THAT(first.context().failures_summary(), testing::HasSubstr("SystemExit"));

    // Two errors in one: the block fails with a KeyError and leaves a variable that raises as soon
    // as it is turned into text. The summary must still arrive, with the message of the second
    // error in it.
    BlockPtr hides =
        code("class Secret:\n    def __str__(self):\n        raise ValueError('not shown')\n"
             "def run(robot, variables):\n    variables['x'] = Secret()\n    raise KeyError('y')\n");
    ActionExecutor odd({hides}, nullptr, dict_of({}), {}, 0);
    QString failure;
    QObject::connect(&odd, &ActionExecutor::error, &odd, [&](const QString& summary) { failure = summary; });
    odd.start();
    ASSERT_TRUE(ends(odd, 10'000));
    EXPECT_THAT(failure.toStdString(), testing::HasSubstr("not shown"));

    // This loop neither sleeps nor returns, so the test's thread must stay free to count its 300
    // ms and to call stop(true). The block then counts as stopped, not as failed.
    BlockPtr never_ends = code("def run(robot, variables):\n    while True:\n        pass\n");
    ActionExecutor second({never_ends}, nullptr, dict_of({}), {}, 0);
    second.start();
    EXPECT_FALSE(ends(second, 300));
    second.stop(true);
    EXPECT_TRUE(ends(second, 10'000));
    EXPECT_EQ(never_ends->state(), ExecuteState::STOPPED);
}

// What runs after a failure stands beside the failed block, not inside it.
TEST(ActionExecutor, LogsEachBlockInItsPlace)
{
    need_python();
    // The timeout is an integer without a value, which makes the block fail in either mode. The
    // mode decides whether it still runs after an earlier failure: "Enabled" does not, "Run
    // Always" does.
    auto fails = [](const std::string& id, const char* mode) {
        ParameterValues values;
        values.set("enable_execution", wrap_value(mode));
        values.set("timeout", ParameterValue(values::integer()));
        return Block::create(*find_block_type({"tarvik_editor.actions.other", "SleepAction"}),
                             std::move(values), {}, id);
    };
    ParameterValues twice;
    twice.set("x", wrap_value("2"));
    BlockPtr loop = Block::create(repeat_block(), std::move(twice),
                                  {fails("sleep", "Enabled"), fails("close", "Run Always")}, "loop");
    BlockPtr root = Block::create(action_block(), {}, {loop, fails("always", "Run Always")}, "root");
    auto log = std::make_shared<RunLog>();
    ActionExecutor executor({root}, nullptr, dict_of({}), {}, 0, log);
    executor.start();
    ASSERT_TRUE(ends(executor, 10'000));
    const std::string always = "(Action 'Sleep' failed but continuing (Run Always))";
    // In round 0 sleep fails, and close runs in spite of it and fails too. In round 1 sleep is
    // left out and only close runs. After the loop, always gets its entry beside loop, under root.
    EXPECT_EQ(outline(log->root), "root(loop([0 sleep(Sleep) close" + always + "] [1 close" + always +
                                      "]) always" + always + ")");
}

TEST(ActionExecutor, RunsBlocksOnALiveRobotAndEndsTheirWaits)
{
    need_python();
    VirtualDesktop desktop;
    DesktopWindow window;
    const TemporaryFolder folder;
    init_logging(folder.path() / "run");
    auto session = TarvikService::open(DesktopProfile{.name = "this desktop"});
    PyRef variables = PyRef::imported("tarvik_editor.support", "generate_default_variables").call();

    BlockPtr first = click(100, 150, wrap_value(false)), second = click(120, 160, wrap_value(false));
    BlockPtr root = Block::create(action_block(), {}, {first, second});
    ScenarioRunStorage run{.root_action = root};
    {
        // The inner scope ends this executor before the session is used for the next run; while it
        // runs, a second start on the same session throws.
        ActionExecutor executor({root}, session, variables, {}, 0.01, run.log_data);
        executor.start();
        EXPECT_THROW(ActionExecutor({root}, session, variables, {}).start(), RuntimeError)
            << "the robot is taken";
        ASSERT_TRUE(ends(executor, 30'000));
    }
    EXPECT_EQ(session->robot()->ser_fact()->image_collector_service()->get_animation_timeout(),
              ScenarioSettings().animation_timeout);
    EXPECT_TRUE(window.gets("up 1 100 150"));
    EXPECT_TRUE(window.gets("up 1 120 160"));
    EXPECT_EQ(root->state(), ExecuteState::SUCCESS);

    // Nothing changes after a second click beside the window, so its wait would take minutes.
    BlockPtr hangs = click(600, 400, wrap_value(true));
    root = Block::create(action_block(), {},
                         {click(600, 400, wrap_value(1)), hangs, click(100, 150, wrap_value(false))});
    ActionExecutor executor({root}, session, variables, {}, 0);
    executor.start();
    // The wait of the first click is 1, so after 3 s the run is expected inside the wait of hangs,
    // and the states below confirm that the stop met it there.
    EXPECT_FALSE(ends(executor, 3'000));
    executor.stop();
    EXPECT_TRUE(ends(executor, 8'000)) << "it had time to complete the click";
    EXPECT_EQ(hangs->state(), ExecuteState::STOPPED);
    EXPECT_EQ(root->state(), ExecuteState::STOPPED);
    EXPECT_EQ(root->children()[2]->state(), ExecuteState::NOT_EXECUTED);

    session->close();
    GlobalContext::clear();

    // The log of the first run shows both clicks, in its archive and in what the runtime wrote.
    run.save_as_zip(folder.path() / "run.zip");
    for (const char* name : {"run.zip", "run"}) {
        const LogContext log = load_log_source(folder.path() / name);
        const auto shows_click = [&](const LogRow& row) {
            return row.msg.starts_with("Click on screen") && !row.image.empty() &&
                   log.get_image(row.image).cols > 0;
        };
        // At least two, not exactly two: the folder has been in use since init_logging(), so
        // clicks of the stopped run may stand in it as well.
        EXPECT_GE(std::ranges::count_if(log.records, shows_click), 2) << name;
    }
}

}
