#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

struct SearchObjectChoices
{
    bool area = true;
    bool limited = false; // only texts, and what stands beside them
};

// The parameter that names an element of the screen: a text, a button, what stands below another element...
Parameter search_object_parameter(std::string name, std::string label, SearchObjectChoices choices = {});

bool is_search_object(const Parameter& parameter);

// The arguments of a class of the runtime, in their order, with the fields that hold them.
using SearchArguments = std::vector<std::pair<std::string, std::string>>;
const SearchArguments& search_arguments(std::string_view runtime_class);

namespace values {

// The value for a class of the runtime, such as "Text" or "OnTheRight".
const ValueType& search_object(std::string_view runtime_class);

}

}
