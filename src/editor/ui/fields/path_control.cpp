#include "editor/core/texts/translation.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/text.h"

#include <QHBoxLayout>
#include <QLineEdit>
#include <QToolButton>

namespace tarvik::editor {

namespace {

QString filter(const Parameter& parameter)
{
    const Value& extensions = hint(parameter, "file_type");
    if (!extensions.is_list())
        return T("FileSelector", "All Files (*)");
    QStringList kinds;
    for (const Value& extension : extensions.as_list())
        kinds.append(fill(T("FileSelector", "{name} Files (*.{ext})"),
                          {{"name", ascii_upper(extension.as_text())}, {"ext", extension}}));
    return kinds.join(";;");
}

}

// A path with a button that looks for it: for a file, a new file or a folder, as the hints say.
Control path_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* widget = new QWidget;
    auto* line = new QLineEdit;
    auto* button = new QToolButton;
    line->setPlaceholderText(placeholder(parameter));
    button->setText("...");
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addWidget(line);
    layout->addWidget(button);
    widget->setFocusProxy(line);

    const bool is_folder = hint(parameter, "directory").truth(), is_new = hint(parameter, "save_as").truth();
    on(button, &QToolButton::clicked, widget, [=, filter = filter(parameter)] {
        const auto typed = std::filesystem::path(line->text().toStdString());
        const char* title = is_folder ? "Select Directory" : is_new ? "Save File" : "Open File";
        const FileQuestion question{
            .title = T("FileSelector", title), .proposal = typed.parent_path(), .filter = filter};
        const auto chosen = is_folder ? questions().folder(widget, question)
                            : is_new  ? questions().file_to_save(widget, question)
                                      : questions().file_to_open(widget, question);
        if (chosen)
            line->setText(QString::fromStdString(chosen->string()));
    });
    return {.widget = widget,
            .read = [=] { return line->text().toStdString(); },
            .write = [=](const Value& value) { line->setText(QString::fromStdString(value.as_text())); }};
}

// An address. Who leaves out the scheme gets it once the address is complete.
Control url_control(const Parameter&, ParameterWidgetContext&)
{
    auto* line = new QLineEdit;
    auto completing = std::make_shared<Background>(line);
    on(line, &QLineEdit::editingFinished, line, [=] {
        const QString typed = line->text();
        if (typed.isEmpty())
            return;
        completing->run(
            [url = typed.toStdString()] {
                return PyRef::imported("tarvik_editor.support", "convert_to_url").call({Value(url)}).text();
            },
            [=](const std::string& url) {
                if (line->text() == typed)
                    line->setText(QString::fromStdString(url));
            });
    });
    return {.widget = line,
            .read = [=] { return line->text().toStdString(); },
            .write = [=](const Value& value) { line->setText(QString::fromStdString(value.as_text())); }};
}

}
