#pragma once

#include <QGraphicsView>

// The robot's screen with the boxes of what was found on it.
class ScreenView : public QGraphicsView
{
    Q_OBJECT

public:
    explicit ScreenView(QWidget* parent = nullptr) : QGraphicsView(parent) {}
};
