/*
 * Checks the browser driver layer without a real browser. A scripted HTTP server plays the driver
 * endpoint and records requests, so the tests can compare the exact JSON sent. They cover the
 * capabilities for starting a session, the fallback for finding the visible page area, the
 * encoding of mouse and key input, the conversion from screenshot to page coordinates, and a
 * device that was not started.
 */
#include "support/http_server.h"
#include "support/recording_handler.h"
#include "tarvik/base/text.h"
#include "tarvik/device/web/browser.h"
#include "tarvik/device/web/web_device.h"
#include "tarvik/record/json.h"

#include <gmock/gmock.h>

namespace tarvik {

namespace {

using testing_support::ScriptedServer;

// Sends a session request to the scripted endpoint and returns the capabilities from the recorded
// body, so the comparison is with what was really transmitted. It also checks on the way that the
// session id and the debugger address are taken from the reply.
std::string body_for(const WebDeviceSpecs& specs, const Surroundings& surroundings = {})
{
    ScriptedServer endpoint;
    endpoint.answer("/session",
                    {{.body = R"({"value": {"sessionId": "1f", "capabilities": {"browserVersion": "9",
                                             "goog:chromeOptions": {"debuggerAddress": "localhost:1234"}}}})"}});
    auto [id, devtools] = create_session(endpoint.url(), new_session(specs, surroundings));
    EXPECT_EQ(id, "1f");
    EXPECT_EQ(devtools, "localhost:1234");
    Value body = parse_json(endpoint.requests("/session").at(0).body);
    return to_json(body["capabilities"]["alwaysMatch"], {.compact = true});
}

}

TEST(NewSession, AsksEachBrowserInItsOwnWords)
{
    WebDeviceSpecs specs{.browser_settings = {"--start-maximized", "--lang=cs"},
                         .desired_capabilities = {{"pageLoadStrategy", "eager"}}};
    EXPECT_EQ(body_for(specs),
              R"({"browserName":"chrome","timeouts":{"pageLoad":300000},"pageLoadStrategy":"eager",)"
              R"("goog:chromeOptions":{"args":["--start-maximized","--lang=cs"]}})");
    // The same specs are used again with another driver type, so differences in the body come from
    // the browser alone.
    specs.driver_type = SupportedWebDrivers::EDGE;
    EXPECT_EQ(body_for(specs),
              R"({"browserName":"MicrosoftEdge","timeouts":{"pageLoad":300000},"pageLoadStrategy":"eager",)"
              R"("ms:edgeOptions":{"args":["--start-maximized","--lang=cs"]}})");
    specs.driver_type = SupportedWebDrivers::FIREFOX;
    EXPECT_EQ(body_for(specs),
              R"({"browserName":"firefox","timeouts":{"pageLoad":300000},"pageLoadStrategy":"eager",)"
              R"("moz:firefoxOptions":{"args":["--start-maximized","--lang=cs"]}})");
    // Safari has no options block here, so the browser settings do not appear in the request.
    specs.driver_type = SupportedWebDrivers::SAFARI;
    EXPECT_EQ(body_for(specs),
              R"({"browserName":"safari","timeouts":{"pageLoad":300000},"pageLoadStrategy":"eager"})");
}

TEST(NewSession, SuitsTheMachineAndKeepsWhatTheUserChose)
{
    // Without a display the browser must run headless, and as root Chrome needs its sandbox turned
    // off.
    Surroundings server{.has_display = false, .is_root = true};
    auto arguments = [&](const WebDeviceSpecs& specs) {
        Value session = new_session(specs, server);
        const Value& capabilities = session["capabilities"]["alwaysMatch"];
        return to_json(capabilities[browser_of(specs.driver_type).options]["args"]);
    };
    EXPECT_EQ(arguments({}), R"(["--headless", "--window-size=1920,1080", "--no-sandbox"])");
    EXPECT_EQ(arguments({.driver_type = SupportedWebDrivers::FIREFOX}), R"(["-headless"])");
    // Arguments given by the user replace the automatic ones: --headless=new prevents a second
    // --headless, and --no-sandbox is not repeated. Those from the capabilities come before the
    // browser settings.
    EXPECT_EQ(arguments({.browser_settings = {"--headless=new", "--window-size=800,600"},
                         .desired_capabilities = {{"goog:chromeOptions",
                                                   ValueMap{{"args", ValueList{"--no-sandbox"}}}}}}),
              R"(["--no-sandbox", "--headless=new", "--window-size=800,600"])");
}

