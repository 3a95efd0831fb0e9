#pragma once

#include <QString>

namespace tarvik::editor {

// Whether a script could use it as a name: ASCII letters, digits and underscores, and no word of the
// language.
bool is_variable_name(const QString& name);

}
