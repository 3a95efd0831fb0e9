#include "bind.h"

PYBIND11_MODULE(_mail, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of mail. Scripts import its names from tarvik.actions.email.";
    py::module_::import("tarvik._core");
    bind_mail_records(module);
    bind_email_client(module);
    bind_mail_clients(module);
    bind_extractor(module);
    bind_mail_actions(module);
    document(module);
}
