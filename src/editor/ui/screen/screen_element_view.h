#pragma once

#include "editor/core/screen/screen_models.h"

#include <QGraphicsObject>

class QMenu;

namespace tarvik::editor {

class MovableRectItem;

// A box that the user drew on the robot's screen, or, in the class below, an element that was found there.
// What the mouse does to it goes into its model at once.
class AreaElementView : public QGraphicsObject
{
    Q_OBJECT

public:
    using Model = ScreenElementListModel::Element;

    explicit AreaElementView(Model model);

    // The element whose box it is, or is a part of; null for anything else on the screen.
    static AreaElementView* of(const QGraphicsItem* item);

    const Model& model() const { return model_; }
    void toggle_reference();
    virtual void add_to_menu(QMenu&) {} // what only this kind of element can do

    QRectF boundingRect() const override;
    void paint(QPainter*, const QStyleOptionGraphicsItem*, QWidget*) override {}

protected:
    QRectF box() const; // from the corner of the element
    void place_box(const QRectF& box);
    void update_view(); // after the box was changed

private:
    friend MovableRectItem;
    void show_reference();
    void update_z_index();
    virtual void update_model_box(QPoint top_left, QPoint bottom_right);

    const Model model_;
    MovableRectItem* const box_;
};

// A found element stays where it is. Its box begins there, and tells by how much a block shall reach beyond
// it.
class ScreenElementView final : public AreaElementView
{
    Q_OBJECT

public:
    explicit ScreenElementView(Model model);

    void add_to_menu(QMenu& menu) override;
    void reset_offset_box();

    QRectF boundingRect() const override;
    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override;

private:
    void update_model_box(QPoint top_left, QPoint bottom_right) override;

    const QRectF original_box_;
};

}
