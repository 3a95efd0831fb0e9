/*
 * Shows the scene at a zoom held as a whole step on an exponential scale, and scrolls it by
 * dragging. While is_fitted_ is set, a new screen size or a resize fits the screen again; zooming
 * by hand clears it, and fit_to_view or an empty scene rectangle sets it. Mouse events go to
 * mouse_movement_ first and reach the scene's items if it doesn't take them.
 */
#include "editor/ui/screen/screen_view.h"

#include "editor/ui/screen/screen_scene.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/errors.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <cmath>

namespace tarvik::editor {

namespace {

constexpr int STEPS_PER_E = 10, FURTHEST = 50;

double calculate_zoom(int step)
{
    // Ten steps multiply the scale by e, one step by about 1.105. The limits of 50 steps either
    // way give about 0.0067 and 148.
    return std::exp(static_cast<double>(step) / STEPS_PER_E);
}

int calculate_factor(double scale) // the largest that doesn't exceed the scale
{
    return static_cast<int>(std::floor(STEPS_PER_E * std::log(scale)));
}

}

ScreenView::ScreenView(QWidget* parent) : QGraphicsView(parent)
{
    setTransformationAnchor(AnchorUnderMouse);
    setFrameShape(NoFrame);
    viewport()->setBackgroundRole(QPalette::Window); // so that the edges of the screen are seen
    on(&mouse_movement_, &MouseMovement::position_changed, this, [this](int dx, int dy) {
        // Scrolling against the movement makes the screen follow the mouse.
        horizontalScrollBar()->setValue(horizontalScrollBar()->value() - dx);
        verticalScrollBar()->setValue(verticalScrollBar()->value() - dy);
    });
}

void ScreenView::set_scene(ScreenViewScene* scene)
{
    if (QGraphicsScene* former = QGraphicsView::scene())
        former->disconnect(this);
    setScene(scene);
    if (scene)
        on(scene, &QGraphicsScene::sceneRectChanged, this, [this](const QRectF& screen) {
            is_fitted_ |= screen.isEmpty(); // the next robot's screen is a new one
            if (is_fitted_)
                fit_to_view();
        });
}

ScreenViewScene& ScreenView::scene() const
{
    auto* scene = qobject_cast<ScreenViewScene*>(QGraphicsView::scene());
    // Code that may run without a scene must test QGraphicsView::scene() first, as resizeEvent
    // does.
    if (!scene)
        throw RuntimeError("Scene is not set");
    return *scene;
}

void ScreenView::zoom_in(int speed)
{
    is_fitted_ = false;
    set_zoom(zoom_factor_ + speed);
}

void ScreenView::set_zoom(int step)
{
    zoom_factor_ = std::clamp(step, -FURTHEST, FURTHEST);
    const double scale = calculate_zoom(zoom_factor_);
    // Replaces the former transform instead of multiplying it, so rounding errors don't add up.
    setTransform(QTransform::fromScale(scale, scale));
}

void ScreenView::fit_to_view()
{
    is_fitted_ = true;
    const QRectF screen = scene().sceneRect();
    // A screen of 1000 by 2000 in a view of 500 by 600 allows 0.3; 10 * ln 0.3 is about -12.04, so
    // step -13 is taken, a scale of about 0.27. The test prevents a division by zero; is_fitted_
    // stays set, so a later size change tries again.
    if (!screen.isEmpty() && !size().isEmpty())
        set_zoom(calculate_factor(std::min(width() / screen.width(), height() / screen.height())));
}

void ScreenView::add_area_box_to_center()
{
    scene().add_area_box(mapToScene(viewport()->rect().center()));
}

void ScreenView::show_hidden_boxes()
{
    scene().show_all();
}

void ScreenView::mousePressEvent(QMouseEvent* event)
{
    if (mouse_movement_.mouse_press(*event))
        viewport()->setCursor(Qt::ClosedHandCursor);
    else
        QGraphicsView::mousePressEvent(event);
}

void ScreenView::mouseMoveEvent(QMouseEvent* event)
{
    if (!mouse_movement_.mouse_move(*event))
        QGraphicsView::mouseMoveEvent(event);
}

void ScreenView::mouseReleaseEvent(QMouseEvent* event)
{
    if (mouse_movement_.mouse_release(*event))
        viewport()->unsetCursor();
    else
        QGraphicsView::mouseReleaseEvent(event);
}

void ScreenView::resizeEvent(QResizeEvent* event)
{
    QGraphicsView::resizeEvent(event);
    if (is_fitted_ && QGraphicsView::scene())
        fit_to_view();
}

}

#include "moc_screen_view.cpp"
