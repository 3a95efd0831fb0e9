#include "tarvik/runner/image_collector_proxy.h"

#include "support/fake_runner_manager.h"
#include "support/fake_time.h"
#include "support/recording_handler.h"
#include "support/screens.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TEST(StabilityChecker, ForgivesSmallChangesOnly)
{
    Screen before = plain_screen(400, 300, {});
    struct
    {
        const char* what;
        cv::Rect change;
        std::optional<Area> working_area;
        bool stable;
    } cases[] = {
        {"a text cursor", {100, 100, 2, 20}, {}, true},
        {"a line of one pixel", {0, 100, 400, 1}, {}, true},
        {"a new word", {100, 100, 20, 20}, {}, false},
        {"a change in the corner", {392, 292, 8, 8}, {}, false},
        {"a change outside the working area", {100, 100, 20, 20}, Area(200, 0, 400, 300), true},
        {"a working area outside the screen", {100, 100, 20, 20}, Area(500, 400, 600, 500), true},
        {"a change inside the working area", {100, 100, 20, 20}, Area(50, 50, 400, 300), false},
    };
    for (const auto& [what, change, working_area, stable] : cases) {
        StabilityChecker checker;
        checker.add_next(before, working_area);
        checker.add_next(with_rectangle(before, change), working_area);
        EXPECT_EQ(checker.is_stable(1), stable) << what;
    }
}

TEST(StabilityChecker, NeedsTheWholeCountAfterAChange)
{
    StabilityChecker checker;
    Screen screen = plain_screen(64, 48, {});
    auto add = [&](const Screen& next, int times) {
        for (int i = 0; i < times; ++i)
            checker.add_next(next);
    };
    add(screen, 15);
    EXPECT_FALSE(checker.is_stable(15)); // 15 frames are 14 differences
    add(screen, 1);
    EXPECT_TRUE(checker.is_stable(15));
    EXPECT_FALSE(checker.is_stable());
    add(plain_screen(64, 48, {}), 1); // equal pixels in another frame
    EXPECT_TRUE(checker.is_stable(99));

    add(plain_screen(64, 50, {}), 1);
    EXPECT_FALSE(checker.is_stable(2)); // another resolution: what was seen before counts for nothing
    add(plain_screen(64, 50, {}), 2);
    EXPECT_TRUE(checker.is_stable(2));
}

class RecordingRunner : public BaseRunnerService
{
public:
    std::vector<std::string> events;
    CapturedScreen last;

    void set_last_image(const CapturedScreen& image) override { last = image; }
    void notify_stable() override { events.push_back("stable"); }
    void notify_unstable() override { events.push_back("unstable"); }
    void notify_new_screen() override { ++new_screens; }
    void notify_effect() override { has_effect = true; }
    void notify_input_over() override { events.push_back("over"); }
    bool awaits_reaction() const override { return is_reaction_awaited; }
    bool is_reaction_awaited = false;
    int new_screens = 0;
    bool has_effect = false;
};

TEST(ImageCollector, TellsWhenTheScreenSettlesAndChanges)
{
    RecordingRunner runner;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.05); // settled after two unchanged frames
    Screen empty = plain_screen(200, 100, {}), full = with_rectangle(empty, {50, 20, 40, 40});
    auto show = [&](const Screen& screen, int times) {
        for (int i = 0; i < times; ++i)
            collector.update({screen, 5});
    };

    show(empty, 2);
    EXPECT_THAT(runner.events, ElementsAre());
    show(empty, 5);
    EXPECT_THAT(runner.events, ElementsAre("stable"));
    show(full, 1);
    EXPECT_THAT(runner.events, ElementsAre("stable", "unstable"));
    show(full, 2);
    EXPECT_THAT(runner.events, ElementsAre("stable", "unstable", "stable"));

    area.update_working_area(BoundBox(0, 0, 40, 100), false, {});
    show(full, 3); // leaving the rest out is a change itself
    runner.events.clear();
    show(empty, 3);
    EXPECT_THAT(runner.events, ElementsAre());
    area.update_working_area(BoundBox(0, 0, 40, 100), true, {});
    show(empty, 3);
    show(full, 1);
    EXPECT_THAT(runner.events, ElementsAre("unstable"));

    collector.force_wait_for_screen();
    EXPECT_EQ(runner.last.time, 0);
    EXPECT_EQ(runner.last.screen.image().data, full.image().data);
    EXPECT_EQ(runner.new_screens, 20);
}

