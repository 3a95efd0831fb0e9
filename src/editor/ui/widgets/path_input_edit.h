#pragma once

#include <QLineEdit>
#include <QToolButton>

namespace tarvik::editor {

// A field for a path, with a button that looks for it. It takes what is typed as it is.
class PathInputEdit : public QWidget
{
    Q_OBJECT

public:
    QString get_text() const { return file_input.text(); }
    void set_text(const QString& text) { file_input.setText(text); }
    void clear() { file_input.clear(); }

protected:
    explicit PathInputEdit(QWidget* parent);
    void changeEvent(QEvent* event) override;

    virtual void retranslate_ui() = 0;
    virtual QString ask_for_path() = 0; // empty when the user changed their mind

    QLineEdit file_input;
    QToolButton file_input_button;
};

class FileInputEdit : public PathInputEdit
{
    Q_OBJECT

public:
    explicit FileInputEdit(QWidget* parent = nullptr);

    void set_default_text(const QString& text); // what holds while nothing is entered

private:
    void retranslate_ui() override;
    QString ask_for_path() override;

    QString default_text_;
};

class DirectoryInputEdit : public PathInputEdit
{
    Q_OBJECT

public:
    explicit DirectoryInputEdit(QWidget* parent = nullptr);

private:
    void retranslate_ui() override;
    QString ask_for_path() override;
};

}
