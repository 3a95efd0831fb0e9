#pragma once

#include "python/border/bind.h"

namespace tarvik::python {

// One per folder of the runtime, in bind_<topic>.cpp; module.cpp calls them from the ground floor up.
void bind_base(py::module_& module);
void bind_constants(py::module_& module);
void bind_config(py::module_& module);
void bind_text(py::module_& module);
void bind_geometry(py::module_& module);
void bind_image(py::module_& module);
void bind_logging(py::module_& module);
void bind_steps(py::module_& module);
void bind_log_images(py::module_& module);
void bind_scoped_setting(py::module_& module);
void bind_run(py::module_& module);
void bind_metrics(py::module_& module);
void bind_report(py::module_& module);
void bind_http(py::module_& module);
void bind_cloud(py::module_& module);
void bind_search(py::module_& module);
void bind_device(py::module_& module);
void bind_runner(py::module_& module);
void bind_lookup(py::module_& module);
void bind_robot(py::module_& module);
void bind_robot_results(py::module_& module);

}
