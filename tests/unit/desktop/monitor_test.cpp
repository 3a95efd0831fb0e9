/*
 * Checks how a monitor reported by the system is turned into the one that is seen, how a pixel on
 * it becomes a pointer position, and how several monitors are enclosed in one rectangle.
 */
#include "tarvik/device/desktop/monitor.h"

#include <gtest/gtest.h>

namespace tarvik {

TEST(Monitor, IsSeenAsItsSystemReportsIt)
{
    struct Case
    {
        Monitor reported;
        const char* system;
        Monitor seen;
        Point pointer; // for the pixel 800, 450
    };
    const Monitor zoomed{-1600, 0, 1067, 600};
    // On "windows" the size is scaled up and the pointer scaled back: 1920 / 1280 is 1.5, so pixel
    // 800, 450 lies 533, 300 from the corner and x is 1920 + 533 = 2453. Elsewhere the corner is
    // just added.
    for (const Case& c : {
             Case{{0, 0, 1920, 1080}, "windows", {0, 0, 1920, 1080}, {800, 450}},
             Case{zoomed, "windows", {-1600, 0, 1600, 899}, {-1067, 300}},
             Case{{1920, 0, 1280, 720}, "windows", {1920, 0, 1920, 1080}, {2453, 300}},
             Case{zoomed, "linux", zoomed, {-800, 450}},
             Case{{1920, 40, 1280, 720}, "darwin", {1920, 40, 1280, 720}, {2720, 490}},
         }) {
        MonitorView view = view_of(c.reported, c.system);
        EXPECT_EQ(view.monitor, c.seen) << c.system;
        EXPECT_EQ(view.pointer_position({800, 450}), c.pointer) << c.system;
    }
}

TEST(Monitor, AllTogetherFillOneRectangle)
{
    // The right edge is 1920 + 1280 = 3200 and the bottom 200 + 900 = 1100, so the size from
    // -1600, -100 is 4800 by 1200.
    EXPECT_EQ(around({{0, 0, 1920, 1080}, {-1600, 200, 1600, 900}, {1920, -100, 1280, 720}}),
              (Monitor{-1600, -100, 4800, 1200}));
}

}
