#pragma once

#include "python/border/bind.h"

namespace tarvik::python {

void bind_config_file(py::module_& module);
void bind_services(py::module_& module);
void bind_scenario(py::module_& module);

// The part of a configuration that describes services. The rest is the script's own, and may hold anything.
ValueMap service_sections(const py::dict& data);

}
