#pragma once

#include "editor/core/values/parameter.h"

namespace tarvik::editor {

// Whether anything that can be set here, however deep, stands among the advanced options.
bool has_advanced_options(const Parameter& parameter);

}
