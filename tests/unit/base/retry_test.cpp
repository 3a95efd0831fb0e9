/*
 * Drives retry with sleeps that are recorded instead of slept, and compares the number of attempts
 * and the waits between them. Policies decide how often and after which errors to try again; a
 * Patience in scope also limits the time.
 */
#include "support/fake_time.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/retry.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Retry, WaitsLongerEachTimeAndPassesTheLastFailureOn)
{
    std::vector<double> waits;
    ScopedSleep sleep([&](double seconds) { waits.push_back(seconds); });
    int calls = 0;
    RetryPolicy policy{.attempts = 10, .wait = doubling_wait(2, 180)};
    EXPECT_THROW(retry(policy,
                       [&]() -> int {
                           ++calls;
                           throw TimeoutError("late");
                       }),
                 TimeoutError);
    EXPECT_EQ(calls, 10);
    // Ten attempts have nine waits between them. The first wait comes twice, then it doubles until
    // 180 cuts off the 256.
    EXPECT_THAT(waits, testing::ElementsAre(2, 2, 4, 8, 16, 32, 64, 128, 180));
}

TEST(Retry, StopsWithTheFirstSuccessOrAHopelessFailure)
{
    ScopedSleep sleep([](double) {});
    RetryPolicy policy{
        .again = [](const std::exception& error) { return dynamic_cast<const TimeoutError*>(&error); }};
    int calls = 0;
    // The first two calls throw and the third returns its count, 3.
    EXPECT_EQ(retry(policy, [&] { return ++calls < 3 ? throw TimeoutError("late") : calls; }), 3);
    EXPECT_THROW(retry(policy,
                       [&]() -> int {
                           ++calls;
                           throw ValueError("wrong");
                       }),
                 ValueError);
    // The ValueError is not tried again, so the count goes from 3 to 4 only.
    EXPECT_EQ(calls, 4);
}

TEST(Retry, GivesUpSoonWhileSomebodyWaits)
{
    FakeTime time;
    auto fail = [&](double after = 0) {
        retry({.wait = doubling_wait(2, 180)}, [&] {
            time.now += after;
            throw TimeoutError("late");
        });
    };
    {
        const Patience patience(10);
        EXPECT_THROW(fail(), TimeoutError);
        // The waits add up to 8 seconds, and the next one of 8 would go past the 10.
        EXPECT_THAT(time.slept, testing::ElementsAre(2, 2, 4));
        EXPECT_THROW(fail(), TimeoutError);
        // The second call finds 2 of the 10 seconds left: one wait fits exactly, the next does
        // not.
        EXPECT_THAT(time.slept, testing::ElementsAre(2, 2, 4, 2)) << "for both together";
    }
    time.slept.clear();
    EXPECT_THROW(fail(), TimeoutError);
    EXPECT_EQ(time.slept.size(), 9);

    time.slept.clear();
    const Patience patience(10);
    // Each attempt moves the clock by 60 seconds, more than the patience allows, so no wait
    // follows the first.
    EXPECT_THROW(fail(60), TimeoutError);
    EXPECT_THAT(time.slept, testing::IsEmpty()) << "an attempt took all of it";
}

}
}
