#pragma once

#include "editor/core/values/parameter_value.h"
#include "tarvik/record/enumeration.h"

// Values that are one of a few, or several of them together.
namespace tarvik::editor {

#define EDITOR_SCROLL_DIRECTIONS(X) X(UP, "up") X(DOWN, "down")
TARVIK_ENUMERATION(ScrollDirection, EDITOR_SCROLL_DIRECTIONS)

#define EDITOR_GET_RESULTS(X) X(TEXT, "text") X(REGEX, "regex") X(IS_VISIBLE, "is_visible") X(RAW, "raw")
TARVIK_ENUMERATION(GetCommandResult, EDITOR_GET_RESULTS)

namespace values {

// Members of the runtime's enumerations; files hold their names.
const ValueType& find_method();
const ValueType& keys();
const ValueType& table_anchor();
const ValueType& scroll_option();

// A member of one of the editor's own enumerations; files hold its value.
template <Enumeration E>
const ValueType& choice();

}

// The member that is chosen.
template <Enumeration E>
E chosen(const ParameterValue& value)
{
    return enum_from<E>(value.value());
}

}
