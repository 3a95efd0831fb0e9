/*
 * Pins the argument list that freerdp_options_iterator makes from an RDPDeviceSpecsV2: which
 * setting yields which option, and in what order. ElementsAre compares the complete sequence, so
 * an option that is added, lost or moved fails the test.
 */
#include "tarvik/device/rdp/freerdp_options.h"

#include <gmock/gmock.h>

namespace tarvik {

using testing::ElementsAre;
using Specs = RDPDeviceSpecsV2;

TEST(FreerdpOptions, TellEverythingInFreerdpsOrder)
{
    Specs specs{
        .server = Specs::Connection{"192.0.2.10", "robot", "pass word", "CORP", 3390},
        .shared_folder = {.path = "/data/share"},
        .gateway = {.host = "192.0.2.20", .username = "gwuser"},
        .enable_auto_reconnect = true,
        .extra_options = {"/cert:ignore"},
    };
    EXPECT_THAT(freerdp_options_iterator(specs),
                ElementsAre("/v:192.0.2.10:3390", "/u:robot", "/p:pass word", "/d:CORP", "/g:192.0.2.20",
                            "/gu:gwuser", "/drive:share,/data/share", "/w:1920", "/h:1080", "/bpp:24",
                            "+auto-reconnect", "/kbd:unicode:on", "/cert:ignore"));
}

TEST(FreerdpOptions, LeaveOutWhatIsNotSet)
{
    Specs specs{.server = Specs::Connection{.port = 3390}}; // no host, so no port
    // These four come from settings the test never assigns, so they pin the defaults.
    EXPECT_THAT(freerdp_options_iterator(specs),
                ElementsAre("/w:1920", "/h:1080", "/bpp:24", "/kbd:unicode:on"));
}

TEST(FreerdpOptions, NameTheSharedFolderAndTheConnectionFile)
{
    Specs specs{
        .server = Specs::ConnectionFile{.path = "/data/../office.rdp", .username = "robot"},
        .shared_folder = {.path = "C:/orders/out/", .alias = "docs"},
        .enable_unicode = false,
    };
    // The connection file appears by its last path part only, behind a slash, and its user still
    // follows.
    EXPECT_THAT(freerdp_options_iterator(specs),
                ElementsAre("/office.rdp", "/u:robot", "/drive:docs,C:/orders/out/", "/w:1920", "/h:1080",
                            "/bpp:24"));
    // Without an alias the share is named after the last folder, "out", although the path ends in
    // a slash.
    specs.shared_folder.alias.reset();
    EXPECT_EQ(freerdp_options_iterator(specs)[2], "/drive:out,C:/orders/out/");
}

}
