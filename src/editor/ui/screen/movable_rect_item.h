#pragma once

#include <QGraphicsItem>
#include <QPen>

#include <array>

namespace tarvik::editor {

class AreaElementView;
class MovableRectItem;

// As thick at every zoom, and on every display.
QPen line_on_screen(const QPainter& painter, const QColor& color, int width,
                    Qt::PenStyle style = Qt::SolidLine);

// A corner of a box that the user pulls.
class HandleItem final : public QGraphicsEllipseItem
{
public:
    HandleItem(MovableRectItem& box, int corner);

    QPainterPath shape() const override; // larger than what is painted, so that it is easy to hit
    QRectF boundingRect() const override;

protected:
    void hoverEnterEvent(QGraphicsSceneHoverEvent* event) override;
    void hoverLeaveEvent(QGraphicsSceneHoverEvent* event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;

private:
    MovableRectItem& box_;
    const int corner_;
    QPointF grip_; // from the mouse to the middle
};

// A rectangle that the user moves, and resizes by its corners. It tells the element that it belongs to.
class MovableRectItem final : public QGraphicsRectItem
{
public:
    MovableRectItem(AreaElementView& element, const QColor& color);

    QRectF box() const { return mapRectToParent(rect()); }
    void place(const QRectF& box);

    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override;

protected:
    void hoverEnterEvent(QGraphicsSceneHoverEvent* event) override;
    void hoverLeaveEvent(QGraphicsSceneHoverEvent* event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent* event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant& value) override;

private:
    friend HandleItem;
    // Corners are numbered so that ^ 1 is the one beside it, ^ 2 the one above or below, ^ 3 the opposite
    // one.
    void pull(int corner, const QPointF& place);
    void place_handles();
    void set_hovered(bool is_hovered);

    AreaElementView& element_;
    const QColor color_;
    bool is_hovered_ = false;
    std::array<HandleItem*, 4> handles_{}; // made when the mouse first comes by, for there may be many boxes
};

}
