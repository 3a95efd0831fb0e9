#include "tarvik/robot/actions/keyboard.h"
#include "tarvik/robot/actions/mouse.h"

#include "support/fake_robot.h"
#include "support/recorded_warnings.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Waiting, SleepsAfterTheInputOrNotAtAll)
{
    struct Case
    {
        Wait wait;
        std::optional<bool> skip_waiting;
        std::vector<double> slept;
        std::vector<std::string> commands;
    };
    const std::vector<std::string> ONLY_INPUT{"release"};
    const std::vector<std::string> WITH_NEW_SCREEN{"release", "force_wait_for_screen"};
    for (const Case& c : std::vector<Case>{
             {IMPLICIT_WAIT, {}, {}, {"begin_input", "release", "finish_input"}},
             {true, {}, {}, WITH_NEW_SCREEN},
             {false, {}, {}, ONLY_INPUT},
             {0, {}, {}, ONLY_INPUT},
             {0.5, {}, {0.5}, ONLY_INPUT},
             {1, {}, {1}, ONLY_INPUT},
             {IMPLICIT_WAIT, true, {}, ONLY_INPUT},
             {IMPLICIT_WAIT, false, {}, WITH_NEW_SCREEN},
             {2, true, {2}, ONLY_INPUT},
         }) {
        SCOPED_TRACE(c.wait.text_form());
        FakeServices services;
        MouseRelease{.skip_waiting = c.skip_waiting, .wait = c.wait}(services);
        EXPECT_EQ(services.manager().commands, c.commands);
        EXPECT_EQ(services.time.slept, c.slept);
    }
}

TEST(Waiting, DoesNotWaitAfterAnInputThatFailed)
{
    FakeServices services;
    services.manager().settles = false; // a wait would last for the whole time-out and end in another error
    services.device().on_call = [](const DeviceCall&) { throw RuntimeError("The mouse is gone."); };
    try {
        MouseRelease{}(services);
        FAIL();
    } catch (const RuntimeError& error) {
        EXPECT_EQ(error.message(), "The mouse is gone.");
    }
    EXPECT_THAT(services.time.slept, IsEmpty());
}

TEST(Waiting, GivesUpWhenNothingChanges)
{
    FakeServices services;
    services.manager().settles = false;
    EXPECT_THROW(MouseRelease{}(services), TimeoutError);
    EXPECT_THAT(services.device().called(), ElementsAre("release"));
}

TEST(Waiting, RefusesNegativeSeconds)
{
    EXPECT_THROW(Wait(-1), ValueError);
    EXPECT_THROW(Wait(std::nan("")), ValueError);
}

}
}
