#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/passwords/credential_store.h"

PYBIND11_MODULE(_passwords, module)
{
    using namespace tarvik;
    using namespace tarvik::python;

    module.doc() = "The desktop's store of passwords, for tarvik.modules.secrets.";
    module.def(
        "get_password",
        [](const std::string& service, const std::string& account) {
            return desktop_credential_store()->get(service, account);
        },
        py::arg("service"), py::arg("account"), unlocked(), "The text, or None.");
    module.def(
        "find_password", [](const std::string& account) { return desktop_credential_store()->find(account); },
        py::arg("account"), unlocked(), "The same, for an account that only one service has.");
    document(module);
}
