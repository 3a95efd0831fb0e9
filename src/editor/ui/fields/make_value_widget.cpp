#include "editor/ui/fields/make_value_widget.h"

#include "editor/core/values/lost_parameters.h"
#include "editor/ui/fields/field_widget.h"
#include "editor/ui/fields/group_widget.h"
#include "editor/ui/fields/lost_parameters_widget.h"
#include "editor/ui/fields/variants_widget.h"

namespace tarvik::editor {

IValueWidget* make_value_widget(const Parameter& parameter, ParameterWidgetContext& context, int level)
{
    if (!parameter.choices.empty())
        return new VariantsValueWidget(parameter, context, level);
    if (parameter.type == &values::lost_parameters())
        return new LostParametersWidget(parameter, context, level);
    if (parameter.type && !parameter.type->fields().empty())
        return new GroupWidget(parameter, context, level);
    return new FieldWidget(parameter, context, level);
}

}
