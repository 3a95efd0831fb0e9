#include "support/fake_robot.h"
#include "tarvik/robot/robot_factory.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(RobotMethods, TakeArgumentsAsScriptsGiveThem)
{
    FakeRobot robot;
    robot.call("scroll_up", {}, {{"wait", false}});
    robot.call("scroll_up", {3, nullptr, false});
    robot.call("key_shortcut", {"ctrlleft", "c"}, {{"wait", 0}});

    ASSERT_THAT(robot.device().called(),
                ElementsAre("scroll_up", "scroll_up", "reset_modifier_keys", "hot_key"));
    EXPECT_EQ(robot.device().calls[0].argument<int>(0), 1);
    EXPECT_EQ(robot.device().calls[1].argument<int>(0), 3);
    EXPECT_EQ(robot.device().calls[3].argument<KeyChain>(0), BaseKey::LEFT_CONTROL + BaseKey::KEY_C);
}

TEST(RobotMethods, RefuseArgumentsThatDoNotFit)
{
    FakeRobot robot;
    auto refused = [&](const char* method, const ValueList& positional, const ValueMap& named,
                       const std::string& text) {
        EXPECT_THAT([&] { robot.call(method, positional, named); },
                    ThrowsMessage<TypeError>(HasSubstr(text)));
    };
    refused("scroll_up", {1, nullptr, 0, 4}, {}, "scroll_up() takes 3 arguments by position, not 4");
    refused("scroll_up", {1}, {{"scroll_n_times", 2}}, "got the argument 'scroll_n_times' twice");
    refused("scroll_up", {}, {{"times", 2}}, "has no argument 'times'");
    refused("scroll_up", {"many"}, {}, "argument 'scroll_n_times'");
    refused("key_press", {}, {}, "needs the argument 'key'");
    refused("key_press", {"hunter2"}, {}, "argument 'key': must be a key, such as tarvik.key.ENTER, not a ");
    refused("key_press", {nullptr}, {}, "argument 'key': must not be None");
    refused("clear_and_type", {"hunter2", "a"}, {}, "not a value of type str");
    refused(
        "click", {any_record(std::make_shared<Area>(0, 0, 1, 1)), "Save"}, {},
        "argument 'elements[1]': must be a search object, such as Text(\"Save\"), or an area, not a value");
    refused("click", {}, {{"elements", "Save"}}, "takes the elements without their name");
    for (ValueList texts : {ValueList{"Name", "Ada"}, ValueList{nullptr, "Ada"}})
        refused("type_text", texts, {}, "Parameter `element` has type " + texts[0].type_name());
    refused("type_text", {"Name"}, {{"text_to_type", "Ada"}}, "Parameter `element` has type str");
    EXPECT_THROW(robot_class("WebRobot").method("close_tab")->operator()(*robot), TypeError); // a desktop's
    EXPECT_THAT(robot.device().called(), ElementsAre());
}

// Whatever names the arguments of a robot also explains them; the table fails to build otherwise.
TEST(RobotMethods, ExplainEachArgument)
{
    for (const RobotClass& robot : robot_classes())
        for (const RobotMethod& method : robot.methods)
            for (const Argument& argument : method.signature.arguments())
                EXPECT_NE(argument.doc, "") << robot.name << "." << method.name() << ": " << argument.name;
    for (const RobotFunction& function : robot_functions())
        for (const Argument& argument : function.signature.arguments())
            EXPECT_NE(argument.doc, "") << function.signature.function() << ": " << argument.name;
}

TEST(RobotMethods, AreListedWithTheirArguments)
{
    const RobotMethod& scroll = *robot_class("WebRobot").method("scroll_up");
    const auto& arguments = scroll.signature.arguments();
    ASSERT_EQ(arguments.size(), 3);
    EXPECT_EQ(arguments[0].name, "scroll_n_times");
    EXPECT_EQ(arguments[0].default_value, Value(1));
    EXPECT_EQ(arguments[2].default_value, Value(AnyMember{&enum_type(IMPLICIT_WAIT), 0}));
    for (const RobotClass& robot : robot_classes())
        for (const RobotMethod& method : robot.methods)
            EXPECT_FALSE(method.doc.empty());
}

}
}
