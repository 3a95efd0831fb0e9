#pragma once

#include <QGraphicsView>

// A picture that the user may zoom.
class ResizableGraphicsView : public QGraphicsView
{
    Q_OBJECT

public:
    explicit ResizableGraphicsView(QWidget* parent = nullptr) : QGraphicsView(parent) {}
};
