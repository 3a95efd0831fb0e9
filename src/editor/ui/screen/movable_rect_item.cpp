/*
 * Draws the coloured box of a screen element and turns mouse drags into a new position or size.
 * Moving is left to Qt, which reports it through itemChange; resizing starts in a HandleItem,
 * whose mouse moves call pull on the box. Both ways end in AreaElementView::update_view, whereas
 * place sets the box from code and stays silent. The handles don't exist until the first hover, so
 * code that may run earlier has to cope with null entries.
 */
#include "editor/ui/screen/movable_rect_item.h"

#include "editor/ui/screen/screen_element_view.h"

#include <QGraphicsSceneMouseEvent>
#include <QPainter>

namespace tarvik::editor {

namespace {

constexpr int NORMAL_PEN_WIDTH = 1, SELECTED_PEN_WIDTH = 3;
constexpr double HANDLE_SIZE = 5, HANDLE_REACH = 6;
constexpr double SMALLEST = 1; // a box without an area means nothing

QRectF around_origin(double size)
{
    return {-size / 2, -size / 2, size, size};
}

// From the fixed corner, on the same side of it.
double far_enough(double place, double fixed)
{
    // With fixed at 10, a place of 9.5 becomes 9 and one of 10.2 becomes 11, so a side is at least
    // 1 long even while the corner is dragged across.
    return place < fixed ? std::min(place, fixed - SMALLEST) : std::max(place, fixed + SMALLEST);
}

}

QPen line_on_screen(const QPainter& painter, const QColor& color, int width, Qt::PenStyle style)
{
    // A cosmetic pen ignores the zoom but counts device pixels, hence the factor: width 1 at a
    // ratio of 2 is 2 device pixels.
    QPen line(color, width * painter.device()->devicePixelRatioF(), style, Qt::FlatCap, Qt::MiterJoin);
    line.setCosmetic(true);
    return line;
}

HandleItem::HandleItem(MovableRectItem& box, int corner)
    : QGraphicsEllipseItem(around_origin(HANDLE_SIZE), &box), box_(box), corner_(corner)
{
    setFlag(ItemIgnoresTransformations);
    setPen(QPen(Qt::black, 0.5));
    setBrush(Qt::white);
    setZValue(1);
    setAcceptHoverEvents(true);
}

QPainterPath HandleItem::shape() const
{
    QPainterPath path;
    path.addEllipse({}, HANDLE_REACH, HANDLE_REACH);
    return path;
}

QRectF HandleItem::boundingRect() const
{
    // Must enclose shape(), which reaches 6 to each side, or Qt could miss hits near its rim.
    return around_origin(2 * HANDLE_REACH);
}

void HandleItem::hoverEnterEvent(QGraphicsSceneHoverEvent* event)
{
    setBrush(Qt::red);
    QGraphicsEllipseItem::hoverEnterEvent(event);
}

void HandleItem::hoverLeaveEvent(QGraphicsSceneHoverEvent* event)
{
    setBrush(Qt::white);
    QGraphicsEllipseItem::hoverLeaveEvent(event);
}

void HandleItem::mousePressEvent(QGraphicsSceneMouseEvent* event)
{
    event->setAccepted(event->button() == Qt::LeftButton);
    // Keeps the corner from jumping to the mouse: gripped at (102, 49) with the handle at (100,
    // 50), the grip is (-2, 1), and a mouse at (110, 60) then pulls the corner to (108, 61).
    grip_ = pos() - box_.mapFromScene(event->scenePos());
}

void HandleItem::mouseMoveEvent(QGraphicsSceneMouseEvent* event)
{
    box_.pull(corner_, box_.mapFromScene(event->scenePos()) + grip_);
}

MovableRectItem::MovableRectItem(AreaElementView& element, const QColor& color)
    : QGraphicsRectItem(&element), element_(element), color_(color)
{
    setFlag(ItemIsMovable);
    setAcceptHoverEvents(true);
}

void MovableRectItem::paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*)
{
    painter->setPen(line_on_screen(*painter, color_, is_hovered_ ? SELECTED_PEN_WIDTH : NORMAL_PEN_WIDTH));
    painter->setBrush(brush());
    painter->drawRect(rect());
}

void MovableRectItem::place(const QRectF& box)
{
    setFlag(ItemSendsGeometryChanges, false); // only for what the mouse does
    // The rectangle starts at the item's origin again. After pull its corner may lie elsewhere,
    // which is why box() maps it to the parent.
    setRect({{}, box.size()});
    setPos(box.topLeft());
    setFlag(ItemSendsGeometryChanges);
    place_handles();
}

void MovableRectItem::place_handles()
{
    for (int corner = 0; const auto handle : handles_) {
        if (handle)
            handle->setPos(corner & 1 ? rect().right() : rect().left(),
                           corner & 2 ? rect().bottom() : rect().top());
        ++corner;
    }
}

void MovableRectItem::pull(int corner, const QPointF& place)
{
    // Read from the handle and not from rect(), because a corner dragged past the opposite one
    // swaps sides, and normalized() below forgets which handle is where.
    const QPointF fixed = handles_[corner ^ 3]->pos();
    const QPointF pulled(far_enough(place.x(), fixed.x()), far_enough(place.y(), fixed.y()));
    handles_[corner]->setPos(pulled);
    handles_[corner ^ 1]->setPos(fixed.x(), pulled.y());
    handles_[corner ^ 2]->setPos(pulled.x(), fixed.y());
    setRect(QRectF(fixed, pulled).normalized());
    element_.update_view();
}

void MovableRectItem::set_hovered(bool is_hovered)
{
    is_hovered_ = is_hovered;
    update();
    if (!handles_[0]) {
        for (int corner = 0; corner < 4; ++corner)
            handles_[corner] = new HandleItem(*this, corner);
        place_handles();
    }
    for (HandleItem* handle : handles_)
        handle->setVisible(is_hovered);
}

void MovableRectItem::hoverEnterEvent(QGraphicsSceneHoverEvent* event)
{
    set_hovered(true);
    QGraphicsRectItem::hoverEnterEvent(event);
}

void MovableRectItem::hoverLeaveEvent(QGraphicsSceneHoverEvent* event)
{
    set_hovered(false);
    QGraphicsRectItem::hoverLeaveEvent(event);
}

void MovableRectItem::mouseReleaseEvent(QGraphicsSceneMouseEvent* event)
{
    QGraphicsRectItem::mouseReleaseEvent(event);
    if (event->button() == Qt::LeftButton && event->modifiers() == Qt::ControlModifier)
        element_.toggle_reference();
}

QVariant MovableRectItem::itemChange(GraphicsItemChange change, const QVariant& value)
{
    if (change == ItemPositionHasChanged)
        element_.update_view();
    return QGraphicsRectItem::itemChange(change, value);
}

}