TEST(ImageCollector, TakesTheFirstChangeForAReactionHoweverSmallItIs)
{
    RecordingRunner runner;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.05);
    Screen still = plain_screen(200, 100, {}), dot = with_rectangle(still, {50, 20, 1, 1});
    auto show = [&](const Screen& screen, int times) {
        for (int i = 0; i < times; ++i)
            collector.update({screen, 5});
    };
    show(still, 4);
    runner.events.clear();
    show(dot, 3);
    EXPECT_THAT(runner.events, ElementsAre()) << "nobody waits for it";

    runner.is_reaction_awaited = true;
    show(dot, 3);
    EXPECT_THAT(runner.events, ElementsAre()) << "nothing has changed yet";
    show(still, 1);
    EXPECT_THAT(runner.events, ElementsAre("unstable"));
    show(dot, 1);
    show(still, 1);
    EXPECT_THAT(runner.events, ElementsAre("unstable", "stable"))
        << "a cursor that blinks keeps nobody waiting";

    area.update_working_area(BoundBox(0, 0, 40, 100), false, {});
    show(still, 4);
    runner.events.clear();
    show(dot, 3);
    EXPECT_THAT(runner.events, ElementsAre()) << "outside the working area";
}

TEST(ImageCollector, NotesWhatComesOfAnInput)
{
    FakeTime time;
    RecordingRunner runner;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.5);
    const Screen still = plain_screen(200, 100, {}), cursor = with_rectangle(still, {50, 20, 1, 12}),
                 letter = with_rectangle(still, {53, 22, 1, 9}),
                 page = with_rectangle(still, {50, 50, 90, 40});
    auto show = [&](const Screen& screen, int times = 1) {
        for (int i = 0; i < times; ++i)
            collector.update({screen, time.now += 0.1});
    };
    auto input = [&] {
        collector.begin_input();
        runner.has_effect = false;
        EXPECT_FALSE(collector.awaited_effect()) << "it is not sent yet";
        collector.finish_input(0);
    };
    show(still, 20);
    show(cursor);
    show(still);

    input();
    EXPECT_FALSE(collector.awaited_effect()) << "no picture shows its effect yet";
    show(cursor);
    show(still);
    ASSERT_TRUE(collector.awaited_effect());
    EXPECT_FALSE(collector.awaited_effect()->last_change) << "a cursor that blinks is no effect";
    EXPECT_FALSE(runner.has_effect);
    show(letter);
    show(letter, 2);
    EXPECT_NEAR(collector.awaited_effect()->still_for(), 0.2, 0.01) << "one narrow letter is one";
    EXPECT_TRUE(runner.has_effect);

    show(page, 2);
    runner.events.clear();
    collector.end_input();
    EXPECT_THAT(runner.events, ElementsAre("stable", "over")) << "the target knows better than the pictures";
    EXPECT_FALSE(collector.awaited_effect());
    runner.events.clear();
    show(page, 40);
    EXPECT_THAT(runner.events, ElementsAre()) << "who waits for a change waits on";
    show(still);
    EXPECT_THAT(runner.events, ElementsAre("unstable")) << "what comes by itself has to settle";

    for (int i = 0; i < 50; ++i)
        show(i % 2 ? page : still);
    input();
    show(page);
    EXPECT_TRUE(collector.awaited_effect()->was_restless);
}

TEST(ImageCollector, LetsAClockTickOnButNotAnAnswerInItsPlace)
{
    FakeTime time;
    RecordingRunner runner;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.5);
    const Screen still = plain_screen(640, 400, {});
    int second = 0;
    auto clock = [&](const Screen& screen) { return with_rectangle(screen, {600, 380, 4 + second, 9}); };
    auto tick = [&](const Screen& screen) { // a busy machine: one picture a second, each with another time
        ++second;
        collector.update({clock(screen), time.now += 1});
    };
    auto last_change = [&] { return collector.awaited_effect()->last_change; };
    for (int i = 0; i < 8; ++i)
        tick(still);
    for (int i = 0; i < 2; ++i) {
        collector.begin_input();
        collector.finish_input(0);
        tick(still);
        tick(still);
        EXPECT_FALSE(last_change());
        collector.end_input();
    }

    collector.begin_input();
    collector.finish_input(0);
    tick(still);
    const Screen page = with_rectangle(still, {50, 50, 200, 40});
    tick(page);
    EXPECT_EQ(last_change(), time.now) << "what else changes counts";
    tick(page);
    EXPECT_EQ(last_change(), time.now - 1);
    collector.update({clock(page), time.now += 0.1});
    second += 3;
    collector.update({clock(page), time.now += 0.1});
    EXPECT_EQ(last_change(), time.now) << "a clock does not tick so early";
}

