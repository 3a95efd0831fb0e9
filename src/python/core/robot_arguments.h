#pragma once

namespace tarvik::python {

// How scripts write what a robot takes and gives: search objects, keys, exceptions, functions, settings...
void register_robot_arguments();

}
