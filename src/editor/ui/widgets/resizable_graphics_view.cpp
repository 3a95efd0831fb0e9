#include "editor/ui/widgets/resizable_graphics_view.h"

#include "editor/ui/support/guarded.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

namespace tarvik::editor {

namespace {

constexpr double STEP = 1.1;
constexpr int FURTHEST = 60;        // steps, beyond which nobody sees anything
constexpr int SMALLEST = 10;        // px; a view that is not laid out yet
constexpr double FITTED_PART = .95; // of the view

}

ResizableGraphicsView::ResizableGraphicsView(QWidget* parent) : QGraphicsView(parent)
{
    setTransformationAnchor(AnchorUnderMouse);
    setResizeAnchor(AnchorUnderMouse);
    for (const MouseMovement* drag : {&middle_drag_, &alt_drag_})
        on(drag, &MouseMovement::position_changed, this, [this](int dx, int dy) {
            horizontalScrollBar()->setValue(horizontalScrollBar()->value() - dx);
            verticalScrollBar()->setValue(verticalScrollBar()->value() - dy);
        });
}

void ResizableGraphicsView::set_scale_exponent(int exponent)
{
    exponent_ = std::clamp(exponent, -FURTHEST, FURTHEST);
    const QPointF middle = mapToScene(viewport()->rect().center());
    const double scale = std::pow(STEP, exponent_);
    setTransform(QTransform::fromScale(scale, scale));
    centerOn(middle);
}

void ResizableGraphicsView::reset_scale()
{
    if (exponent_ != 0)
        set_scale_exponent(0);
}

void ResizableGraphicsView::fit_scene_in_view(bool allow_upscale)
{
    if (!scene() || viewport()->width() <= SMALLEST || viewport()->height() <= SMALLEST)
        return;
    QRectF shown = scene()->itemsBoundingRect();
    if (shown.isEmpty())
        shown = sceneRect();
    if (shown.isEmpty())
        return;
    const double ratio =
        FITTED_PART * std::min(viewport()->width() / shown.width(), viewport()->height() / shown.height());
    if (ratio >= 1 && !allow_upscale)
        reset_scale();
    else
        set_scale_exponent(static_cast<int>(std::floor(std::log(ratio) / std::log(STEP))));
    centerOn(shown.center());
}

void ResizableGraphicsView::wheelEvent(QWheelEvent* event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        return QGraphicsView::wheelEvent(event);
    event->angleDelta().y() > 0 ? zoom_in() : zoom_out();
    event->accept();
}

void ResizableGraphicsView::mousePressEvent(QMouseEvent* event)
{
    const bool with_alt = event->modifiers().testFlag(Qt::AltModifier);
    if (!middle_drag_.mouse_press(*event) && !(with_alt && alt_drag_.mouse_press(*event)))
        return QGraphicsView::mousePressEvent(event);
    viewport()->setCursor(Qt::ClosedHandCursor);
    event->accept();
}

void ResizableGraphicsView::mouseMoveEvent(QMouseEvent* event)
{
    if (!middle_drag_.mouse_move(*event) && !alt_drag_.mouse_move(*event))
        return QGraphicsView::mouseMoveEvent(event);
    event->accept();
}

void ResizableGraphicsView::mouseReleaseEvent(QMouseEvent* event)
{
    if (!middle_drag_.mouse_release(*event) && !alt_drag_.mouse_release(*event))
        return QGraphicsView::mouseReleaseEvent(event);
    viewport()->unsetCursor();
    event->accept();
}

}

#include "moc_resizable_graphics_view.cpp"
