/*
 * Makes the robot's Python object with its first use; the function keeps the robot alive until
 * then.
 */
#include "editor/core/python/robots.h"

#include "editor/core/python/object.h"

namespace tarvik::editor {

PyRef python_robot(std::shared_ptr<DynamicRobot> robot)
{
    return reference_to([robot = std::move(robot)] { return py::cast(robot); });
}

}
