#pragma once

// For the .cpp files of robots: makes the methods of a class and their table out of its list in methods.h.
//
//   #define OF_WEB(name, Action, ...) TARVIK_DEFINE_METHOD(WebRobot, name, Action)
//   TARVIK_WEB_ROBOT_METHODS(OF_WEB)
//   TARVIK_DEFINE_TABLE(WebRobot, TARVIK_WEB_ROBOT_METHODS)
//
#define TARVIK_DEFINE_METHOD(Robot, name, Action)                                                            \
    RobotResult<Action> Robot::name(const Action& arguments)                                                 \
    {                                                                                                        \
        return run(#name, arguments);                                                                        \
    }
#define TARVIK_DESCRIBE_METHOD(name, Action, ...) robot_methods::describe<&Self::name>(#name, __VA_ARGS__),
#define TARVIK_DEFINE_TABLE(Robot, METHODS)                                                                  \
    const std::vector<RobotMethod>& Robot::methods()                                                         \
    {                                                                                                        \
        using Self = Robot;                                                                                  \
        static const std::vector<RobotMethod> methods{METHODS(TARVIK_DESCRIBE_METHOD)};                      \
        return methods;                                                                                      \
    }
