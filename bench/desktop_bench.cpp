/*
 * Measures a desktop robot on a virtual X server: the time of a frame, the processor time used
 * while nothing changes, and the delay of a mouse move. For frames, Painter is a separate X client
 * that alters the screen and makes bare shared-memory captures, with which the device's capture
 * and ScreenFeed are compared. The other two benchmarks start a whole robot through RunnerManager
 * and wait for a stable screen before they measure.
 */
#include "support/virtual_desktop.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/desktop/desktop_device.h"
#include "tarvik/device/desktop/x11_connection.h"
#include "tarvik/runner/proxy_device.h"
#include "tarvik/runner/runner_manager.h"
#include "tarvik/runner/screen_feed.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <opencv2/core.hpp>
#include <sys/mman.h>
#include <unistd.h>
#include <xcb/shm.h>

// A desktop robot at 1920 x 1080 under Xvfb.
namespace tarvik {
namespace {

constexpr std::uint16_t WIDTH = 1920, HEIGHT = 1080;
constexpr const char* SIZE = "1920x1080x24";

// Another program on the desktop. It draws, and makes the cheapest possible captures.
class Painter
{
public:
    Painter()
    {
        // The shared memory takes a full screen at four bytes a pixel, 4 * 1920 * 1080 = 8294400
        // bytes. xcb closes the descriptor once it is sent, so it must not be closed here.
        int file = memfd_create("bench", 0);
        if (ftruncate(file, 4 * WIDTH * HEIGHT) != 0)
            std::abort();
        // The last argument is read_only; it has to be false, as the server writes the captured
        // pixels into this memory.
        x_.check(xcb_shm_attach_fd_checked(x_, segment_, file, false));
        xcb_create_gc(x_, colour_, x_.root(), 0, nullptr);
    }

    void paint()
    {
        // Gives each paint another colour than the one before: 0x123457, then 0x2468AE. Unsigned
        // overflow simply wraps around.
        colour_value_ += 0x123457;
        xcb_change_gc(x_, colour_, XCB_GC_FOREGROUND, &colour_value_);
        xcb_rectangle_t area{0, 0, WIDTH, HEIGHT};
        x_.check(xcb_poly_fill_rectangle_checked(x_, x_.root(), colour_, 1, &area));
    }
    void capture()
    {
        x_.answer(xcb_shm_get_image_reply, xcb_shm_get_image(x_, x_.root(), 0, 0, WIDTH, HEIGHT, ~0u,
                                                             XCB_IMAGE_FORMAT_Z_PIXMAP, segment_, 0));
    }

private:
    // Must stay the first member, since the two ids below are generated from this connection.
    X11Connection x_;
    const xcb_shm_seg_t segment_ = xcb_generate_id(x_);
    const xcb_gcontext_t colour_ = xcb_generate_id(x_);
    std::uint32_t colour_value_ = 0;
};

double seconds_of(const auto& work)
{
    double begin = monotonic_time();
    work();
    return monotonic_time() - begin;
}

// Capture, check for changes and publishing, as the capture process does them.
void desktop_frame(benchmark::State& state, bool changes)
{
    // Declared first because the painter and the device connect to this desktop, and so it also
    // outlives them.
    VirtualDesktop desktop(SIZE);
    Painter painter;
    RunnerEvents events;
    auto frames = std::make_shared<FrameStore>();
    set_capture_store(frames);
    cv::setNumThreads(1);
    DesktopDevice device("bench", {.display_id = 1});
    device.start();
    ScreenFeed feed("bench", frames, events, false);

    painter.capture(); // the first ones take long
    feed.show(device.get_screen(), monotonic_time());

    double bare = 0, all = 0;
    for (auto _ : state) {
        // Painted before both captures and outside both times, so the bare capture and the frame
        // see the same new picture.
        if (changes)
            painter.paint();
        bare += seconds_of([&] { painter.capture(); });
        double frame = seconds_of([&] { feed.show(device.get_screen(), monotonic_time()); });
        state.SetIterationTime(frame);
        all += frame;
    }
    // The ratio of the sums over all rounds: frames of 6 ms beside captures of 2 ms give 3.
    state.counters["bare_captures"] = all / bare;
    set_capture_store(nullptr);
}
BENCHMARK_CAPTURE(desktop_frame, changed, true)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(desktop_frame, unchanged, false)->UseManualTime()->Unit(benchmark::kMicrosecond);

// A running robot whose screen does not change.
struct StillRobot
{
    VirtualDesktop desktop{SIZE};
    std::shared_ptr<RunnerManager> manager = std::make_shared<RunnerManager>(
        DesktopDeviceSpecs{.display_id = 1, .mouse_speed = 0}, TarvikConfig{}, "bench");

    StillRobot()
    {
        manager->start();
        manager->wait_stable_screen(10);
    }
};

double processor_seconds(const std::string& process)
{
    // Counted from zero, fields 13 and 14 of /proc/<pid>/stat are user and system time in clock
    // ticks: 150 + 50 ticks at 100 a second are 2 seconds. Splitting at spaces works only while
    // the process name has none.
    auto fields = split(read_file("/proc/" + process + "/stat"), " ");
    return (std::stod(fields[13]) + std::stod(fields[14])) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

void still_desktop(benchmark::State& state)
{
    StillRobot robot;
    // Looks among the children of this process for the one whose command line begins with
    // tarvik_runner. Exactly one must match, as the output becomes part of a path; trim() takes
    // off the newline.
    std::string process = trim(output_of(fmt::format("pgrep -P {} -f ^tarvik_runner", getpid())));
    // Keeps what is left of the start-up work out of the first reading.
    tarvik_sleep(2);
    double used = processor_seconds(process), begin = monotonic_time();
    for (auto _ : state)
        tarvik_sleep(5);
    // Processor time over elapsed time: 0.1 s used in 5 s is 2 percent.
    state.counters["percent_of_a_core"] =
        100 * (processor_seconds(process) - used) / (monotonic_time() - begin);
}
BENCHMARK(still_desktop)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

void move_mouse(benchmark::State& state)
{
    StillRobot robot;
    ProxyDevice device("bench", robot.manager);
    std::vector<double> times;
    for (int x = 0; auto _ : state) {
        BoundBox target(x, 10, x + 10, 20);
        times.push_back(seconds_of([&] { device.move_over(target, 0, 0); })); // the server has it then
        // Runs through 0, 10 and so on to 1890 and back to 0, so the target stays on the screen
        // and each move goes to a new place.
        x = (x + 10) % 1900;
        tarvik_sleep(0.01);
    }
    // Puts the median into the middle place without sorting everything, and a few slow moves do
    // not shift it. The sleep is outside these times, though it is part of the real time that the
    // library reports.
    std::ranges::nth_element(times, times.begin() + static_cast<long>(times.size() / 2));
    state.counters["median_ms"] = 1000 * times[times.size() / 2];
}
BENCHMARK(move_mouse)->Iterations(300)->Unit(benchmark::kMillisecond);

}
}
