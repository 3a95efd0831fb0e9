/*
 * Checks in a child process that exit actions run last first, and before static objects are
 * destroyed.
 */
#include "tarvik/base/host.h"

#include <cstdlib>
#include <gmock/gmock.h>
#include <string>

namespace tarvik {
namespace {

bool late_object_lives = false;
std::string order;

struct LateObject
{
    LateObject() { late_object_lives = true; }
    ~LateObject() { late_object_lives = false; }
};

TEST(HostDeathTest, ExitActionsRunBeforeStaticObjectsEndAndTheLastFirst)
{
    auto end_process = [] {
        Host host;
        // Registered first, this action runs last and reports through the exit code: 7 if the
        // other one ran before it and the static object still lives.
        host.at_exit([] { std::_Exit(order == "second" && late_object_lives ? 7 : 1); });
        host.at_exit([] { order += "second"; });
        static LateObject late;
        std::exit(0);
    };
    EXPECT_EXIT(end_process(), testing::ExitedWithCode(7), testing::A<const std::string&>());
}

}
}
