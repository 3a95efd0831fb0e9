#pragma once

#include "editor/ui/look/theme.h"
#include "editor/ui/support/questions.h"
#include "support/waiting.h"

#include <QApplication>

#include <deque>

namespace tarvik::editor {

// Whether something comes true while the window goes on.
inline bool shows(const std::function<bool()>& condition)
{
    return comes_true([&] {
        QCoreApplication::processEvents();
        return condition();
    });
}

// Answers what the editor asks, in this order, and keeps the titles of the questions. Who isn't prepared for
// a question refuses.
class Answers final : public Questions
{
public:
    Answers() { set_questions(this); }
    ~Answers() override { set_questions(nullptr); }

    std::deque<QMessageBox::StandardButton> buttons;
    std::deque<QString> texts; // paths and passwords
    std::vector<std::string> asked;
    QString last_text; // of the latest question

    QMessageBox::StandardButton ask(QWidget*, const Question& question) override
    {
        asked.push_back(question.title.toStdString());
        last_text = question.text;
        return next(buttons).value_or(QMessageBox::Cancel);
    }
    std::optional<std::filesystem::path> file_to_open(QWidget*, const FileQuestion& question) override
    {
        return path(question);
    }
    std::optional<std::filesystem::path> file_to_save(QWidget*, const FileQuestion& question) override
    {
        return path(question);
    }
    std::optional<std::filesystem::path> folder(QWidget*, const FileQuestion& question) override
    {
        return path(question);
    }
    std::optional<QString> password(QWidget*, const QString& title, const QString&) override
    {
        asked.push_back(title.toStdString());
        return next(texts);
    }

private:
    template <class T>
    static std::optional<T> next(std::deque<T>& answers)
    {
        if (answers.empty())
            return {};
        T answer = answers.front();
        answers.pop_front();
        return answer;
    }
    std::optional<std::filesystem::path> path(const FileQuestion& question)
    {
        asked.push_back(question.title.toStdString());
        const auto text = next(texts);
        return text ? std::optional<std::filesystem::path>(text->toStdString()) : std::nullopt;
    }
};

// Puts a picture of the widget in both themes into the folder TARVIK_PICTURES, if there is one, for people to
// look at. TARVIK_LANGUAGE=de and QT_SCALE_FACTOR=2 show it in another way.
inline void take_picture(QWidget& widget, const QString& name)
{
    const QString folder = qEnvironmentVariable("TARVIK_PICTURES");
    if (folder.isEmpty())
        return;
    for (StyleTheme theme : {StyleTheme::DARK, StyleTheme::LIGHT}) {
        apply_color_scheme(theme);
        widget.show();
        QCoreApplication::processEvents();
        widget.grab().save(QString("%1/%2%3%4%5.png")
                               .arg(folder, name, qEnvironmentVariable("TARVIK_LANGUAGE"),
                                    qEnvironmentVariable("QT_SCALE_FACTOR"),
                                    theme == StyleTheme::DARK ? "-dark" : ""));
    }
}

}
