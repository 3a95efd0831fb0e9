/*
 * Places an element's box on the scene and keeps its model in step with it. The constructors read
 * the model and call place_box, which doesn't write to it; after a mouse change or a reset,
 * update_view sends the box back through the virtual update_model_box. The base class sets a new
 * rectangle there, ScreenElementView an offset. The reference colour follows the model's changed
 * signal, not the click.
 */
#include "editor/ui/screen/screen_element_view.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/screen/movable_rect_item.h"
#include "editor/ui/support/guarded.h"

#include <QMenu>
#include <QPainter>
#include <QTextDocument>

#include <cmath>

namespace tarvik::editor {

namespace {

constexpr double LARGE = 65536; // elements of this area and more lie below all others
const QColor REFERENCE(255, 0, 0, 50);

QColor color_of(const ScreenElementModel& model)
{
    // The model gives blue first, while QColor takes red first.
    const auto [blue, green, red] = model.color();
    return {red, green, blue};
}

QRectF original_box_of(const ScreenElementModel& model)
{
    return QRectF(0, 0, model.bound_box().width(), model.bound_box().height());
}

// "Button -> Save". What was read on the screen is no markup.
QString tooltip(const ScreenElementModel& model)
{
    QString label = QString::fromStdString(tarvik::enum_text(model.bound_box().label)).toLower();
    label[0] = label[0].toUpper();
    const QString address = QString::fromStdString(model.address());
    const QString text = address.isEmpty() ? label : label + " -> " + address;
    // Qt shows a tooltip that looks like markup as rich text, so such text is escaped to appear
    // literally. Other text stays as it is, since escapes would show in it.
    return Qt::mightBeRichText(text) ? text.toHtmlEscaped() : text;
}

// Halves go to the even neighbour.
QPoint rounded(const QPointF& point)
{
    return {static_cast<int>(std::lrint(point.x())), static_cast<int>(std::lrint(point.y()))};
}

}

AreaElementView::AreaElementView(Model model)
    : model_(std::move(model)), box_(new MovableRectItem(*this, color_of(*model_)))
{
    setPos(model_->bound_box().x_min, model_->bound_box().y_min);
    setFlag(ItemHasNoContents);
    setToolTip(tooltip(*model_));
    box_->setToolTip(toolTip());
    place_box(original_box_of(*model_));
    show_reference();
    on(model_.get(), &ScreenElementModel::changed, this, [this](const QString& what) {
        if (what == "reference")
            show_reference();
    });
}

AreaElementView* AreaElementView::of(const QGraphicsItem* item)
{
    const bool is_box = dynamic_cast<const MovableRectItem*>(item) || dynamic_cast<const HandleItem*>(item);
    // A handle's parent is the box and the box's parent is the element, so this relies on elements
    // being added to the scene without a parent. An element passed in itself gives null: its
    // bounds may be larger than its box.
    return is_box ? static_cast<AreaElementView*>(item->topLevelItem()->toGraphicsObject()) : nullptr;
}

void AreaElementView::toggle_reference()
{
    model_->set_reference(!model_->is_reference());
}

void AreaElementView::show_reference()
{
    box_->setBrush(model_->is_reference() ? QBrush(REFERENCE) : QBrush());
}

QRectF AreaElementView::boundingRect() const
{
    return box();
}

QRectF AreaElementView::box() const
{
    return box_->box();
}

void AreaElementView::place_box(const QRectF& box)
{
    prepareGeometryChange();
    box_->place(box);
    update_z_index();
}

void AreaElementView::update_view()
{
    prepareGeometryChange();
    const QRectF on_screen = mapRectToScene(box());
    // The model takes whole pixels of the scene: an element at (100, 200) whose box runs from (-5,
    // 0) to (45, 20) reports (95, 200) and (145, 220).
    update_model_box(rounded(on_screen.topLeft()), rounded(on_screen.bottomRight()));
    update_z_index();
}

// Small elements lie above the large ones around them, so that the mouse reaches them.
void AreaElementView::update_z_index()
{
    // A box of 200 by 50 gets 65536 - 10000 = 55536 and lies above one of 300 by 200, which gets
    // 5536.
    setZValue(std::max(LARGE - box().width() * box().height(), 0.0));
}

void AreaElementView::update_model_box(QPoint top_left, QPoint bottom_right)
{
    model_->set_rect(top_left.x(), top_left.y(), bottom_right.x(), bottom_right.y());
}

ScreenElementView::ScreenElementView(Model model)
    : AreaElementView(std::move(model)), original_box_(original_box_of(*this->model()))
{
    setFlag(ItemHasNoContents, false);
    const OffsetBox& offset = this->model()->offset_box();
    // An offset of -5 on the left and 10 on the right makes a box 40 wide run from -5 to 50.
    place_box(original_box_.adjusted(offset.left, offset.top, offset.right, offset.bottom));
}

void ScreenElementView::add_to_menu(QMenu& menu)
{
    if (model()->offset_box())
        on(menu.addAction(T("ScreenElementView", "Reset Offset")), &QAction::triggered, this,
           &ScreenElementView::reset_offset_box);
}

void ScreenElementView::reset_offset_box()
{
    place_box(original_box_);
    // place_box is silent, so this call is what tells the model of the reset.
    update_view();
}

void ScreenElementView::update_model_box(QPoint top_left, QPoint bottom_right)
{
    model()->set_offset_box(top_left.x(), top_left.y(), bottom_right.x(), bottom_right.y());
}

QRectF ScreenElementView::boundingRect() const
{
    // Covers the dashed outline and the lines to the box as well, since Qt expects an item to
    // paint within its bounds.
    return original_box_ | box();
}

void ScreenElementView::paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*)
{
    if (!model()->offset_box())
        return;
    const QRectF from = original_box_, to = box();
    painter->setPen(line_on_screen(*painter, color_of(*model()), 1, Qt::DashLine));
    painter->drawRect(from);
    painter->setPen(line_on_screen(*painter, Qt::black, 1, Qt::DotLine));
    painter->drawLines({{from.topLeft(), to.topLeft()},
                        {from.topRight(), to.topRight()},
                        {from.bottomLeft(), to.bottomLeft()},
                        {from.bottomRight(), to.bottomRight()}});
}

}

#include "moc_screen_element_view.cpp"
