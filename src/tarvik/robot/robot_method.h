/*
 * Lets a robot's member function be called on a plain BaseRobot with untyped values. describe()
 * makes a RobotMethod whose signature binds the values to an argument record, and Run turns the
 * robot and the record back into their real types. The untyped pointer between them works because
 * signature and Run share one Arguments type.
 */
#pragma once

#include "tarvik/actions/signature.h"
#include "tarvik/robot/argument_docs.h"
#include "tarvik/robot/arguments.h"

#include <string>
#include <type_traits>

namespace tarvik {

class BaseRobot;

// One operation of a robot as scripts and the editor call it.
struct RobotMethod
{
    std::string doc; // one line
    Signature signature;
    bool is_property = false;
    Value (*run)(BaseRobot& robot, const void* arguments);
    void (*complete)(ValueList& positional,
                     const ValueMap& named); // for calls with a second form; may be null

    const std::string& name() const { return signature.function(); }
    Value operator()(BaseRobot& robot, ValueList positional = {}, const ValueMap& named = {}) const
    {
        // May change the positional values before they are bound, which is why they are taken by
        // value.
        if (complete)
            complete(positional, named);
        return run(robot, signature.bind(positional, named).get());
    }
};

namespace robot_methods {

template <auto METHOD>
struct Run;

template <class Robot, class Result, class Arguments, Result (Robot::*METHOD)(const Arguments&)>
struct Run<METHOD>
{
    using ArgumentsType = Arguments;
    static Value run(BaseRobot& robot, const void* arguments)
    {
        // Any robot can be passed in, so a web method called on a StaticRobot has to end here.
        auto* target = dynamic_cast<Robot*>(&robot);
        if (!target)
            throw TypeError("This is a method of " + type_name(typeid(Robot)) + ", not of " +
                            type_name(typeid(robot)) + ".");
        const auto& typed = *static_cast<const Arguments*>(arguments);
        if constexpr (std::is_void_v<Result>) {
            (target->*METHOD)(typed);
            return {};
        } else {
            Result result = (target->*METHOD)(typed);
            return codec<Result>().write(static_cast<const void*>(&result), {.objects = true});
        }
    }
};

template <auto METHOD>
RobotMethod describe(const char* name, const char* doc, bool is_property = false)
{
    using Arguments = typename Run<METHOD>::ArgumentsType;
    RobotMethod method{doc, Signature(name, Arguments::record_type(), {.shared_doc = argument_doc}),
                       is_property, &Run<METHOD>::run, nullptr};
    // Argument types without complete() keep the null pointer, and their calls go straight to
    // binding.
    if constexpr (requires { &Arguments::complete; })
        method.complete = &Arguments::complete;
    return method;
}

}

}
