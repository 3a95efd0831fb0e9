/*
 * Measures four ways of getting pictures from a headless browser: the driver's screenshot, the
 * picture taken through the devtools page, and PageFeed with a changing and with a still page.
 * TextPage starts the driver, the session and the devtools connection and opens a page of text.
 * All four go through measure(), which adds the processor time of the browser and its driver per
 * round, as their work happens outside this process.
 */
#include "support/browser_family.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/web/browser.h"
#include "tarvik/device/web/browser_session.h"
#include "tarvik/device/web/driver_program.h"
#include "tarvik/device/web/page_feed.h"
#include "tarvik/image/encoding.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

// Pictures of a page full of text, in a browser window of 1920 x 1080.
namespace tarvik {
namespace {

// The boxes are 150 pixels wide with no space between them, so 12 fit into 1920 and the 840 texts
// fill 70 rows. The variable shade stays in the page, where change() counts it up.
const std::string PAGE = R"(<body style="margin:0; font:14px sans-serif"><script>
    for (let i = 0; i < 70 * 12; ++i)
        document.write(`<span style="display:inline-block; width:150px">Text ${i * i} abc</span>`);
    let shade = 0;
</script>)";

struct TextPage
{
    // The order of these members matters: the session needs the address of the driver, and the
    // page needs both the answer that started the session and the window of that session.
    BrowserFamily family;
    DriverProgram driver{"chromedriver"};
    NewSession started = create_session(driver.url(), new_session(specs()));
    BrowserSession session{driver.url(), started.id};
    DevtoolsPage page{started.devtools, session.window()};

    TextPage() { session.open("data:text/html;base64," + to_base64(as_bytes(PAGE))); }

    void change()
    {
        // Only the blue part changes, first to 1, so the picture differs from the one before at
        // each call and repeats after 256 calls.
        session.run_script("document.body.style.background = `rgb(255, 255, ${++shade % 256})`");
    }

    // Of the browser and its driver, which are one group of processes.
    double processor_seconds() const
    {
        // Field 4, counted from zero, is the process group, and one member is enough to learn it.
        std::string group = fields_of(std::to_string(family.members().at(0))).at(4);
        double ticks = 0;
        for (const auto& entry : std::filesystem::directory_iterator("/proc"))
            if (auto fields = fields_of(entry.path().filename()); fields.size() > 14 && fields[4] == group)
                ticks += std::stod(fields[13]) + std::stod(fields[14]);
        return ticks / static_cast<double>(sysconf(_SC_CLK_TCK));
    }

private:
    static WebDeviceSpecs specs()
    {
        return {.browser_settings = {"--headless", "--window-size=1920,1080", "--disable-gpu"}};
    }
    static std::vector<std::string> fields_of(const std::string& process)
    {
        if (process.find_first_not_of("0123456789") != process.npos)
            return {};
        std::ifstream file("/proc/" + process + "/stat");
        return split(std::string(std::istreambuf_iterator(file), {}), " ");
    }
};

void measure(benchmark::State& state, TextPage& page, const std::function<void()>& look)
{
    // Twenty rounds go ahead of both the clock and the first processor reading, so that starting
    // up does not count.
    for (int i = 0; i < 20; ++i)
        look();
    double used = page.processor_seconds();
    for (auto _ : state)
        look();
    used = page.processor_seconds() - used;
    // 1.5 s of processor time over 300 rounds gives 5 ms.
    state.counters["browser_ms"] = 1000 * used / static_cast<double>(state.iterations());
}

void show(const std::string& picture)
{
    // Decoding is part of every way that returns a picture, so the times include what a user of
    // the picture has to do anyway.
    benchmark::DoNotOptimize(decode_image(from_base64(picture)));
}

void plain_screenshot(benchmark::State& state)
{
    TextPage page;
    measure(state, page, [&] { show(page.session.screenshot()); });
}
BENCHMARK(plain_screenshot)->UseRealTime()->Unit(benchmark::kMillisecond);

void quick_screenshot(benchmark::State& state)
{
    TextPage page;
    measure(state, page, [&] { show(page.page.take_picture()); });
}
BENCHMARK(quick_screenshot)->UseRealTime()->Unit(benchmark::kMillisecond);

void changed_page(benchmark::State& state)
{
    TextPage page;
    PageFeed feed(page.page);
    std::string last;
    measure(state, page, [&] {
        page.change();
        // Asks every millisecond until the feed has another picture than the last one shown. This
        // ends only because change() has altered the page; on a still page it would wait for ever.
        while (feed.latest() == last)
            tarvik_sleep(0.001);
        // Keeps exactly the picture that is decoded here, even if the feed has moved on since the
        // loop saw it, so the next round compares with the right one.
        show(last = feed.latest());
    });
}
BENCHMARK(changed_page)->UseRealTime()->Unit(benchmark::kMillisecond);

void still_page(benchmark::State& state)
{
    TextPage page;
    PageFeed feed(page.page);
    // No picture is decoded here, so what remains is the price of asking the feed and, in
    // browser_ms, of a browser with nothing new to draw.
    measure(state, page, [&] { feed.latest(); });
}
BENCHMARK(still_page)->UseRealTime()->Unit(benchmark::kMillisecond);

}
}
