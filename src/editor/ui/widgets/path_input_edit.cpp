#include "editor/ui/widgets/path_input_edit.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"

#include <QEvent>
#include <QHBoxLayout>

namespace tarvik::editor {

PathInputEdit::PathInputEdit(QWidget* parent) : QWidget(parent)
{
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(&file_input);
    layout->addWidget(&file_input_button);
    setFocusProxy(&file_input);
    file_input_button.setText("...");
    on(&file_input_button, &QAbstractButton::clicked, this, [this] {
        if (const QString path = ask_for_path(); !path.isEmpty())
            set_text(path);
    });
}

void PathInputEdit::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate_ui();
    QWidget::changeEvent(event);
}

FileInputEdit::FileInputEdit(QWidget* parent) : PathInputEdit(parent)
{
    retranslate_ui();
}

void FileInputEdit::set_default_text(const QString& text)
{
    default_text_ = text;
    retranslate_ui();
}

void FileInputEdit::retranslate_ui()
{
    file_input.setPlaceholderText(default_text_.isEmpty() ? T("FileInputEdit", "Select file")
                                                          : default_text_);
    file_input_button.setToolTip(T("FileInputEdit", "Navigate to file"));
}

QString FileInputEdit::ask_for_path()
{
#ifdef Q_OS_WIN
    constexpr const char* ANY_NAME = " (*.*)";
#else
    constexpr const char* ANY_NAME = " (*)"; // programs have no suffix here
#endif
    const auto file = questions().file_to_open(this, {.filter = T("FileInputEdit", "All Files") + ANY_NAME});
    return file ? QString::fromStdString(file->string()) : QString();
}

DirectoryInputEdit::DirectoryInputEdit(QWidget* parent) : PathInputEdit(parent)
{
    retranslate_ui();
}

void DirectoryInputEdit::retranslate_ui()
{
    file_input.setPlaceholderText(T("DirectoryInputEdit", "Select folder (optional)"));
    file_input_button.setToolTip(T("DirectoryInputEdit", "Browse for folder"));
}

QString DirectoryInputEdit::ask_for_path()
{
    const auto folder = questions().folder(
        this, {.title = T("DirectoryInputEdit", "Select folder"), .proposal = get_text().toStdString()});
    return folder ? QString::fromStdString(folder->string()) : QString();
}

}

#include "moc_path_input_edit.cpp"
