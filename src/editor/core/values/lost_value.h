#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// Stands for a stored value that this version of the editor does not know: its class, or what it holds. It is
// written back as it was, and becomes what it was as soon as its parameter can read it again.
ParameterValue lost_value(const Value& stored, const StoredReader& reader);
bool is_lost(const ParameterValue& value);
bool has_lost(const ParameterValue& value); // itself or one of its fields
Value write_lost(const ParameterValue& value, StoredWriter& writer);
// Nothing when that would leave out a part of it.
std::optional<ParameterValue> read_again(const ParameterValue& lost, const ValueType& type);

namespace values {

const ValueType& lost();

}

}
