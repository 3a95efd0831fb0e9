#pragma once

#include <QObject>
#include <QPoint>

class QMouseEvent;

namespace tarvik::editor {

// Drags with one button of the mouse. Its owner offers it the mouse events, and passes on those that it
// doesn't take.
class MouseMovement : public QObject
{
    Q_OBJECT

public:
    explicit MouseMovement(Qt::MouseButton button = Qt::LeftButton) : button_(button) {}

    bool mouse_press(const QMouseEvent& event);
    bool mouse_move(const QMouseEvent& event);
    bool mouse_release(const QMouseEvent& event);

Q_SIGNALS:
    void position_changed(int dx, int dy); // since the last event
    void position_commit(int dx, int dy);  // since the button was pressed

private:
    const Qt::MouseButton button_;
    bool is_moving_ = false;
    QPoint begin_, last_;
};

}
