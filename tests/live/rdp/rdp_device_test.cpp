#include "support/shadow_server.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/rdp/rdp_device.h"

#include <gmock/gmock.h>

namespace tarvik {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Specs = RDPDeviceSpecsV2;

const BoundBox FIELD(0, 0, 400, 100), LOWER_HALF(0, 100, 400, 200);

Specs specs_for(int port, std::vector<std::string> options = {"/cert:ignore"})
{
    return {
        .server = Specs::Connection{"127.0.0.1", "robot", "pass word", "", port},
        .display = {800, 600, 32},
        .enable_auto_reconnect = true,
        .enable_unicode = false,
        .extra_options = std::move(options),
    };
}

std::string failure_of(const Specs& specs)
{
    try {
        RDPDevice("rdp-1", specs).start();
        return "it started";
    } catch (const std::exception& error) {
        return error.what();
    }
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
    for (int tries = 0; tries < 500 && colour_at(device.get_screen(), {200, 150}) != cv::Vec3b(0, 255, 0);
         ++tries)
        tarvik_sleep(0.01);
    EXPECT_EQ(colour_at(device.get_screen(), {200, 150}), cv::Vec3b(0, 255, 0));

    device.type_text(FIELD, "Hello, World!", false);
    EXPECT_TRUE(window.gets("text Hello, World!"));
    device.close();
    EXPECT_FALSE(device.is_running());
}

TEST_F(RDPDeviceTest, SaysWhatIsInTheWay)
{
    Specs specs = specs_for(server.port());
    std::get<Specs::Connection>(specs.server).password = "another secret";
    EXPECT_THAT(failure_of(specs),
                AllOf(HasSubstr("Check the username and password"), Not(HasSubstr("another secret"))));

    EXPECT_THAT(failure_of(specs_for(free_port())), HasSubstr("refused the connection"));
    specs = specs_for(server.port());
    std::get<Specs::Connection>(specs.server).host = "nowhere.invalid";
    EXPECT_THAT(failure_of(specs), HasSubstr("Host not found: nowhere.invalid"));

    EXPECT_THAT(failure_of(specs_for(server.port(), {})), HasSubstr("certificate of 127.0.0.1 is unknown"));
}

}
