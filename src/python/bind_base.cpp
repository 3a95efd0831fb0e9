/*
 * Gives Python the Secret type and the runtime's sleep. A Secret is made from the str() of
 * whatever is passed and prints masked; its hash is halved to fit Python's signed hashes.
 */
#include "bind.h"

#include "tarvik/base/secret.h"
#include "tarvik/base/sleep.h"

#include <pybind11/operators.h>

namespace tarvik::python {

namespace {

// A script's own subclass shows its own name in the masked form.
std::string masked(py::object secret)
{
    return py::cast<std::string>(py::type::of(secret).attr("__name__")) + "('********')";
}

}

void bind_base(py::module_& module)
{
    py::class_<Secret>(module, "Secret",
                       "Text that shows up in no log, message or file. Only str(secret) gives it out.")
        .def(py::init([](py::object value) { return Secret(py::cast<std::string>(py::str(value))); }), py::arg("value"))
        .def("__repr__", masked)
        .def("__str__", [](const Secret& secret) { return secret.plain_text(); })
        .def("__bool__", [](const Secret& secret) { return static_cast<bool>(secret); })
        .def("__eq__", [](const Secret& secret, py::object other) {
            // The type is checked first, since the cast would throw for a foreign object.
            // Comparing with a plain string is therefore false, even for the same text.
            return py::isinstance<Secret>(other) && secret == py::cast<const Secret&>(other);
        })
        .def("__hash__", [](const Secret& secret) { return std::hash<Secret>()(secret) >> 1; });

    // Other Python threads run during the wait, as the interpreter's lock is released for it.
    module.def("tarvik_sleep", &tarvik_sleep, py::arg("seconds"), py::call_guard<py::gil_scoped_release>(),
               "Waits that many seconds, or less when the host interrupts it. Every wait of the runtime uses it.");
}

}
