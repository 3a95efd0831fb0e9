#include "editor/core/python/robots.h"

#include "editor/core/python/object.h"

namespace tarvik::editor {

PyRef python_robot(std::shared_ptr<DynamicRobot> robot)
{
    return python::in_script([&] { return reference(py::cast(std::move(robot))); });
}

}
