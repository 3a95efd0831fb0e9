#include "editor/ui/fields/control.h"

#include <QPlainTextEdit>

namespace tarvik::editor {

// What the user asks of the AI. The earlier questions stay with it.
Control prompt_control(const Parameter&, ParameterWidgetContext&)
{
    auto* edit = new QPlainTextEdit;
    edit->setTabChangesFocus(true);
    auto shown = std::make_shared<Value>(ValueMap());
    return {.widget = edit,
            .read =
                [=] {
                    ValueMap prompt = shown->as_map();
                    prompt["prompt"] = edit->toPlainText().toStdString();
                    return prompt;
                },
            .write =
                [=](const Value& value) {
                    *shown = value;
                    edit->setPlainText(QString::fromStdString(value["prompt"].as_text()));
                },
            .is_large = true};
}

}
