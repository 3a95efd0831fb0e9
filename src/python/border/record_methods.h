#pragma once

#include "tarvik/record/record.h"

#include <pybind11/pybind11.h>

namespace py = pybind11;

namespace tarvik::python {

constexpr const char* COMPILED_IN = "_compiled_in"; // where pickle finds the class: the name of its module

// What every record can do: model_validate, model_dump and their kin.
void add_record_methods(py::object type);

std::string field_doc(const Field& field);
std::string record_doc(const RecordType& type);

}
