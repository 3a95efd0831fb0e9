#pragma once

#include "python/border/bind.h"

namespace tarvik::python {

void bind_config_file(py::module_& module);

}
