/*
 * Runs the robot against a virtual X desktop with real windows and a real capture process, and
 * checks that typing, clicking and the clipboard hold up when one of these processes is killed,
 * hangs or answers slowly. A test calls start() itself, so that it can set the clipboard first,
 * and then sends its input through ProxyDevice objects that share the fixture's manager. What
 * happens in other processes shows up late, so such results are polled with comes_true.
 */
#include "support/answering_window.h"
#include "support/desktop_window.h"
#include "support/message_of.h"
#include "support/virtual_desktop.h"
#include "tarvik/robot/waiting.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/proxy_device.h"
#include "tarvik/runner/runner_manager.h"

#include <csignal>
#include <fmt/format.h>
#include <future>
#include <gmock/gmock.h>
#include <unistd.h>

namespace tarvik {

namespace {

using testing::HasSubstr;

const BoundBox FIELD(0, 0, 400, 100);

// pgrep -P looks only at direct children. Without a match atoi gets no digits and gives 0; of
// several matches it reads the first.
int child_of(int process, const std::string& title)
{
    return std::atoi(output_of(fmt::format("pgrep -P {} -f ^{}", process, title)).c_str());
}

}

// With the real capture process.
class DesktopRobotTest : public testing::Test
{
protected:
    void start()
    {
        manager =
            std::make_shared<RunnerManager>(DesktopDeviceSpecs{.display_id = 1}, TarvikConfig{}, "desktop-7");
        manager->start();
    }

    // With the ordinary wait; gives its seconds.
    double click(const BoundBox& box)
    {
        ProxyDevice device("desktop-7", manager);
        DynamicWaitContext waiting(std::make_shared<ImageCollectorProxy>("desktop-7", manager));
        // The clock starts after the set-up, so only the click and its wait are counted.
        const double start = monotonic_time();
        waiting.after([&] { device.click(box, 0, 0, false); });
        return monotonic_time() - start;
    }

    // Declared before the manager and so destroyed after it: the display outlives what captures
    // it.
    VirtualDesktop desktop;
    std::shared_ptr<RunnerManager> manager;
};

TEST_F(DesktopRobotTest, GivesTheClipboardBackWhenItsProcessIsKilled)
{
    DesktopWindow window;
    for (std::string former : {"", "before"}) {
        if (!former.empty())
            copy(former);
        start();
        window.forget();
        ProxyDevice("desktop-7", manager).type_text(FIELD, "typed", false);
        EXPECT_TRUE(window.gets("press v"));
        EXPECT_EQ(clipboard(), "typed");

        int capture = child_of(getpid(), "tarvik_runner_desktop-7");
        // Looked up before the kill, because an orphan gets another parent and pgrep -P would miss
        // it.
        int holder = child_of(capture, "tarvik_clipboard");
        ASSERT_GT(holder, 0);
        // SIGKILL cannot be caught, so the capture process has no chance to restore the clipboard
        // itself.
        kill(capture, SIGKILL);
        EXPECT_TRUE(comes_true([&] { return clipboard() == former; }));
        if (!former.empty())
            copy("next");
        EXPECT_TRUE(comes_true([&] { return !is_alive(holder); })) << "it has nothing to hold any more";
    }
}

TEST_F(DesktopRobotTest, TypesOnWhenTheHolderOfItsClipboardIsKilled)
{
    DesktopWindow window;
    start();
    int holder = child_of(child_of(getpid(), "tarvik_runner_desktop-7"), "tarvik_clipboard");
    // A 0 must end the test here, since kill would then signal the test's whole process group.
    ASSERT_GT(holder, 0);
    kill(holder, SIGKILL);
    EXPECT_TRUE(comes_true([&] { return !is_alive(holder); }));
    ProxyDevice("desktop-7", manager).type_text(FIELD, "typed", false);
    EXPECT_EQ(clipboard(), "typed");
}

TEST_F(DesktopRobotTest, GivesTheClipboardBackWhenItsProcessIsKilledInACommand)
{
    copy("before");
    start();
    HangingOwner owner;
    // The command blocks on the hanging owner, so it needs its own thread while this one kills the
    // process.
    auto reading = std::async(std::launch::async, [&] {
        return message_of([&] { ProxyDevice("desktop-7", manager).get_clipboard_value(); });
    });
    tarvik_sleep(0.3);
    kill(child_of(getpid(), "tarvik_runner_desktop-7"), SIGKILL);
    EXPECT_THAT(reading.get(), HasSubstr("signal 9"));
    EXPECT_TRUE(comes_true([] { return clipboard() == "before"; }));
}

TEST_F(DesktopRobotTest, WaitsUntilAProgramHasDealtWithAnInput)
{
    std::atomic<bool> is_done = false;
    AnsweringWindow window([&](AnsweringWindow& window) {
        if (is_done)
            return;
        AnsweringWindow::sleep(5); // longer than any wait for a first change
        window.draw(20);
        AnsweringWindow::sleep(1); // longer than a still screen is looked at
        window.draw(100);
        is_done = true;
    });
    start();
    // The program needs at least 5 + 1 seconds, so a wait that ended at its first drawing would
    // find is_done still false.
    click(BoundBox(20, 20, 40, 40));
    EXPECT_TRUE(is_done);
    EXPECT_LT(click(BoundBox(20, 20, 40, 40)), 20) << "it does nothing any more";
}

TEST_F(DesktopRobotTest, GoesOnAfterAnInputWithoutAnEffectOnAProgramThatTellsNothing)
{
    DesktopWindow window;
    start();
    click(BoundBox(180, 130, 220, 170));
    EXPECT_TRUE(window.gets("green"));
    EXPECT_LT(click(BoundBox(180, 130, 220, 170)), 20);
}

TEST_F(DesktopRobotTest, TellsThatThereIsNoDesktop)
{
    start();
    desktop.end();
    auto wait_for_change = [&] {
        manager->reset_stable_transition(); // the first screen may have settled
        manager->wait_stable_transition(60);
    };
    EXPECT_THAT(message_of(wait_for_change), HasSubstr("no X server runs there"));
    // This start builds a new manager, so the error has to come from starting too.
    EXPECT_THAT(message_of([&] { start(); }), HasSubstr("no X server runs there"));
}

}
