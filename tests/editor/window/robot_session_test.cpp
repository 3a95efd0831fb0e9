#include "editor/core/session/remote_input.h"
#include "editor/ui/window/robot_session.h"
#include "support/fake_robot.h"
#include "support/virtual_desktop.h"
#include "support/widgets.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using State = RobotSession::State;

TEST(RobotSession, GivesUpConnecting)
{
    std::atomic<bool> is_trying = false;
    RobotSession session(std::make_shared<ScreenshotModel>(), [&](const RunProfile&) {
        is_trying = true;
        tarvik_sleep(300); // for a computer that doesn't answer
        return std::shared_ptr<TarvikService>();
    });
    int failures = 0;
    QObject::connect(&session, &RobotSession::not_opened, [&] { ++failures; });
    session.open(DesktopProfile{});
    ASSERT_TRUE(comes_true([&] { return is_trying.load(); }));
    session.open(DesktopProfile{});
    session.close(); // both
    EXPECT_EQ(session.state(), State::CLOSING);
    EXPECT_TRUE(shows([&] { return session.state() == State::CLOSED; }));
    EXPECT_EQ(failures, 0) << "the user wanted it";
}

TEST(RobotSession, ConnectsToTheLastRobotThatWasAskedFor)
{
    VirtualDesktop desktop;
    auto picture = std::make_shared<ScreenshotModel>();
    RobotSession session(picture);
    std::atomic<bool> is_shown = false;
    QObject::connect(picture.get(), &ScreenshotModel::data_changed, [&] { is_shown = true; });
    std::vector<std::string> failures;
    QObject::connect(&session, &RobotSession::failed,
                     [&](std::exception_ptr) { failures.push_back("failed"); });
    session.open(DesktopProfile{.name = "first"});
    session.open(DesktopProfile{.name = "second"});
    ASSERT_TRUE(shows([&] { return session.state() == State::OPEN; }));
    EXPECT_EQ(profile_name(session.profile()), "second");
    const std::weak_ptr<TarvikService> second = session.service();

    session.open(DesktopProfile{.name = "third"});
    ASSERT_TRUE(shows([&] { return session.state() == State::OPEN; }));
    EXPECT_EQ(profile_name(session.profile()), "third");
    EXPECT_TRUE(second.expired()) << "there is one robot at a time";
    EXPECT_TRUE(shows([&] { return is_shown.load(); }));
    EXPECT_TRUE(failures.empty());

    kill(std::stoi(output_of("pgrep -f -P " + std::to_string(getpid()) + " [t]arvik_runner")), SIGKILL);
    EXPECT_TRUE(shows([&] { return session.state() == State::CLOSED; }));
    EXPECT_EQ(failures.size(), 1);

    is_shown = false;
    session.open(DesktopProfile{});
    EXPECT_TRUE(shows([&] { return is_shown.load(); })) << "though it looks like that of the dead one";
    session.close();
    EXPECT_TRUE(shows([&] { return session.state() == State::CLOSED; }));
    GlobalContext::clear();
}

TEST(RemoteInput, ReachesTheRobotInItsOrder)
{
    FakeRobot robot;
    auto service = std::make_shared<TarvikService>(robot.robot, RobotType::WEB);
    auto input = std::make_shared<RemoteInput>(service);
    const auto wait = [] { QThreadPool::globalInstance()->waitForDone(); };

    service->lock(); // a run works with the robot
    input->send([](BaseDevice& device) { device.key_down(BaseKey::KEY_A); });
    wait();
    service->unlock();

    // The pointer need not follow each turn of the mouse while the robot is slow.
    std::promise<void> go_on;
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "click")
            go_on.get_future().wait();
    };
    input->send([](BaseDevice& device) { device.click(BoundBox(9, 9, 11, 11), 0, 0, true); });
    for (int x = 10; x <= 50; ++x)
        input->move_over(BoundBox(x, 9, x + 2, 11));
    input->send([](BaseDevice& device) { device.release(); });
    for (int i = 0; i < 20; ++i) {
        input->send([](BaseDevice& device) { device.key_down(BaseKey::KEY_A); });
        input->send([](BaseDevice& device) { device.key_up(BaseKey::KEY_A); });
    }
    go_on.set_value();
    wait();
    std::vector<std::string> expected{"click", "move_over", "release"};
    for (int i = 0; i < 20; ++i)
        expected.insert(expected.end(), {"key_down", "key_up"});
    EXPECT_EQ(robot.device().called(), expected);
    EXPECT_EQ(robot.device().calls[1].argument<BoundBox>(0).x_min, 50);
}

}
}
