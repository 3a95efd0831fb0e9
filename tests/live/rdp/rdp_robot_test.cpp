#include "support/message_of.h"
#include "support/shadow_server.h"
#include "tarvik/robot/waiting.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/only_looking.h"
#include "tarvik/runner/proxy_device.h"
#include "tarvik/runner/runner_manager.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik {

using testing::HasSubstr;
using testing::Not;

// With the real capture process.
class RDPRobotTest : public testing::Test
{
protected:
    ~RDPRobotTest() override { get_logger(RDPDeviceConstants::LOGGER).set_level(0); }

    void start(const std::vector<std::string>& options, bool reconnects = true)
    {
        RDPDeviceSpecsV2 specs{
            .server = RDPDeviceSpecsV2::Connection{"127.0.0.1", "robot", "pass word", "", relay.port()},
            .enable_auto_reconnect = reconnects,
            .extra_options = options,
        };
        manager = std::make_shared<RunnerManager>(specs, TarvikConfig{}, "rdp-1");
        manager->start(false, run_folder.path());
    }

    VirtualDesktop desktop;
    DesktopWindow window;
    ShadowServer server;
    TcpRelay relay{server.port()};
    TemporaryFolder run_folder;
    std::shared_ptr<RunnerManager> manager;
};

TEST_F(RDPRobotTest, WorksOnAfterALostConnection)
{
    get_logger(RDPDeviceConstants::LOGGER).set_level(log_level::VERBOSE);
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    EXPECT_EQ(device.get_screen().width(), 800);

    relay.cut();
    tarvik_sleep(0.1);
    relay.mend();
    device.type_text({}, "still here", false);
    EXPECT_TRUE(window.gets("text still here"));

    std::string log = read_file(run_folder.path() / "freerdp.log");
    EXPECT_THAT(log, AllOf(HasSubstr("com.freerdp"), Not(HasSubstr("pass word"))));
    EXPECT_EQ(output_of("ps -eo args | grep -c '[p]ass word'"), "0\n");
    manager->close();
}

// Some servers end the session before they go, others just vanish.
TEST_F(RDPRobotTest, ComesBackWhenTheServerWasRestarted)
{
    std::string typed = "text ";
    for (const bool reconnects : {false, true}) {
        start({"/cert:ignore"}, reconnects);
        ProxyDevice device("rdp-1", manager);
        device.press_key(BaseKey::END);
        tarvik_sleep(0.5); // for the server's sign
        server.end();
        auto restart = std::async(std::launch::async, [this] {
            tarvik_sleep(3);
            server.start();
        });
        tarvik_sleep(1); // what is typed before the robot notices gets lost, as the next test tells
        device.type_text({}, "back", false);
        EXPECT_TRUE(window.gets(typed += "back"));
        manager->close();
    }
}

// As some servers show one at first.
TEST_F(RDPRobotTest, TakesABlackPictureForTheScreenOnlyWhenItStays)
{
    const auto move_window = [](int x) {
        output_of(fmt::format("xdotool search --onlyvisible --class tk windowmove %@ {} 0", x));
    };
    const auto comes_back_black = [&](double seconds) { // until the desktop is there
        server.end();
        move_window(800);
        server.start();
        auto desktop = std::async(std::launch::async, [=] {
            tarvik_sleep(seconds);
            move_window(0);
        });
        const Screen screen = ProxyDevice("rdp-1", manager).get_screen();
        return screen.image().at<cv::Vec3b>(150, 200) == cv::Vec3b();
    };
    for (const bool reconnects : {false, true}) {
        start({"/cert:ignore"}, reconnects);
        EXPECT_FALSE(comes_back_black(5));
        manager->close();
    }
    start({"/cert:ignore"});
    EXPECT_TRUE(comes_back_black(14)) << "a desktop may really be black";
}

TEST_F(RDPRobotTest, FailsAStepWhoseTextWasLostWithTheServer)
{
    for (const bool reconnects : {false, true}) {
        start({"/cert:ignore"}, reconnects);
        ProxyDevice device("rdp-1", manager);
        DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("rdp-1", manager));
        relay.swallow();
        auto restart = std::async(std::launch::async, [this] {
            tarvik_sleep(1);
            server.end();
            relay.cut();
            server.start();
            relay.mend();
        });
        tarvik_sleep(0.1);
        EXPECT_THAT(message_of([&] { waiting.after([&] { device.type_text({}, "lost", false); }); }),
                    HasSubstr("the last input may not have arrived"));
        restart.get();
        device.type_text({}, "x", false);
        EXPECT_TRUE(window.gets(reconnects ? "text xx" : "text x"));
        manager->close();
    }
}

TEST_F(RDPRobotTest, EndsAStepDuringWhichItHadToConnectAnew)
{
    start({"/cert:ignore"}, false);
    ProxyDevice device("rdp-1", manager);
    DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("rdp-1", manager));
    auto loss = std::async(std::launch::async, [this] {
        tarvik_sleep(2); // the server has got the key, but shows nothing, so the step still waits
        relay.cut_once();
    });
    const double begin = monotonic_time();
    waiting.after([&] { device.press_key(BaseKey::END); });
    EXPECT_LT(monotonic_time() - begin, 60);
    EXPECT_EQ(relay.used_connections(), 2);
}

