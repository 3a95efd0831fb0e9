#pragma once

#include <QWidget>

// The blocks that the AI service made, before they are taken over.
class AIResultPreview : public QWidget
{
    Q_OBJECT

public:
    explicit AIResultPreview(QWidget* parent = nullptr) : QWidget(parent) {}
};
