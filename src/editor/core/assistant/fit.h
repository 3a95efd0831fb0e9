#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// The value for a parameter that comes closest to what the AI service wrote; nothing when none fits.
std::optional<ParameterValue> fit(const Value& value, const Parameter& parameter);

}