TEST_F(RDPRobotTest, NeverRepeatsASignInThatWasRefused)
{
    for (const bool reconnects : {false, true}) {
        const int used_before = relay.used_connections();
        start({"/cert:ignore"}, reconnects);
        ProxyDevice device("rdp-1", manager);
        server.end();
        server.set_password("00000000000000000000000000000000");
        server.start();
        EXPECT_THAT(message_of([&] {
                        for (;;)
                            device.press_key(BaseKey::END);
                    }),
                    HasSubstr("Check the username and password"));
        EXPECT_LE(relay.used_connections() - used_before, 3) << "FreeRDP itself may ask twice";
        manager->close();
        server.end();
        server.set_password(ShadowServer::PASSWORD);
        server.start();
    }
}

TEST_F(RDPRobotTest, DoubtsOnlyAnInputThatTheServerMayNotHaveGot)
{
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    auto outcome = [&](const std::string& text) {
        return message_of([&] { device.type_text({}, text, false); });
    };
    const std::string typed = outcome("one");
    EXPECT_TRUE(window.gets("text one"));
    tarvik_sleep(0.5); // for the server's sign
    relay.cut();
    tarvik_sleep(0.1);
    relay.mend();
    EXPECT_EQ(outcome("two"), typed);

    tarvik_sleep(0.5);
    relay.swallow();
    tarvik_sleep(0.1);
    EXPECT_EQ(outcome("lost"), typed);
    tarvik_sleep(0.5);
    relay.cut();
    tarvik_sleep(0.1);
    relay.mend();
    {
        const OnlyLooking only_looking; // must not keep it from the one who types
        ImageCollectorProxy("rdp-1", manager).get_current_screen();
    }
    EXPECT_THAT(outcome("three"), HasSubstr("the last input may not have arrived"));
    EXPECT_EQ(outcome("four"), typed);
    EXPECT_TRUE(window.gets("text onetwofour"));
}

TEST_F(RDPRobotTest, WaitsForAConnectionThatStandsStill)
{
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("rdp-1", manager));
    relay.swallow();
    auto standstill = std::async(std::launch::async, [&] {
        tarvik_sleep(7); // longer than a step without an effect takes
        relay.mend();
    });
    waiting.after([&] { device.click(BoundBox(180, 130, 220, 170), 0, 0, false); });
    EXPECT_EQ(std::ranges::count(window.events(), "green"), 1);
}

TEST_F(RDPRobotTest, SendsNoKeysBeforeTheClickIntoTheirFieldHasArrived)
{
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    relay.swallow();
    auto standstill = std::async(std::launch::async, [&] {
        tarvik_sleep(1);
        const double mended = monotonic_time();
        relay.mend();
        return mended;
    });
    device.type_text(BoundBox(0, 0, 400, 100), "late", false);
    const double typed = monotonic_time();
    EXPECT_GT(typed, standstill.get());
    EXPECT_TRUE(window.gets("text late"));
}

// As by a person who signs in with the same account, whom the robot would lock out for ever.
TEST_F(RDPRobotTest, GivesUpASessionThatIsEndedAgainAndAgain)
{
    start({"/cert:ignore"}, false);
    ProxyDevice device("rdp-1", manager);
    auto problem = [&] { return message_of([&] { device.press_key(BaseKey::KEY_A); }); };
    const std::string none = problem();
    EXPECT_TRUE(comes_true([&] {
        std::string last = problem();
        if (last == none)
            relay.cut_once();
        return last.find("with the same account") != std::string::npos;
    }));
}

TEST_F(RDPRobotTest, WaitsForADesktopThatLags)
{
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("rdp-1", manager));
    const BoundBox button(180, 130, 220, 170);
    window.stop();
    auto lag = std::async(std::launch::async, [&] {
        tarvik_sleep(2);
        window.go_on();
    });
    waiting.after([&] { device.click(button, 0, 0, false); });
    const auto events = window.events();
    EXPECT_EQ(std::ranges::count(events, "green"), 1);

    const double begin = monotonic_time();
    waiting.after([&] { device.click(button, 0, 0, false); });
    EXPECT_LT(monotonic_time() - begin, 30) << "it is green already";
}

TEST_F(RDPRobotTest, WaitsForNoClockButForTheAnswerBesideItAlsoOnASlowNetwork)
{
    const DesktopWindow clock("clock_window.py");
    start({"/cert:ignore"});
    ProxyDevice device("rdp-1", manager);
    DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("rdp-1", manager));
    auto seconds_of_click = [&](const BoundBox& place) {
        const double begin = monotonic_time();
        waiting.after([&] { device.click(place, 0, 0, false); });
        return monotonic_time() - begin;
    };
    relay.slow_down(0.3);
    tarvik_sleep(8); // until the clock is known
    for (int answers = 1; answers <= 2; ++answers) {
        EXPECT_LT(seconds_of_click(BoundBox(610, 580, 650, 595)), 20);
        EXPECT_EQ(std::ranges::count(clock.events(), "answered"), answers);
    }
    EXPECT_LT(seconds_of_click(BoundBox(500, 300, 520, 320)), 20) << "nothing is there";
}

TEST_F(RDPRobotTest, LogsDetailsOfTheConnectionOnlyOnRequest)
{
    get_logger().set_level(log_level::DEBUG); // asks for nothing of FreeRDP
    start({"/cert:ignore"});
    get_logger().set_level(0);
    manager->close();
    EXPECT_THAT(read_file(run_folder.path() / "freerdp.log"), Not(HasSubstr("[DEBUG]")));
}

TEST_F(RDPRobotTest, SaysAtOnceWhyItCannotStart)
{
    double begin = monotonic_time();
    try {
        start({});
        ADD_FAILURE() << "it trusts an unknown certificate";
    } catch (const std::exception& error) {
        EXPECT_THAT(error.what(), HasSubstr("The certificate of 127.0.0.1 is unknown"));
    }
    EXPECT_LT(monotonic_time() - begin, 10);
}

}
