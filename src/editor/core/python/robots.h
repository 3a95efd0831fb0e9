#pragma once

#include "editor/core/python/reference.h"
#include "tarvik/robot/robots.h"

#include <memory>

namespace tarvik::editor {

PyRef python_robot(std::shared_ptr<DynamicRobot> robot); // the same robot, as scripts see it

}
