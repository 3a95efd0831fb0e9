#include "editor/ui/fields/control.h"

#include <QFontDatabase>
#include <QPlainTextEdit>

namespace tarvik::editor {

Control code_control(const Parameter&, ParameterWidgetContext&)
{
    auto* edit = new QPlainTextEdit;
    edit->setFont(QFont("Roboto Mono", 10));
    edit->setLineWrapMode(QPlainTextEdit::NoWrap);
    edit->setMinimumHeight(16 * edit->fontMetrics().lineSpacing());
    return {.widget = edit,
            .read = [=] { return edit->toPlainText().toStdString(); },
            .write = [=](const Value& value) { edit->setPlainText(QString::fromStdString(value.as_text())); },
            .is_large = true};
}

}
