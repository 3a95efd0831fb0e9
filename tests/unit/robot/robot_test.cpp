#include "support/fake_robot.h"
#include "support/screens.h"
#include "tarvik/runner/static_runner_manager.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

TEST(Robot, IsClosedByTheGlobalContextAlsoWhenItsStartFailed)
{
    FakeRobot robot;
    robot->start();
    EXPECT_THROW(robot->start(), RuntimeError); // runs already
    robot.services->global_context()->close();
    EXPECT_FALSE(robot.services->manager().is_started());
    EXPECT_TRUE(robot.services->is_closed());
}

TEST(Robot, RefusesEverythingOnceItIsClosed)
{
    FakeRobot robot;
    robot->close();
    robot->close();
    EXPECT_THROW(robot->release(), RuntimeError);
    EXPECT_THROW(robot->start(), RuntimeError);
    EXPECT_EQ(robot->robot_id(), "fake-1");
}

TEST(Robot, ClosesTheRestWhenOnePartFails)
{
    struct Stuck : FakeRunnerManager
    {
        void close() override { throw RuntimeError("stuck"); }
    };
    auto services =
        std::make_shared<ServiceFactory>(std::make_shared<Stuck>(), FakeServices().global_context());
    DesktopRobot robot(services);
    EXPECT_THAT([&] { robot.close(); }, testing::ThrowsMessage<RuntimeError>("stuck"));
    EXPECT_TRUE(services->is_closed());
}

TEST(StaticRobot, TakesPicturesOnlyWithoutADevice)
{
    Screen picture = plain_screen(30, 20, {1, 2, 3});
    FakeRobot<StaticRobot> live;
    EXPECT_THROW(live->set_image({.screen = picture}), TypeError);

    auto manager = std::make_shared<StaticRunnerManager>("static-1");
    auto services = std::make_shared<ServiceFactory>(manager, live.services->global_context());
    StaticRobot robot(services);
    EXPECT_THROW(services->image_collector_service()->get_current_screen(), ImageNotSetError);
    robot.set_image({.screen = picture});
    EXPECT_EQ(services->image_collector_service()->get_current_screen().sha1(), picture.sha1());
}

}
}
