#pragma once

#include "editor/core/stored/class_key.h"

namespace tarvik::editor {

// Where a class stands today that older files know under another name; other names stay as they are.
ClassKey today(const ClassKey& key);

}
