#include "editor/ui/widgets/mouse_movement.h"

#include <QMouseEvent>

namespace tarvik::editor {

bool MouseMovement::mouse_press(const QMouseEvent& event)
{
    if (event.button() != button_)
        return false;
    is_moving_ = true;
    begin_ = last_ = event.position().toPoint();
    return true;
}

bool MouseMovement::mouse_move(const QMouseEvent& event)
{
    if (!is_moving_)
        return false;
    const QPoint way = event.position().toPoint() - last_;
    last_ = event.position().toPoint();
    Q_EMIT position_changed(way.x(), way.y());
    return true;
}

bool MouseMovement::mouse_release(const QMouseEvent& event)
{
    if (event.button() != button_ || !is_moving_)
        return false;
    is_moving_ = false;
    const QPoint way = event.position().toPoint() - begin_;
    Q_EMIT position_commit(way.x(), way.y());
    return true;
}

}

#include "moc_mouse_movement.cpp"
