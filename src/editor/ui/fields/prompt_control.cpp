/*
 * Builds the control for writing a prompt: one widget gets the cloud client, the robot type, the
 * variables, the image and the action model, and two closures over it read and write the value.
 */
#include "editor/ui/assistant/ai_prompt_widget.h"
#include "editor/ui/fields/control.h"

namespace tarvik::editor {

Control prompt_control(const Parameter&, ParameterWidgetContext& context)
{
    // A context without variables gives the prompt an empty PyRef.
    auto* prompt = new AIPromptWidget(context.cloud_client,
                                      {.robot_type = context.robot_type,
                                       .variables = context.variables.value_or(PyRef()),
                                       .screen = context.image},
                                      context.action_model);
    prompt->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    return {.widget = prompt,
            .read = [=] { return prompt->get_edit_value(); },
            .write = [=](const Value& value) { prompt->set_edit_value(value); },
            .is_large = true};
}

}
