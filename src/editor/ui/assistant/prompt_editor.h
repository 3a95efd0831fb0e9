#pragma once

#include "ui_prompt_editor.h"

#include <QWidget>

// The text that the AI service works from, with its length.
class PromptEditor : public QWidget, public Ui_PromptEditor
{
    Q_OBJECT

public:
    explicit PromptEditor(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
