#include "editor/core/assistant/description.h"

namespace tarvik::editor {

TARVIK_PLAIN_RECORD(ActionDescription, high, low)

}