TEST(BrowserSession, AsksThePageForItsViewWhereTheBrowserCannotTell)
{
    ScriptedServer endpoint;
    endpoint.answer("/session/1f/window", {{.body = R"({"value": "w"})"}});
    // The browser does not know the command, so the view has to come from a script run in the
    // page.
    endpoint.answer("/session/1f/goog/cdp/execute",
                    {{.status = 404, .body = R"({"value": {"error": "unknown command", "message": ""}})"}});
    endpoint.answer("/session/1f/execute/sync", {{.body = R"({"value": [0, 5, 800, true]})"}});
    BrowserSession session(endpoint.url("/"), "1f");
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(session.view().width, 800);
    // The refusal is remembered: the second view goes straight to the script.
    EXPECT_EQ(endpoint.requests("/session/1f/goog/cdp/execute").size(), 1u);
}

TEST(InputActions, LetsMouseAndKeysTakeTurns)
{
    InputActions actions;
    actions.move_to({3, 4}).click().strike("a").release();
    // WebDriver plays the lists of both devices in step, entry by entry, so pauses keep them in
    // order. The keyboard waits three entries for move, down and up, then the mouse waits two for
    // the key. The final release needs no partner, as nothing follows it.
    EXPECT_EQ(
        to_json(actions.body(), {.compact = true}),
        R"({"actions":[{"type":"pointer","id":"mouse","parameters":{"pointerType":"mouse"},"actions":[)"
        R"({"type":"pointerMove","duration":0,"origin":"viewport","x":3,"y":4},)"
        R"({"type":"pointerDown","button":0},{"type":"pointerUp","button":0},)"
        R"({"type":"pause"},{"type":"pause"},{"type":"pointerUp","button":0}]},)"
        R"({"type":"key","id":"keyboard","actions":[{"type":"pause"},{"type":"pause"},{"type":"pause"},)"
        R"({"type":"keyDown","value":"a"},{"type":"keyUp","value":"a"}]}]})");
}

TEST(PagePoint, FollowsZoomAndDensity)
{
    EXPECT_EQ(page_point({200, 100}, 1920, {.width = 1920}), Point(200, 100));
    // The image is 2880 wide for a view of 1920, so the scale is 2/3: 900 becomes 600, and 301
    // becomes 200.67, cut to 200.
    EXPECT_EQ(page_point({900, 301}, 2880, {.width = 1920}), Point(600, 200)) << "a dense display";
    // The scale is 600/1800, and the offset of the view is added afterwards: 450/3 + 100 = 250 and
    // 90/3 + 50 = 80.
    EXPECT_EQ(page_point({450, 90}, 1800, {.left = 100, .top = 50, .width = 600}), Point(250, 80))
        << "a magnified part";
}

TEST(WebDevice, RefusesToWorkBeforeItsStart)
{
    WebDevice device("web-1", {.driver_path = "no-such-driver"});
    // Closing a device that was not started must do no harm.
    device.close();
    EXPECT_FALSE(device.is_running());
    EXPECT_THROW(device.get_screen(), ValueError);
    EXPECT_THROW(device.press_key(BaseKey::CAPS_LOCK), ValueError);
    // Comes last, so that the checks above meet a device on which no start was tried.
    EXPECT_THROW(device.start(), FileNotFoundError);
}

}
