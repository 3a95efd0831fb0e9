#include "support/fake_time.h"
#include "tarvik/device/web/page_activity.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace tarvik {

// Each page asks a server for news, which has none, with the time in its address.
TEST(PageActivity, WaitsOnlyOnceForNewsThatNeverCome)
{
    FakeTime time;
    double& now = time.now;
    PageActivity activity;
    int requests = 0;
    const auto ask = [&](const std::string& what) {
        activity.take_event(
            "Network.requestWillBeSent",
            ValueMap{{"requestId", std::to_string(++requests)},
                     {"type", "Fetch"},
                     {"timestamp", now},
                     {"request", ValueMap{{"url", fmt::format("http://shop/{}?_={:.0f}", what, 1e12 + now)},
                                          {"method", "GET"}}}},
            "");
    };
    const auto seconds_for_page = [&](const std::string& what) {
        const double start = now;
        activity.begin_page();
        ask(what);
        for (VisibleEffect effect{.begun = start, .sent = start, .last_change = start};
             !activity.has_dealt_with_input(effect, false);)
            effect.last_picture = now += 0.1;
        return now - start;
    };
    EXPECT_GT(seconds_for_page("news"), 9);
    EXPECT_LT(seconds_for_page("news"), 1);
    EXPECT_GT(seconds_for_page("orders"), 9) << "a slow answer is still waited for";
    activity.take_event("Network.loadingFinished", ValueMap{{"requestId", std::to_string(requests)}}, "");
    EXPECT_GT(seconds_for_page("orders"), 9) << "and so is the next one";
}

// What a page looks for again and again may still tell of an input, but only once.
TEST(PageActivity, WaitsForOneAnswerOfManyAndForPagesThatLookForChanges)
{
    FakeTime time;
    double& now = time.now;
    PageActivity activity;
    activity.begin_page();
    int requests = 0;
    const auto poll = [&] {
        if (requests > 0)
            activity.take_event("Network.loadingFinished", ValueMap{{"requestId", std::to_string(requests)}},
                                "");
        activity.take_event("Network.requestWillBeSent",
                            ValueMap{{"requestId", std::to_string(++requests)},
                                     {"type", "Fetch"},
                                     {"timestamp", now},
                                     {"request", ValueMap{{"url", "http://shop/prices"}, {"method", "GET"}}}},
                            "");
    };
    const auto seconds_after_input = [&](bool polls, bool has_effect) {
        const double start = now += 1;
        for (VisibleEffect effect{.begun = start, .sent = start, .last_change = start};
             now < start + 60 && !activity.has_dealt_with_input(effect, false);) {
            if (!has_effect)
                effect.last_change.reset();
            effect.last_picture = now += 0.1;
            if (polls)
                poll();
        }
        return now - start;
    };
    for (int i = 0; i < 10; ++i, now += 0.2)
        poll();
    EXPECT_LT(seconds_after_input(true, true), 1);
    activity.take_event("Network.loadingFinished", ValueMap{{"requestId", std::to_string(requests)}}, "");

    EXPECT_LT(seconds_after_input(false, false), 0.6);
    activity.take_event("Runtime.bindingCalled", ValueMap{{"executionContextId", 1}, {"payload", "0r"}}, "");
    EXPECT_GT(seconds_after_input(false, false), 1.2) << "it looks every second";
}

// Nobody tells the end of what a frame that was removed had asked for, and news may be long in coming.
TEST(PageActivity, WaitsForNoAnswerThatCannotShowAnEffect)
{
    FakeTime time;
    double& now = time.now;
    int requests = 0;
    const auto seconds_after_input = [&](const std::string& path, double open_for, bool is_removed) {
        PageActivity activity;
        activity.begin_page();
        activity.take_event("Network.requestWillBeSent",
                            ValueMap{{"requestId", std::to_string(++requests)},
                                     {"type", "XHR"},
                                     {"frameId", "dialog"},
                                     {"timestamp", now},
                                     {"request", ValueMap{{"url", "http://shop" + path}, {"method", "GET"}}}},
                            "");
        const double start = now += open_for;
        if (is_removed)
            activity.take_event("Page.frameDetached", ValueMap{{"frameId", "dialog"}, {"reason", "remove"}},
                                "");
        for (VisibleEffect effect{.begun = start, .sent = start, .last_change = start};
             now < start + 60 && !activity.has_dealt_with_input(effect, false);)
            effect.last_picture = now += 0.1;
        return now - start;
    };
    EXPECT_GT(seconds_after_input("/save", 0, false), 9);
    EXPECT_LT(seconds_after_input("/save", 0, true), 1);
    EXPECT_LT(seconds_after_input("/report", 30, false), 1) << "the input came much later";
    EXPECT_LT(seconds_after_input("/rest/events?since=17", 3, false), 1);
    EXPECT_GT(seconds_after_input("/orders?since=17", 3, false), 9);
}

// Prices that come 20 times a second, and an answer.
TEST(PageActivity, WaitsForNoMessagesThatComeByThemselves)
{
    FakeTime time;
    double& now = time.now;
    PageActivity activity;
    activity.begin_page();
    const ValueMap socket{{"requestId", "1"}};
    activity.take_event("Network.webSocketCreated", socket, "");
    const auto seconds_after_input = [&](bool sends) {
        const double start = now += 1;
        if (sends)
            activity.take_event("Network.webSocketFrameSent", socket, "");
        for (VisibleEffect effect{.begun = start, .sent = start, .last_change = start};
             now < start + 60 && !activity.has_dealt_with_input(effect, false);) {
            effect.last_picture = now += 0.05;
            activity.take_event("Network.webSocketFrameReceived", socket, "");
        }
        return now - start;
    };
    EXPECT_LT(seconds_after_input(false), 0.5);
    EXPECT_GT(seconds_after_input(true), 1.5) << "any of them may be the answer";
    EXPECT_LT(seconds_after_input(true), 3);
}

}
