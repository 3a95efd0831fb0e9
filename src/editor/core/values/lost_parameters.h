#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor::values {

// The parameters of a block whose class is unknown; they stand in its fields.
const ValueType& lost_parameters();
ParameterValue lost_parameters(ParameterValues parameters);

}
