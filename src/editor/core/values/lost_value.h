#pragma once

#include "editor/core/values/parameter_value.h"

namespace tarvik::editor {

// Stands for a stored value whose class this version of the editor does not know. It is written back as it
// was, and becomes what it was as soon as its parameter can read it again.
ParameterValue lost_value(const Value& stored, const StoredReader& reader);
bool is_lost(const ParameterValue& value);
Value write_lost(const ParameterValue& value, StoredWriter& writer);
std::optional<ParameterValue> read_again(const ParameterValue& lost, const ValueType& type);

namespace values {

const ValueType& lost();

}

}
