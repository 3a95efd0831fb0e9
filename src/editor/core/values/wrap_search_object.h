#pragma once

#include "editor/core/values/parameter_value.h"
#include "tarvik/search/search_object.h"

namespace tarvik::editor {

// The value for a search object of the runtime, such as that of an element picked on the screen. Arguments
// that the value has no field for get lost. Throws KeyError for a class that has no value.
ParameterValue wrap_search_object(const SearchTarget& object);

}
