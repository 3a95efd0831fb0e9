#include "support/fake_robot.h"
#include "support/recording_handler.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A device that shows one of several displays and tabs.
template <class Robot>
struct SwitchingRobot : FakeRobot<Robot>
{
    SwitchingRobot()
    {
        this->device().results["get_display_id"] = 1;
        this->device().results["get_tab_id"] = 1;
        this->device().on_call = [this](const DeviceCall& call) {
            if (!call.name.starts_with("switch_"))
                return;
            int id = call.argument<int>(0);
            if (id > 3)
                throw ValueError("There is none with this number.");
            this->device().results["get_" + call.name.substr(7) + "_id"] = id;
            switched.push_back(id);
        };
    }
    int new_screens() const // how often the next screen had to be a fresh one
    {
        return int(std::ranges::count(this->services->manager().commands, "force_wait_for_screen"));
    }

    std::vector<int> switched;
};

template <class Robot, class Switch>
void expect_switching(const Switch& switch_to)
{
    SwitchingRobot<Robot> robot;
    {
        SettingScope scope(switch_to(*robot, 2));
        EXPECT_THAT(robot.switched, ElementsAre(2));
        EXPECT_EQ(robot.new_screens(), 1);
    }
    EXPECT_THAT(robot.switched, ElementsAre(2, 1));
    EXPECT_EQ(robot.new_screens(), 2);

    switch_to(*robot, 3); // without a scope it lasts
    switch_to(*robot, 3);
    EXPECT_THAT(robot.switched, ElementsAre(2, 1, 3));
    EXPECT_THROW(switch_to(*robot, 4), ValueError);
}

TEST(DeviceActions, SwitchDisplaysAndTabsForAWhile)
{
    expect_switching<DesktopRobot>(
        [](DesktopRobot& robot, int id) { return robot.switch_display({.display_id = id}); });
    expect_switching<WebRobot>([](WebRobot& robot, int id) { return robot.switch_tab({.tab_id = id}); });
}

TEST(DeviceActions, StartProgramsAndEndThem)
{
    FakeRobot robot;
    int process = robot->start_process({.name = "sleep", .args = {{"60"}}});
    EXPECT_GT(process, 0);
    EXPECT_THAT(robot.services->manager().commands, ElementsAre("begin_input", "finish_input"));
    robot->terminate_process({.ppid = process});
    EXPECT_THROW(robot->terminate_process({.ppid = 1}), KeyError);

    robot.services->manager().settles = false; // a wait would take long and hide the reason
    EXPECT_THROW(robot->start_process({.name = "no-such-program"}), FileNotFoundError);
    EXPECT_THAT(robot.services->time.slept, IsEmpty());
}

TEST(DeviceActions, OpenAddressesInTabs)
{
    FakeRobot<WebRobot> robot;
    robot.device().results["open_new_tab"] = 4;
    robot->go_to_url({.url = "about:blank", .wait = 2});
    EXPECT_THAT(robot.services->time.slept, ElementsAre(2));
    robot->go_to_url_in_new_tab({.url = "https://example.org/a?b=c"});

    EXPECT_THAT(robot.device().called(),
                ElementsAre("open_website", "open_new_tab", "switch_tab", "open_website"));
    EXPECT_EQ(robot.device().calls[2].argument<int>(0), 4);
    EXPECT_EQ(robot.device().calls[3].argument<std::string>(0), "https://example.org/a?b=c");
}

TEST(DeviceActions, RefuseWhatIsNoAddress)
{
    FakeRobot<WebRobot> robot;
    for (std::string url : {"example.org", "localhost:8080", "example.org:80/a", "", "http://"}) {
        EXPECT_THROW(robot->go_to_url({.url = url}), ValueError) << url;
        EXPECT_THROW(robot->go_to_url_in_new_tab({.url = url}), ValueError) << url;
    }
    EXPECT_THAT(robot.device().calls, IsEmpty());
}

TEST(DeviceActions, KeepPasswordsOfAddressesOutOfTheLog)
{
    FakeRobot<WebRobot> robot;
    RecordingHandler log;
    robot->go_to_url({.url = "https://me:hunter2@example.org/in?token=hunter2", .wait = false});
    robot->go_to_url_in_new_tab({.url = "https://me:hunter2@example.org/in?token=hunter2"});
    EXPECT_THAT(log.messages(), testing::Contains(HasSubstr("https://example.org/in")));
    EXPECT_THAT(log.messages(), testing::Each(testing::Not(HasSubstr("hunter2"))));
}

TEST(DeviceActions, GiveWhatAScriptReturns)
{
    FakeRobot<WebRobot> robot;
    Value answer = ValueMap{{"rows", ValueList{1, "two"}}};
    robot.device().results["execute_script"] = answer;
    EXPECT_EQ(robot.call("execute_script", {"return table"}), answer);
}

}
}
