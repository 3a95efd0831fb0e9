#include "bind.h"

PYBIND11_MODULE(_scenario, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of scenarios. Scripts import its names from tarvik.modules.";
    bind_config_file(module);
    document(module);
}
