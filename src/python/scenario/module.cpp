#include "bind.h"

PYBIND11_MODULE(_scenario, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of scenarios. Scripts import its names from tarvik.modules.";
    py::module_::import("tarvik._mail");
    py::module_::import("tarvik._notifier");
    bind_config_file(module);
    bind_services(module);
    bind_email_notifier(module);
    bind_scenario(module);
    document(module);
}
