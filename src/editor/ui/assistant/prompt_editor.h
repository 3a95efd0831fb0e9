#pragma once

#include "ui_prompt_editor.h"

#include <QWidget>

namespace tarvik::editor {

// The text that the AI service works from, with its length.
class PromptEditor : public QWidget, public Ui_PromptEditor
{
    Q_OBJECT

public:
    static constexpr int MAX_PROMPT_CHARS = 60000;

    explicit PromptEditor(QWidget* parent = nullptr);

    void set_text(const QString& text) { edit->setPlainText(text); }
    QString text() const { return edit->toPlainText(); }

Q_SIGNALS:
    void textChanged();

private:
    void keep_limit();
};

}
