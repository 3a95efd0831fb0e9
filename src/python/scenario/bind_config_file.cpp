#include "bind.h"

#include "tarvik/scenario/config_file.h"

namespace tarvik::python {

void bind_config_file(py::module_& module)
{
    module.def("resolve_config_path", &resolve_config_path, py::arg("file_dir"), py::arg("file_name"),
               "The path of a configuration file; TARVIK__CONFIG_FOLDER names the folder before `file_dir`.");
    module.def("parse_scenario_config", &parse_scenario_config, py::arg("yaml"), py::arg("file"));
    module.def("safe_attribute_name", &safe_attribute_name, py::arg("key"));
}

}
