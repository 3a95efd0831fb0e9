#pragma once

#include "editor/ui/widgets/mouse_movement.h"

#include <QGraphicsView>

namespace tarvik::editor {

// A picture or a diagram that the user zooms in steps, with Ctrl and the wheel too, and drags with the middle
// button or with Alt. What is in the middle stays there.
class ResizableGraphicsView : public QGraphicsView
{
    Q_OBJECT

public:
    explicit ResizableGraphicsView(QWidget* parent = nullptr);

    int scale_exponent() const { return exponent_; } // 0 = 100 %
    void set_scale_exponent(int exponent);

    void zoom_in() { set_scale_exponent(exponent_ + 1); }
    void zoom_out() { set_scale_exponent(exponent_ - 1); }
    void reset_scale();
    void fit_scene_in_view(bool allow_upscale = true);

protected:
    void wheelEvent(QWheelEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    int exponent_ = 0;
    MouseMovement middle_drag_{Qt::MiddleButton}, alt_drag_{Qt::LeftButton};
};

}
