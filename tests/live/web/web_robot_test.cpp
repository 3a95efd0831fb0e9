#include "support/browser_family.h"
#include "support/local_cloud.h"
#include "support/processes.h"
#include "support/temporary_folder.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/robot/robot_factory.h"
#include "tarvik/search/objects.h"

#include <csignal>
#include <fmt/format.h>
#include <gmock/gmock.h>

namespace tarvik {

namespace {

using testing_support::LocalCloud;

const std::string FORM = R"(<!DOCTYPE html><meta charset="utf-8"><title>Form</title>
<body style="font: 18px sans-serif; padding: 40px; line-height: 60px">
<div>Name &nbsp; <input id="field" style="width: 300px; height: 30px"></div>
<button style="font: 18px sans-serif; padding: 8px 30px" onclick="document.title = field.value">Save</button>)";

}

std::ptrdiff_t count_open_files()
{
    std::filesystem::directory_iterator files("/proc/self/fd");
    return std::distance(begin(files), end(files));
}

// With the real capture process, and the local cloud's recognition.
class WebRobotTest : public testing::Test
{
protected:
    WebRobotTest()
    {
        auto config = std::make_shared<TarvikConfig>();
        config->vision_server.hostname = cloud.url("/");
        config->credentials.client_id = LocalCloud::CLIENT_ID;
        config->credentials.api_key = LocalCloud::API_KEY;
        config->credentials.token_folder = folder.path();
        config->streaming.enabled = config->cache.enabled = false;
        context = GlobalContext::create(config, {.register_at_exit_close = false});
        robot = create_web_robot({.headless = true, .resolution = {1000, 700}, .global_context = context});
        robot->go_to_url({.url = "data:text/html;base64," + to_base64(as_bytes(FORM))});
    }
    ~WebRobotTest() override { context->close(); }

    std::string title() { return robot->execute_script({.script = "return document.title"}).as_text(); }

    TemporaryFolder folder;
    LocalCloud cloud{{}};
    const std::ptrdiff_t files_before = count_open_files();
    BrowserFamily family;
    std::shared_ptr<GlobalContext> context;
    std::shared_ptr<WebRobot> robot;
};

TEST_F(WebRobotTest, FillsAForm)
{
    robot->type_text({.element = Input("Name"), .text_to_type = "Jiří"});
    robot->click({.elements = {Button("Save")}});
    EXPECT_EQ(title(), "Jiří");
    context->close();
    EXPECT_TRUE(family.is_gone());
    EXPECT_EQ(count_open_files(), files_before) << "a night has many robots";
}

TEST_F(WebRobotTest, GoesOnWhenItsBrowserCloses)
{
    for (int process : family.members())
        kill(process, SIGKILL);
    EXPECT_TRUE(comes_true([&] {
        try {
            return robot->get_current_url({}) == "about:blank";
        } catch (const Error&) { // the command that finds the browser gone fails
            return false;
        }
    }));
    robot->click({.elements = {BoundBox(10, 10, 20, 20)}});
}

TEST_F(WebRobotTest, LeavesNoBrowserBehindWhenItsProcessIsKilled)
{
    int capture = std::atoi(output_of(fmt::format("pgrep -P {} -f ^tarvik_runner", getpid())).c_str());
    ASSERT_GT(capture, 0);
    kill(capture, SIGKILL);
    EXPECT_THROW(robot->get_current_url({}), ChildProcessRunnerError);
    context->close();
    EXPECT_TRUE(comes_true([&] { return family.is_gone(); }));
}

}
