#pragma once

#include "tarvik/record/value.h"

namespace tarvik {

// The JSON Schema of a record's JSON form, for those who ask others to write one.
Value json_schema(const RecordType& type);

}
