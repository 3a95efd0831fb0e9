#pragma once

#include "editor/core/values/parameter_value.h"
#include "tarvik/constants/ui.h"
#include "tarvik/search/positional.h"

namespace tarvik::editor {

// The value for a search object of the runtime, such as that of an element picked on the screen. Arguments
// that the value has no field for get lost. Throws KeyError for a class that has no value.
ParameterValue wrap_search_object(const SearchTarget& object);

// The same for one option of such an object, and the field that holds it.
ParameterValue wrap_option(const std::string& text);
ParameterValue wrap_option(int number);
ParameterValue wrap_option(double number);
ParameterValue wrap_option(bool is_on);
ParameterValue wrap_option(std::optional<int> number);
ParameterValue wrap_option(std::optional<bool> is_on);
ParameterValue wrap_option(FindMethod methods);
ParameterValue wrap_option(TableAnchor anchor);
ParameterValue wrap_option(const SearchTarget& object);
std::string field_of(std::string_view option);

}
