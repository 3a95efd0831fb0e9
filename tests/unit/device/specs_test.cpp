/*
 * Checks the descriptions from which devices are built: that they survive the way to another
 * process, keep passwords out of print, refuse impossible values and convert to the older RDP
 * form. DeviceSpecs is a variant, so sending has to keep the chosen alternative as well as its
 * fields. The RDP form V2 names its server either by connection or by file, and only the first
 * converts to V1.
 */
#include "tarvik/device/specs.h"

#include "tarvik/record/transfer.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing::Not;

TEST(DeviceSpecs, ReachAnotherProcessUnchanged)
{
    RDPDeviceSpecsV2 by_address{.server = RDPDeviceSpecsV2::Connection{.host = "10.0.0.1", .port = 3390},
                                .shared_folder = {.path = "/data/share"}};
    RDPDeviceSpecsV2 by_file{.server = RDPDeviceSpecsV2::ConnectionFile{.path = "/home/me/office.rdp"}};
    const DeviceSpecs all[] = {
        DesktopDeviceSpecs{.display_id = 2},
        WebDeviceSpecs{.browser_settings = {"--headless"},
                       .desired_capabilities = {{"pageLoadStrategy", "eager"}}},
        RemoteWebDeviceSpecs{.driver_url = "http://localhost:9515", .session_id = "1f"},
        RDPDeviceSpecsV1{.host = "10.0.0.1", .password = "p"},
        by_address,
        by_file,
        StaticSpecs{},
        ProxySpecs{},
    };
    // The index is compared first because it tells which alternative arrived; two alternatives
    // with similar fields could otherwise be confused. The codec then compares the contents
    // through untyped pointers, which is why both sides must be DeviceSpecs.
    for (const DeviceSpecs& specs : all) {
        Value message = sent(specs);
        DeviceSpecs arrived = received<DeviceSpecs>(message);
        EXPECT_EQ(arrived.index(), specs.index()) << printed(message);
        EXPECT_TRUE(codec<DeviceSpecs>().equal(&arrived, &specs)) << printed(message);
    }
}

TEST(DeviceSpecs, ShowNoPasswords)
{
    RDPDeviceSpecsV2 specs{.server = RDPDeviceSpecsV2::Connection{.host = "10.0.0.1", .password = "hunter2"},
                           .gateway = {.password = "hunter3"}};
    // The host has to appear, otherwise an empty print would pass the checks below. "hunter" is
    // the common start of both passwords, so one search covers the server and the gateway.
    EXPECT_THAT(printed(specs), HasSubstr("10.0.0.1"));
    EXPECT_THAT(printed(specs), Not(HasSubstr("hunter")));
    EXPECT_THAT(printed(specs.to_v1()), Not(HasSubstr("hunter")));
}

TEST(DeviceSpecs, RefuseWhatNoDeviceCanBe)
{
    EXPECT_THROW(from_json<DesktopDeviceSpecs>("{}"), ValidationError);
    // The device type is fixed by the struct, so a different one in the JSON is an error and not
    // an override.
    EXPECT_THROW(from_json<DesktopDeviceSpecs>(R"({"display_id": 1, "device_type": "web"})"),
                 ValidationError);
    EXPECT_THROW(from_json<WebDeviceSpecs>(R"({"driver_type": "lynx"})"), ValidationError);
    EXPECT_THROW(from_json<RDPDeviceSpecsV2>(R"({"display": {"width": 0}})"), ValidationError);
    // A port has 16 bits, which makes 65535 the highest.
    EXPECT_THROW(from_json<RDPDeviceSpecsV2>(R"({"server": {"host": "x", "port": 70000}})"), ValidationError);
}

TEST(DeviceSpecs, BecomeTheOlderForm)
{
    RDPDeviceSpecsV2 specs{.server = RDPDeviceSpecsV2::Connection{"10.0.0.1", "robot", "p", "CORP", 3390},
                           .display = {800, 600, 16},
                           .shared_folder = {"/data/share", "docs"},
                           .enable_auto_reconnect = true};
    // Filled by position, so the order of the V1 fields matters: the lone true is the reconnect
    // flag, and the port comes last.
    RDPDeviceSpecsV1 expected{DeviceConstants::RDP, "10.0.0.1", "robot", "p", "CORP", true, 800, 600, 16,
                              "/data/share",        "docs",     3390};
    EXPECT_TRUE(specs.to_v1() == expected) << printed(specs.to_v1());
    specs.server = RDPDeviceSpecsV2::ConnectionFile{.path = "office.rdp"};
    // A connection file gives only a path, and V1 has no field that could hold it in place of a
    // host.
    EXPECT_THROW(specs.to_v1(), TypeError);
}

}
}
