#pragma once

#include "editor/ui/widgets/python_highlighter.h"

#include <QPlainTextEdit>

namespace tarvik::editor {

// The text of a Python script, coloured, with the numbers of its lines.
class PythonCodeEditorTextEdit : public QPlainTextEdit
{
    Q_OBJECT

public:
    explicit PythonCodeEditorTextEdit(QWidget* parent = nullptr);

    void set_font_size(int points);
    void set_style(const CodeStyle& style);

protected:
    void resizeEvent(QResizeEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void make_room_for_numbers();
    void paint_numbers(QPaintEvent* event);
    void highlight_current_line();
    bool eventFilter(QObject* watched, QEvent* event) override;

    const CodeStyle* style_;
    PythonCodeSyntaxHighlight* highlighter_;
    QWidget* numbers_;
};

// Where users write a script, or load one.
class PythonCodeEditor : public QWidget
{
    Q_OBJECT

public:
    explicit PythonCodeEditor(QString default_script = {}, QWidget* parent = nullptr);

    QString get_text() const { return text_edit_->toPlainText(); }
    void set_text(const QString& text) { text_edit_->setPlainText(text); }

private:
    QLayout* create_toolbar();
    void load_file();

    const QString default_script_;
    PythonCodeEditorTextEdit* text_edit_;
};

}
