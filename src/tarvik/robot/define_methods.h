#pragma once

// For the .cpp file of one kind of robot: makes its methods and their table out of its list in methods.h.
//
//   using Self = DynamicRobot;
//   TARVIK_DYNAMIC_ROBOT_METHODS(TARVIK_DEFINE_METHOD)
//   const std::vector<RobotMethod>& DynamicRobot::methods()
//   {
//       static const std::vector<RobotMethod> methods{TARVIK_DYNAMIC_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
//       return methods;
//   }
//
#define TARVIK_DEFINE_METHOD(name, Action, ...)                                                              \
    RobotResult<Action> Self::name(const Action& arguments)                                                  \
    {                                                                                                        \
        return run(#name, arguments);                                                                        \
    }
#define TARVIK_DESCRIBE_METHOD(name, Action, ...) robot_methods::describe<&Self::name>(#name, __VA_ARGS__),
