/*
 * Tests how AutoMode carries a scheduled run through: it is offered, its project is opened, a
 * robot is connected and its secrets are read, and then the scenario is begun or left. The fixture
 * puts project, session and secret objects around AutoMode, with a fake robot and a credential
 * store that blocks until it is opened. Tests hand over a run by emitting the scheduler's signal,
 * and decide by unlock() when the reading of secrets can end. Since other threads do part of the
 * work, results are awaited with shows.
 */
#include "editor/core/log/editor_log.h"
#include "editor/ui/window/auto_mode.h"
#include "support/fake_robot.h"
#include "support/fast_time.h"
#include "support/memory_credentials.h"
#include "support/python.h"
#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using State = RobotSession::State;

// The desktop's store, which asks the user for a password first.
struct LockedCredentials final : CredentialStore
{
    std::optional<std::string> get(const std::string&, const std::string&) const override
    {
        is_open.wait(false);
        return {};
    }
    std::optional<std::string> find(const std::string& account) const override { return get("", account); }
    void set(const std::string&, const std::string&, const std::string&) override {}
    void remove(const std::string&, const std::string&) override {}

    void unlock()
    {
        // Stored before the notification, because a woken waiter looks at the value again and
        // sleeps on if it is still false. A second call, as from the destructor, changes nothing.
        is_open = true;
        is_open.notify_all();
    }
    std::atomic<bool> is_open = false;
};

struct AutoModeTest : testing::Test
{
    AutoModeTest()
    {
        need_python();
        profiles.save(DesktopProfile{.name = "here"}, false);
        Scenario scenario;
        scenario.schedule = ScheduleSettings{
            .config = CronSchedule{.cron = "0 9,21 * * *"}, .auto_schedule = true, .run_profile = "here"};
        save_scenario(file, scenario);
        auto_mode.start({file.string()});
        // Tests take runs().front(), so the schedule must have yielded a run before they begin.
        shows([&] { return !auto_mode.runs().empty(); });
    }
    ~AutoModeTest() override
    {
        // A reader that still hangs in get() would keep is_reading() true, so the store is opened
        // before the wait. The wait itself keeps the members alive until session and secrets are
        // at rest.
        credentials->unlock();
        session.close();
        shows([&] { return session.state() == State::CLOSED && !secrets.is_reading(); });
    }

    void offer_a_run()
    {
        // Emits the scheduler's own signal, so no test has to wait for 9 or 21 o'clock.
        Q_EMIT auto_mode.findChild<SchedulerTask*>()->progress(
            QString::fromStdString(file.string()), QString::fromStdString(auto_mode.runs().front().id));
    }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "orders.json";
    FakeRobot<> robot;
    // Who waits here waits for other threads, which don't have the robot's time.
    const FastTime clock{1};
    const ScopedSleep sleep{
        [](double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }};
    const std::shared_ptr<LockedCredentials> credentials = std::make_shared<LockedCredentials>();
    ProfileStore profiles{folder.path() / "profiles", std::make_shared<MemoryCredentials>()};
    ProjectManager projects{folder.path()};
    ProjectSecrets secrets{projects, credentials};
    RobotSession session{std::make_shared<ScreenshotModel>(), [this](const RunProfile&) {
                             return std::make_shared<TarvikService>(robot.robot, RobotType::DESKTOP);
                         }};
    RunSession run{folder.path()};
    bool is_left_alone = true;
    int begun = 0;
    AutoMode auto_mode{projects,
                       secrets,
                       session,
                       run,
                       profiles,
                       {.is_left_alone = [this] { return is_left_alone; },
                        .run_scenario =
                            [this] {
                                ++begun;
                                return false; // there is nothing in it
                            }}};
};

TEST_F(AutoModeTest, WaitsForRobotAndSecrets)
{
    const std::string id = auto_mode.runs().front().id;
    offer_a_run();
    ASSERT_TRUE(shows([&] { return session.state() == State::OPEN; }));
    EXPECT_EQ(projects.project().file, file);
    // Gives a start that came too early its chance to show in begun.
    QCoreApplication::processEvents();
    EXPECT_EQ(begun, 0) << "its secrets are not there";
    EXPECT_TRUE(auto_mode.is_at_work());
    credentials->unlock();
    EXPECT_TRUE(shows([&] { return session.state() == State::CLOSED; }));
    EXPECT_EQ(begun, 1);
    EXPECT_FALSE(auto_mode.is_at_work());
    EXPECT_NE(auto_mode.runs().front().id, id) << "it is done";
}

TEST_F(AutoModeTest, LeavesTheRobotThatTheUserHasTakenAway)
{
    offer_a_run();
    ASSERT_TRUE(shows([&] { return session.state() == State::OPEN; }));
    session.close();
    ASSERT_TRUE(shows([&] { return session.state() == State::CLOSED; }));
    credentials->unlock();
    // Until the reading is over, a begun of 0 would prove nothing.
    ASSERT_TRUE(shows([&] { return !secrets.is_reading(); }));
    EXPECT_EQ(begun, 0);
    EXPECT_FALSE(auto_mode.is_at_work());
    EXPECT_EQ(auto_mode.runs().front().status, ScenarioRunStatus::SCHEDULED) << "it is offered again";
}

TEST_F(AutoModeTest, LeavesWhatACrashLeftToThePeople)
{
    {
        ProjectManager killed(folder.path());
        killed.load_project(file);
        killed.scenario().settings.implicit_wait_timeout = 5;
        // The manager goes out of scope without saving, so the timeout of 5 is in its backup but
        // not in the file.
        killed.notify_changes();
    }
    credentials->unlock();
    offer_a_run();
    ASSERT_TRUE(shows([&] { return begun == 1 && session.state() == State::CLOSED; }));
    EXPECT_FALSE(projects.project().scenario.settings.implicit_wait_timeout) << "it runs as it was saved";
    projects.remove_recovery(); // as the window does when it closes
    EXPECT_EQ(projects.lost_work().size(), 1);
}

TEST_F(AutoModeTest, HearsOfAScheduleThatIsSaved)
{
    projects.load_project(file);
    projects.scenario().schedule->config->cron = "0 4 * * *";
    projects.save_project();
    // The fixture's schedule gives the hours 9 and 21, so 4 can come from the saved change alone.
    EXPECT_TRUE(shows([&] { return auto_mode.runs().front().expected_start_time.fields().hour == 4; }));
    projects.scenario().schedule->auto_schedule = false;
    projects.save_project();
    EXPECT_TRUE(shows([&] { return auto_mode.runs().empty(); }));
}

TEST_F(AutoModeTest, ComesBehindThePeople)
{
    is_left_alone = false;
    offer_a_run();
    EXPECT_FALSE(auto_mode.is_opening());
    is_left_alone = true;
    projects.notify_changes();
    offer_a_run();
    EXPECT_FALSE(auto_mode.is_opening()) << "what is not saved would be lost";
    // A fresh project has no unsaved changes, so the third offer is taken.
    projects.new_project();
    offer_a_run();
    EXPECT_TRUE(auto_mode.is_opening());
}

}
}
