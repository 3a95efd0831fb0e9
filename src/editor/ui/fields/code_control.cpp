/*
 * Wraps a Python editor as a large control, whose text is read and written whole; the parameter's
 * default text, or an empty one, goes to the editor's constructor.
 */
#include "editor/ui/fields/control.h"
#include "editor/ui/widgets/python_code_editor.h"

namespace tarvik::editor {

Control code_control(const Parameter& parameter, ParameterWidgetContext&)
{
    const Value usual = parameter.default_value.value_or("");
    auto* editor = new PythonCodeEditor(QString::fromStdString(usual.as_text()));
    return {.widget = editor,
            .read = [=] { return editor->get_text().toStdString(); },
            .write = [=](const Value& value) { editor->set_text(QString::fromStdString(value.as_text())); },
            .is_large = true};
}

}
