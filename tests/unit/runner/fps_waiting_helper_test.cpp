#include "support/fake_time.h"
#include "tarvik/runner/fps_waiting_helper.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using namespace std::chrono_literals;

TEST(FPSWaitingHelper, SleepsTheRestOfAFrameAndMeasuresTheWork)
{
    FakeTime time;
    FPSWaitingHelper pacer(10);
    EXPECT_EQ(pacer.fps(), 10);
    EXPECT_TRUE(pacer.check());
    time.now += 0.02; // the work
    pacer.update();
    EXPECT_EQ(pacer.fps(), 50);

    time.now += 0.03;
    EXPECT_FALSE(pacer.check());
    ASSERT_EQ(time.slept.size(), 1u);
    EXPECT_NEAR(time.slept[0], 0.07, 1e-6);
    EXPECT_TRUE(pacer.check());

    pacer.update();
    time.now += 0.085;
    EXPECT_FALSE(pacer.check(10ms, false)) << "5 ms early is too early";
    EXPECT_TRUE(pacer.check(20ms, false));
    EXPECT_EQ(time.slept.size(), 1u);
}

TEST(FPSWaitingHelper, StartsAnewWhenTheClockGoesBack)
{
    FakeTime time;
    FPSWaitingHelper pacer(10);
    pacer.check();
    pacer.update();
    time.now -= 500;
    EXPECT_FALSE(pacer.check());
    EXPECT_THAT(time.slept, testing::ElementsAre(testing::DoubleNear(0.1, 1e-6)));
    EXPECT_TRUE(pacer.check());
}

}
}
