#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/workflow/run_notification.h"
#include "tarvik/workflow/secret_variable.h"

PYBIND11_MODULE(_workflow, module)
{
    using namespace tarvik;
    using namespace tarvik::python;

    module.doc() = "The compiled half of what runs under an orchestrator. Scripts import its names from "
                   "tarvik.modules.prefect.";
    py::module_::import("tarvik._core");
    module.attr("SECRET_VARIABLE_PREFIX") = SECRET_VARIABLE_PREFIX;
    module.def("generate_hmac", &generate_hmac, py::arg("message"), py::arg("secret_key"));
    module.def("send_run_notification", &send_run_notification, py::arg("url_path"), py::arg("secret_key"),
               py::arg("flow_run_id"), py::arg("is_successful"), unlocked());
    module.def("decrypt_variable", &decrypt_variable, py::arg("name"), py::arg("value"));
    document(module);
}
