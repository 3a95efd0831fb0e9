#pragma once

#include <QMessageBox>

#include <filesystem>
#include <map>
#include <optional>

// Whatever the editor asks its user goes through here, so that tests can answer.
namespace tarvik::editor {

struct Question
{
    QString title, text; // shown as plain text
    QMessageBox::StandardButtons buttons = QMessageBox::Yes | QMessageBox::No;
    QMessageBox::StandardButton preferred = QMessageBox::NoButton;
    std::map<QMessageBox::StandardButton, QString> tool_tips = {}, labels = {}; // else the usual words
    QMessageBox::Icon icon = QMessageBox::Question;
    bool can_wait = false; // Escape and a closed window decide nothing: they count as Cancel
};

struct FileQuestion
{
    QString title;
    std::filesystem::path proposal; // a folder to begin in, or a file
    QString filter;                 // "Project files (*.json)"
    QString suffix = {};            // for a name without one
};

class Questions
{
public:
    virtual ~Questions() = default;

    // Escape and a closed window count as the refusing button, unless the question can wait.
    virtual QMessageBox::StandardButton ask(QWidget* parent, const Question& question);
    virtual std::optional<std::filesystem::path> file_to_open(QWidget* parent, const FileQuestion& question);
    virtual std::optional<std::filesystem::path> file_to_save(QWidget* parent, const FileQuestion& question);
    virtual std::optional<std::filesystem::path> folder(QWidget* parent, const FileQuestion& question);
    virtual std::optional<QString> password(QWidget* parent, const QString& title, const QString& label);
};

Questions& questions();
void set_questions(Questions* others); // null: the usual ones again

void tell(QWidget* parent, const QString& title, const QString& text, QMessageBox::Icon icon);

// For what is always written with the ending `suffix`, whatever was typed. The file dialog only asks whether
// the file that it names may be replaced; this asks for the one with the other ending too.
std::optional<std::filesystem::path> file_to_write(QWidget* parent, const FileQuestion& question);

}
