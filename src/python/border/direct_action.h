#pragma once

#include "python/border/operation.h"
#include "python/border/scripts.h"
#include "tarvik/actions/action.h"
#include "tarvik/robot/robots.h"

#include <memory>

namespace tarvik::python {

template <class Action>
struct DirectAction
{
    std::shared_ptr<const Action> action;
};

// The Python class of an action. Scripts make it with its arguments, which are checked at once, and call it
// as often as they like.
template <class Action>
py::class_<DirectAction<Action>> bind_action_class(py::module_& module, const char* doc)
{
    static const Signature signature(Action::record_type().name(), Action::record_type());
    py::class_<DirectAction<Action>> type(module, signature.function().c_str(), doc);
    type.def(py::init([](const py::args& positional, const py::kwargs& named) {
        auto action =
            std::static_pointer_cast<Action>(signature.bind(values_in(positional), values_in(named)));
        check_arguments(*action);
        return DirectAction<Action>{action};
    }));
    type.attr("__init__") = operation(type.attr("__init__"), signature, doc, "tarvik", type);
    return type;
}

// One that needs no robot: CSVLineReader("orders.csv", delimiter=";")()
template <class Action>
void bind_plain_action(py::module_& module, const char* doc)
{
    bind_action_class<Action>(module, doc).def("__call__", [](const DirectAction<Action>& self) {
        return without_lock([&] { return (*self.action)(); });
    });
}

// One that works with a robot's services, but not on its screen:
//
//   FetchEmailsAction(config=account, limit=10)(robot=robot)
//
template <class Action>
void bind_direct_action(py::module_& module, const char* doc)
{
    auto type = bind_action_class<Action>(module, doc);
    type.def(
        "__call__",
        [](const DirectAction<Action>& self, BaseRobot& robot) {
            return without_lock([&] { return (*self.action)(*robot.ser_fact()); });
        },
        py::arg("robot"));
    py::module_::import("tarvik.actions.base").attr("DirectRobotAction").attr("register")(type);
}

}