TEST(ImageCollector, KnowsAClockThatTicksUnsteadilyOverASlowNetwork)
{
    FakeTime time;
    RecordingRunner runner;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.5);
    const Screen still = plain_screen(640, 400, {});
    int ticks = 0;
    auto show = [&](double pause) { // one picture right before each tick
        collector.update({with_rectangle(still, {600, 380, 4 + ticks % 9, 9}), time.now += pause - 0.05});
        collector.update({with_rectangle(still, {600, 380, 4 + ++ticks % 9, 9}), time.now += 0.05});
    };
    for (int i = 0; i < 5; ++i)
        for (double pause : {1.5, 0.4, 1.1})
            show(pause);
    collector.begin_input();
    collector.finish_input(0);
    for (double pause : {1.5, 0.4, 1.1})
        show(pause);
    EXPECT_FALSE(collector.awaited_effect()->last_change);
    const Screen next_minute = with_rectangle(still, {550, 380, 60, 9});
    collector.update({next_minute, time.now += 1});
    EXPECT_FALSE(collector.awaited_effect()->last_change) << "the minutes turn with the seconds";
}

// Some programs draw a text cursor as broad as the letter behind it.
TEST(ImageCollector, WaitsForNoBroadCursorButForALetterInItsPlace)
{
    FakeTime time;
    RecordingRunner runner;
    runner.is_reaction_awaited = true;
    WorkingAreaService area("r");
    ImageCollector collector("r", runner, area, 30, 0.5);
    const Screen still = plain_screen(640, 400, {}), cursor = with_rectangle(still, {50, 20, 8, 14});
    int frame = 0;
    auto blink = [&](double seconds) {
        for (const double end = time.now + seconds; time.now < end;)
            collector.update({++frame / 5 % 2 ? cursor : still, time.now += 0.1});
    };
    blink(3);
    EXPECT_THAT(runner.events, testing::Contains("stable"));
    collector.begin_input();
    collector.finish_input(0);
    blink(2);
    EXPECT_GT(collector.awaited_effect()->still_for(), 1);
    collector.update({with_rectangle(still, {50, 20, 6, 10}), time.now += 0.1});
    EXPECT_EQ(collector.awaited_effect()->last_change, time.now);
}

class Collector : public testing::Test
{
protected:
    FakeTime time;
    std::vector<Screen> screens{plain_screen(10, 10, {}), plain_screen(20, 10, {}), plain_screen(30, 10, {})};
    std::shared_ptr<FakeRunnerManager> manager = std::make_shared<FakeRunnerManager>(screens);
    ImageCollectorProxy collector{"fake-1", manager};
};

TEST_F(Collector, HandsOutEachFrameOnce)
{
    EXPECT_EQ(collector.get_current_screen().width(), 10);
    time.now += 1;
    EXPECT_EQ(collector.get_current_screen().width(), 20);
    time.now += 1;
    collector.force_wait_for_screen();
    EXPECT_EQ(collector.get_stable_screen().width(), 30);
}

TEST_F(Collector, WaitsForAFreshFrameInPlaceOfAnOldOne)
{
    manager->last_image();
    time.now += 4.9;
    EXPECT_EQ(collector.get_current_screen().width(), 10);

    ImageCollectorProxy other("fake-1", manager);
    time.now += 0.2;
    EXPECT_EQ(other.get_current_screen().width(), 20);
}

TEST_F(Collector, FailsWhenAScreenDoesNotSettleUnlessAScriptSetTheTime)
{
    manager->settles = false;
    RecordingHandler log;
    EXPECT_THROW(collector.get_stable_screen(), TimeoutError);
    EXPECT_THAT(time.slept, ElementsAre(10, 290, 10, 290));
    EXPECT_THROW(collector.wait_scene_stability_transition(), TimeoutError);
    EXPECT_THAT(log.messages().back(), AllOf(HasSubstr("give it wait=False"), Not(HasSubstr("Waiting"))));

    auto setting = collector.set_animation_timeout(0);
    setting->enter();
    EXPECT_EQ(collector.get_animation_timeout(), 0);
    EXPECT_NO_THROW(collector.get_stable_screen());
    EXPECT_NO_THROW(collector.wait_scene_stability_transition());
    setting->leave();
    EXPECT_EQ(collector.get_animation_timeout(), 300);
    EXPECT_THROW(collector.wait_scene_stability_transition(), TimeoutError);

    manager->is_paused = true;
    time.slept.clear();
    EXPECT_THROW(collector.get_stable_screen(), RuntimeError);
    EXPECT_THAT(time.slept, ElementsAre());
}

TEST_F(Collector, SetsThePaceOfTheCapture)
{
    for (auto [wanted, set] : {std::pair(100, 60), {2, 5}, {25, 25}}) {
        collector.set_target_fps(wanted);
        EXPECT_EQ(collector.get_target_fps(), set);
    }
    collector.set_time_to_stability(1.5);
    EXPECT_EQ(collector.get_time_to_stability(), 1.5);
}

}
}
