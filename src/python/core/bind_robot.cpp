/*
 * Exposes the robots, their services and the working areas to Python. The methods of the robot
 * classes, and the functions that make robots, come from the tables of robot_class and
 * robot_functions: each entry becomes a Python function that turns its arguments into ValueList
 * and ValueMap while it holds the interpreter's lock, and then runs the C++ call without it. Base
 * classes are bound before the classes that derive from them, as pybind11 demands. The execute
 * methods come last, because they extend records that were bound earlier and name ServiceFactory
 * in their signatures.
 */
#include "bind.h"
#include "python/border/operation.h"
#include "python/border/scripts.h"
#include "robot_arguments.h"
#include "script_run.h"

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/robot/active_elements.h"
#include "tarvik/robot/robot_factory.h"

namespace tarvik::python {

namespace {

// Puts every method of the table on the Python class. The functions made here refer to the entries
// of type.methods and do not copy them, so the table must stay in place for as long as Python can
// call the class.
void add_methods(py::object robot, const RobotClass& type)
{
    for (const RobotMethod& method : type.methods) {
        // Takes *args and **kwargs, because the real parameters are known only to the table and
        // not to the C++ compiler.
        py::cpp_function compiled([&method](const py::args& given, const py::kwargs& named) {
            // With *args pybind11 does not check self. Called through the class, as in
            // WebRobot.click(), the first argument may be absent or something else, and the script
            // then reads how to call the method.
            if (given.empty() || !py::isinstance<BaseRobot>(given[0]))
                throw TypeError(method.name() + "() is a method of robots: robot." + method.name() + "(...)");
            // A share of its own keeps the robot alive while the lock is given up and other
            // threads may drop their references.
            auto robot = py::cast<std::shared_ptr<BaseRobot>>(given[0]);
            // Argument 0 is the robot itself, so the values begin at 1. Both conversions read
            // Python objects and therefore happen before the lock is released.
            ValueList positional = values_in(given, 1);
            ValueMap by_name = values_in(named);
            return without_lock([&] { return method(*robot, positional, by_name); });
        });
        // The compiled function knows nothing but *args and **kwargs, so the signature, the text
        // and the module are handed on from the table.
        py::object written = operation(compiled, method.signature, method.doc, type.module, robot);
        // Python's own property takes the function as its getter. No setter is given, so scripts
        // can read the attribute but not assign to it.
        if (method.is_property)
            written = py::module_::import("builtins").attr("property")(written);
        robot.attr(method.name().c_str()) = written;
    }
}

// Binds one robot class. The name serves twice, as the name in Python and as the key for
// robot_class, so it must match an entry there. Base has to be bound already, or pybind11 throws
// while the module loads.
template <class Robot, class Base>
void bind_robot_class(py::module_& module, const char* name, const char* doc)
{
    // With none(false) a script that passes None gets a TypeError, and the constructor never sees
    // a null pointer.
    add_methods(py::class_<Robot, Base, std::shared_ptr<Robot>>(module, name, doc)
                    .def(py::init<std::shared_ptr<ServiceFactory>>(), py::arg("service_factory").none(false)),
                robot_class(name));
}

void bind_robots(py::module_& module)
{
    // Has no constructor for scripts: they receive a ServiceFactory and cannot make one.
    py::class_<ServiceFactory, std::shared_ptr<ServiceFactory>>(module, "ServiceFactory",
                                                                "The services of one robot, for its actions.")
        .def_property_readonly("robot_id", &ServiceFactory::robot_id)
        .def_property_readonly("global_context", &ServiceFactory::global_context)
        .def_property_readonly(
            "tarvik_config", [](const ServiceFactory& services) { return shared(services.tarvik_config()); })
        .def_property_readonly("metrics_storage", &ServiceFactory::metrics_storage)
        .def_property_readonly(
            "cloud_client",
            [](ServiceFactory& services) { return without_lock([&] { return services.cloud_client(); }); },
            "The cloud API, with the robot's account.")
        .def_property_readonly("is_closed", &ServiceFactory::is_closed)
        .def("close", &ServiceFactory::close, unlocked(), "Ends the programs that it started.");

    py::class_<BaseRobot, std::shared_ptr<BaseRobot>> base(
        module, "BaseRobot", "Looks at a screen, finds elements and checks them.");
    // All of start runs without the lock. That works because its body touches C++ values only:
    // pybind11 converts the arguments before the call and the result after it.
    base.def(py::init<std::shared_ptr<ServiceFactory>>(), py::arg("service_factory").none(false))
        .def(
            "start",
            [](std::shared_ptr<BaseRobot> robot, bool paused,
               const std::optional<std::filesystem::path>& logging_folder) {
                // Returns the same shared pointer, so Python gets the very robot that it called
                // and can write robot = WebRobot(services).start().
                robot->start(paused, logging_folder);
                return robot;
            },
            py::arg("paused") = false, py::arg("logging_folder") = py::none(), unlocked(),
            "Starts working. The functions that make robots do this.")
        .def("pause", &BaseRobot::pause, unlocked(), "A paused robot sees nothing and refuses to act.")
        .def("unpause", &BaseRobot::unpause, unlocked(), "Goes on after a pause.")
        .def("close", &BaseRobot::close, unlocked(),
             "Ends the robot. At the end of the run this happens by itself.")
        .def_property_readonly(
            "device_specs", [](const BaseRobot& robot) { return robot.device_specs(); },
            "What the robot works on.")
        .def_property_readonly("robot_id", &BaseRobot::robot_id, "The name of the robot in the log.")
        .def_property_readonly("ser_fact", &BaseRobot::ser_fact,
                               "The robot's services, for actions of other modules; not once it is closed.")
        .def("__repr__", &BaseRobot::text_form);
    // Added to the base class only; the other robots inherit these methods in Python.
    add_methods(base, robot_class("BaseRobot"));
    // Must stand before DesktopRobot, WebRobot and RDPRobot, which name it as their base.
    bind_robot_class<DynamicRobot, BaseRobot>(module, "DynamicRobot",
                                              "Works a live target with mouse and keyboard.");
    bind_robot_class<DesktopRobot, DynamicRobot>(module, "DesktopRobot",
                                                 "Works the desktop of this machine.");
    bind_robot_class<WebRobot, DynamicRobot>(module, "WebRobot", R"(Works a browser.

Other users of the machine reach neither the browser nor its driver. This needs Linux, and programs that take system
libraries as Debian's Chromium does. Whoever reaches a driver can read the open pages and start any program as you: give
a robot with another browser a machine or a container of its own.)");
    bind_robot_class<RDPRobot, DynamicRobot>(module, "RDPRobot", "Works a remote Windows machine.");
    bind_robot_class<StaticRobot, BaseRobot>(module, "StaticRobot",
                                             "Works with pictures that a script hands to it.");

    module.def(
        "process_many_list_return_value", &process_many_list_return_value, py::arg("boxes"),
        "The result of a search as robots give it: one box, a list, a list for each element, or None.");

    // Works as add_methods does, but for plain functions: there is no robot in front, so the
    // values begin at argument 0. Here too the entries are captured by reference and have to
    // outlive the module.
    for (const RobotFunction& function : robot_functions()) {
        py::cpp_function compiled([&function](const py::args& given, const py::kwargs& named) {
            ValueList positional = values_in(given);
            ValueMap by_name = values_in(named);
            return without_lock([&] { return function(positional, by_name); });
        });
        module.attr(function.signature.function().c_str()) =
            operation(compiled, function.signature, function.doc, "tarvik.core.robots.robot_factory");
    }
}

void bind_active_elements(py::module_& module)
{
    bind_records<Mask, MaskByDisplay, MaskWindowsTaskbar, WorkingArea, WorkingAreaByGrid,
                 WorkingAreaAsIntersection>(module);
    for (const RecordType* type :
         {&Mask::record_type(), &MaskByDisplay::record_type(), &MaskWindowsTaskbar::record_type(),
          &WorkingArea::record_type(), &WorkingAreaByGrid::record_type(),
          &WorkingAreaAsIntersection::record_type()}) {
        // Scripts may give every field by position, in the order in which the record type lists
        // them. Reordering the fields of a record therefore changes what such calls mean.
        std::vector<std::string> names;
        for (const Field& field : type->fields())
            names.push_back(field.name);
        set_positional(*type, names);
    }
    // In a with block, the working area stands behind `as`.
    py::class_<WorkingAreaContext, BaseContextSetter, std::shared_ptr<WorkingAreaContext>>(
        module, "WorkingAreaContext", "A working area that is in force until it is undone.")
        .def("__enter__", [](WorkingAreaContext& setting) {
            // Replaces the __enter__ of the base class. The area is read only after enter() has
            // run, and it is converted to Python once the lock is back.
            return without_lock([&] {
                setting.enter();
                return setting.working_area();
            });
        });
}

template <class... Element>
void bind_execute(py::module_& module)
{
    // The fold below calls this once for each type, and T follows from the RecordClass<T> that it
    // is given.
    auto execute = []<class T>(RecordClass<T> type) {
        type.def(
            "execute",
            [](T& element, const std::shared_ptr<ServiceFactory>& services) {
                return without_lock([&] { return element.execute(*services); });
            },
            py::arg("service_factory"), "What it covers on the robot's screen now. Changes nothing.");
    };
    (execute(RecordClass<Element>(module)), ...);
}

}

void bind_robot(py::module_& module)
{
    register_robot_arguments();
    bind_enumerations<ImplicitWait>(module);
    module.attr("IMPLICIT_WAIT") = py::cast(IMPLICIT_WAIT);
    bind_active_elements(module);
    bind_robots(module);
    py::class_<ScreenMask>(module, "ScreenMask", "A rectangle that the robot paints over its screen.")
        .def_readonly("box", &ScreenMask::box)
        .def_readonly("color", &ScreenMask::color)
        .def_readonly("group_name", &ScreenMask::group_name);
    // Stands behind bind_robots because execute takes a ServiceFactory: pybind11 writes a Python
    // name into a signature only for types that are bound by then.
    bind_execute<Mask, MaskByDisplay, MaskWindowsTaskbar, WorkingArea, WorkingAreaByGrid,
                 WorkingAreaAsIntersection>(module);
}

}
