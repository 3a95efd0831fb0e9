#pragma once

#include "editor/ui/fields/parameter_widget_context.h"
#include "editor/ui/fields/value_widget.h"

namespace tarvik::editor {

// The widget that edits the parameter: a choice among kinds of values, a form, or a single field. The level
// tells how deep it stands in others. Throws RuntimeError "Unknown type ...".
IValueWidget* make_value_widget(const Parameter& parameter, ParameterWidgetContext& context, int level = 0);

}
