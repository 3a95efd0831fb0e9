#pragma once

#include <QWidget>

// The text that the AI service works from, with its length.
class PromptEditor : public QWidget
{
    Q_OBJECT

public:
    explicit PromptEditor(QWidget* parent = nullptr) : QWidget(parent) {}
};
