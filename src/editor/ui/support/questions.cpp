/*
 * Shows the editor's questions in Qt's modal dialogs and turns a dismissed one into an empty
 * optional or a refusing button. The free functions tell and file_to_write go through questions(),
 * which gives the object set by set_questions, or else one static instance. So a replacement also
 * answers what these two ask. file_to_write may put a second question after the file dialog, since
 * it changes the name that was chosen there.
 */
#include "editor/ui/support/questions.h"

#include "editor/core/texts/translation.h"

#include <QAbstractButton>
#include <QFileDialog>
#include <QInputDialog>
#include <QPushButton>

namespace tarvik::editor {

namespace {

// Not owned: it must live until set_questions gets null or another object.
Questions* replacement = nullptr;

QString text_of(const std::filesystem::path& path)
{
    return QString::fromStdString(path.string());
}

// An empty string is how Qt's file dialogs tell that the user cancelled.
std::optional<std::filesystem::path> chosen(const QString& path)
{
    if (path.isEmpty())
        return {};
    return path.toStdString();
}

}

QMessageBox::StandardButton Questions::ask(QWidget* parent, const Question& question)
{
    QMessageBox box(question.icon, question.title, question.text, question.buttons, parent);
    box.setTextFormat(Qt::PlainText);
    box.setDefaultButton(question.preferred);
    // A button named in these maps must be among question.buttons, since the box returns null for
    // one that it lacks.
    for (const auto& [button, tool_tip] : question.tool_tips)
        box.button(button)->setToolTip(tool_tip);
    for (const auto& [button, label] : question.labels)
        box.button(button)->setText(label);
    if (question.can_wait) {
        // The box needs a button that it can report for Escape, so one is added and kept out of
        // sight.
        QPushButton* escape = box.addButton(QMessageBox::Cancel);
        escape->hide();
        box.setEscapeButton(escape);
    }
    return static_cast<QMessageBox::StandardButton>(box.exec());
}

std::optional<std::filesystem::path> Questions::file_to_open(QWidget* parent, const FileQuestion& question)
{
    return chosen(
        QFileDialog::getOpenFileName(parent, question.title, text_of(question.proposal), question.filter));
}

std::optional<std::filesystem::path> Questions::file_to_save(QWidget* parent, const FileQuestion& question)
{
    QFileDialog dialog(parent, question.title, {}, question.filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(question.suffix);
    // A proposal that doesn't exist counts as a file: its folder is opened and its name filled in.
    if (is_directory(question.proposal))
        dialog.setDirectory(text_of(question.proposal));
    else {
        dialog.setDirectory(text_of(question.proposal.parent_path()));
        dialog.selectFile(text_of(question.proposal));
    }
    if (!dialog.exec() || dialog.selectedFiles().isEmpty())
        return {};
    return chosen(dialog.selectedFiles().first());
}

std::optional<std::filesystem::path> Questions::folder(QWidget* parent, const FileQuestion& question)
{
    return chosen(QFileDialog::getExistingDirectory(parent, question.title, text_of(question.proposal)));
}

std::optional<QString> Questions::password(QWidget* parent, const QString& title, const QString& label)
{
    bool is_given = false;
    const QString text = QInputDialog::getText(parent, title, label, QLineEdit::Password, {}, &is_given);
    // The flag tells an empty password that was confirmed from a cancelled dialog.
    return is_given ? std::optional(text) : std::nullopt;
}

Questions& questions()
{
    static Questions usual;
    return replacement ? *replacement : usual;
}

void set_questions(Questions* others)
{
    replacement = others;
}

void tell(QWidget* parent, const QString& title, const QString& text, QMessageBox::Icon icon)
{
    questions().ask(parent, {.title = title, .text = text, .buttons = QMessageBox::Ok, .icon = icon});
}

std::optional<std::filesystem::path> file_to_write(QWidget* parent, const FileQuestion& question)
{
    const auto chosen = questions().file_to_save(parent, question);
    if (!chosen)
        return {};
    const auto file = std::filesystem::path(*chosen).replace_extension(question.suffix.toStdString());
    const QString text = T("VaultDialog", "The file '{}' already exists. Do you want to overwrite it?");
    // With the suffix "json", a typed "plan.txt" becomes "plan.json", which the dialog never asked
    // about, so an existing one is asked for here. A typed "plan.json" stays the same and isn't
    // asked for twice.
    if (file != *chosen && exists(file) &&
        questions().ask(parent, {.title = T("VaultDialog", "Confirm Overwrite"),
                                 .text = fill(text, {file.string()}),
                                 .preferred = QMessageBox::No}) != QMessageBox::Yes)
        return {};
    return file;
}

}
