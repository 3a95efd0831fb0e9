#pragma once

#include "python/mail/bind.h"

namespace tarvik::python {

void bind_config_file(py::module_& module);
void bind_services(py::module_& module);
void bind_email_notifier(py::module_& module);
void bind_scenario(py::module_& module);

// The part of a configuration that describes services. The rest is the script's own, and may hold anything.
ValueMap service_sections(const py::dict& data);

mail::Conditions
conditions_in(const std::optional<py::iterable>& given); // compiled ones, and those of scripts

}
