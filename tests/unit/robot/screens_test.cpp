#include "support/fake_robot.h"
#include "support/recording_handler.h"
#include "tarvik/runner/streaming_manager.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::Each;
using testing::HasSubstr;
using testing::Not;

TEST(Screens, AreThoseOfTheDevice)
{
    FakeRobot robot;
    Screen first = robot.services->show(Scene().text(10, 10, "first"));
    EXPECT_EQ(robot->get_stable_screen(), first);
    Screen second = robot.services->show(Scene().text(10, 10, "second"));
    EXPECT_EQ(robot->get_current_screen(), second);
}

TEST(Screens, MayStayRestlessOnceTheScriptSaysHowLongToWait)
{
    FakeRobot robot;
    robot.services->manager().settles = false;
    {
        SettingScope limited(robot->set_animation_timeout({.timeout = 10}));
        EXPECT_EQ(robot->get_animation_timeout(), 10);
        robot->release();
        EXPECT_THAT(robot.services->time.slept, testing::ElementsAre(10));
    }
    EXPECT_EQ(robot->get_animation_timeout(), 300);
    EXPECT_THROW(robot->release(), TimeoutError);

    robot.call("set_animation_timeout", {nullptr});
    EXPECT_EQ(robot.call("get_animation_timeout"), Value());
}

TEST(Screens, AreTakenAsOftenAsTheRobotCan)
{
    FakeRobot robot;
    robot->set_target_fps({.fps_limit = 100});
    EXPECT_EQ(robot->get_target_fps(), 60);
    robot->set_screen_stability_time({.time_to_stability = 1.5});
    EXPECT_EQ(robot->get_screen_stability_time(), 1.5);
}

TEST(Stream, HasAnAddressWhoseTokenNoLogShows)
{
    auto url_of = [](bool enabled) {
        StreamingConfig config;
        config.enabled = enabled;
        config.port = 6401;
        config.access_token = "hunter2";
        FakeServices services({}, DesktopDeviceSpecs{},
                              std::make_shared<StreamingManager>(config, LoggingConfig()));
        GetVideoStreamConnector{}(services);
        return GetStreamingUrl{}(services);
    };
    RecordingHandler log;
    EXPECT_THAT(url_of(true).value(), HasSubstr(":6401/?access_token=hunter2"));
    EXPECT_EQ(url_of(false), std::nullopt);
    EXPECT_THAT(log.messages(), Each(Not(HasSubstr("hunter2"))));
}

}
}
