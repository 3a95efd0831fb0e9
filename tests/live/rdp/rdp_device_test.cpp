#include "support/fast_time.h"
#include "support/message_of.h"
#include "support/shadow_server.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/rdp/rdp_device.h"

#include <future>
#include <gmock/gmock.h>

namespace tarvik {

namespace {

using testing::HasSubstr;
using testing::Not;
using Specs = RDPDeviceSpecsV2;

const std::string STARTED = "nothing was thrown";
const BoundBox FIELD(0, 0, 400, 100), LOWER_HALF(0, 100, 400, 200);

Specs specs_for(int port, std::vector<std::string> options = {"/cert:ignore"})
{
    return {
        .server = Specs::Connection{"127.0.0.1", "robot", "pass word", "", port},
        .display = {800, 600, 32},
        .enable_auto_reconnect = true,
        .extra_options = std::move(options),
    };
}

std::string failure_of(const Specs& specs)
{
    return message_of([&] { RDPDevice("rdp-1", specs).start(); });
}

cv::Vec3b colour_at(const Screen& screen, const Point& point)
{
    return screen.image().at<cv::Vec3b>(point.y, point.x);
}

}

class RDPDeviceTest : public testing::Test
{
protected:
    VirtualDesktop desktop;
    DesktopWindow window;
    ShadowServer server;
};

TEST_F(RDPDeviceTest, SeesAndWorksTheRemoteDesktop)
{
    RDPDevice device("rdp-1", specs_for(server.port()));
    device.start();
    EXPECT_TRUE(device.is_running());
    Screen screen = device.get_screen();
    EXPECT_EQ(screen.width(), 800);
    EXPECT_EQ(screen.height(), 600);
    EXPECT_EQ(colour_at(screen, {200, 150}), cv::Vec3b(0x30, 0x20, 0x10));

    device.click(LOWER_HALF, 10, 20, false);
    EXPECT_TRUE(window.gets("up 1 210 170"));
    EXPECT_TRUE(window.gets("green"));
    EXPECT_TRUE(comes_true([&] {
        return colour_at(device.get_screen(), {200, 150}) == cv::Vec3b(0, 255, 0);
    }));
    screen = device.get_screen();
    EXPECT_EQ(device.get_screen().image().data, screen.image().data) << "nothing changed";

    device.type_text(FIELD, "Hello, World!", false);
    EXPECT_TRUE(window.gets("text Hello, World!"));
    EXPECT_THROW(device.type_text(FIELD, "\u017e", true), ValueError) << "this server knows keys only";
    device.close();
    EXPECT_FALSE(device.is_running());
}

TEST_F(RDPDeviceTest, SaysWhatIsInTheWay)
{
    Specs specs = specs_for(server.port());
    std::get<Specs::Connection>(specs.server).password = "another secret";
    EXPECT_THAT(failure_of(specs),
                AllOf(HasSubstr("Check the username and password"), Not(HasSubstr("another secret"))));

    EXPECT_THAT(failure_of(specs_for(FreePort().number())), HasSubstr("refused the connection"));
    specs = specs_for(server.port());
    std::get<Specs::Connection>(specs.server).host = "nowhere.invalid";
    EXPECT_THAT(failure_of(specs), HasSubstr("Host not found: nowhere.invalid"));
}

TEST_F(RDPDeviceTest, TrustsOnlyCertificatesThatItIsToldTo)
{
    std::string refusal = failure_of(specs_for(server.port(), {}));
    EXPECT_THAT(refusal, HasSubstr("certificate of 127.0.0.1 is unknown"));
    std::size_t option = refusal.find("/cert:fingerprint:");
    ASSERT_NE(option, std::string::npos);
    std::string advice = refusal.substr(option, refusal.find(',', option) - option);
    EXPECT_EQ(failure_of(specs_for(server.port(), {advice})), STARTED);

    EXPECT_EQ(failure_of(specs_for(server.port(), {"/cert:tofu"})), STARTED);
    EXPECT_EQ(failure_of(specs_for(server.port(), {})), STARTED) << "it is known now";
    server.renew_certificate();
    EXPECT_THAT(failure_of(specs_for(server.port(), {"/cert:tofu"})),
                HasSubstr("is another one than before"));
}

TEST_F(RDPDeviceTest, DoubtsAnInputThatTheServerDoesNotAnswerForLong)
{
    TcpRelay relay(server.port());
    RDPDevice device("rdp-1", specs_for(relay.port()));
    device.start();
    const auto is_seen = [&] { return device.has_dealt_with_input({.last_picture = monotonic_time() + 9}); };
    device.type_text({}, "one", false);
    EXPECT_TRUE(comes_true(is_seen));
    EXPECT_EQ(device.take_doubt(), "");

    relay.swallow();
    tarvik_sleep(0.1);
    FastTime time(20);
    device.type_text({}, "lost", false);
    EXPECT_FALSE(is_seen());
    EXPECT_TRUE(comes_true(is_seen));
    EXPECT_THAT(device.take_doubt(), HasSubstr("may not have arrived"));
    EXPECT_THROW(device.type_text(FIELD, "x", false), ConnectionError) << "the click may not have, either";
}

TEST_F(RDPDeviceTest, ComesBackAfterALostConnection)
{
    TcpRelay relay(server.port());
    RDPDevice device("rdp-1", specs_for(relay.port()));
    device.start();
    relay.cut();
    EXPECT_TRUE(comes_true([&] { return device.is_reconnecting(); }));
    EXPECT_TRUE(device.is_running()) << "the session is not given up";
    EXPECT_THROW(device.get_screen(), ReconnectingError);
    EXPECT_THROW(device.press_key(BaseKey::KEY_A), ReconnectingError);

    relay.mend();
    EXPECT_TRUE(comes_true([&] { return !device.is_reconnecting(); }));
    EXPECT_TRUE(device.is_running());
    device.click(LOWER_HALF, 0, 0, false);
    EXPECT_TRUE(comes_true([&] {
        return colour_at(device.get_screen(), {200, 150}) == cv::Vec3b(0, 255, 0);
    }));

    relay.fall_silent();
    EXPECT_TRUE(comes_true([&] { return device.is_reconnecting(); }));
    double start = monotonic_time();
    device.close();
    EXPECT_LT(monotonic_time() - start, 10) << "it does not wait for the server";
}

// A caller repeats what throws a ReconnectingError or an UnreachableError.
TEST_F(RDPDeviceTest, PressesNoKeyTwiceWhenTheConnectionIsLostBehindIt)
{
    TcpRelay relay(server.port());
    RDPDevice device("rdp-1", specs_for(relay.port()));
    device.start();
    device.click(BoundBox(0, 0, 400, 30, TarvikCoreElementLabels::INPUT_ELEMENT), 0, 0, false);
    auto loss = std::async(std::launch::async, [&] {
        EXPECT_TRUE(window.gets("press Return"));
        relay.cut();
    });
    EXPECT_THAT(message_of<ConnectionError>([&] { device.end_line(true, false); }),
                HasSubstr("lost behind a line break"));
}

TEST_F(RDPDeviceTest, EndsWithTheConnectionWhenItMayNotReconnect)
{
    Specs specs = specs_for(server.port());
    specs.enable_auto_reconnect = false;
    RDPDevice device("rdp-1", specs);
    device.start();
    server.end();
    EXPECT_TRUE(comes_true([&] { return !device.is_running(); }));
    EXPECT_THROW(device.get_screen(), ConnectionError);
}

}
