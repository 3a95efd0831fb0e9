#pragma once

#include "editor/core/values/parameter_value.h"

// Values with rows that the user adds.
namespace tarvik::editor {

// Names, each with what to look for.
struct SearchObjectKeyword
{
    std::vector<std::pair<std::string, ParameterValue>> rows;
    bool operator==(const SearchObjectKeyword&) const = default;
};

Value search_table(const SearchObjectKeyword& table);
const SearchObjectKeyword* search_table_in(const Value& value); // null where it holds something else

namespace values {

const ValueType& search_table();
const ValueType& text_table(); // rows of texts: a list of lists

}

}
