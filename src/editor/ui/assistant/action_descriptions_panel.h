#pragma once

#include <QWidget>

// What the AI service knows of the selected block.
class ActionDescriptionsPanel : public QWidget
{
    Q_OBJECT

public:
    explicit ActionDescriptionsPanel(QWidget* parent = nullptr) : QWidget(parent) {}
};
