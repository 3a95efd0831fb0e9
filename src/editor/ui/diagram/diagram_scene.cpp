/*
 * Shows a diagram as one graphics item that paints just the rows in the exposed area, and turns
 * clicks into signals. show_layout() supplies the model and the layout; what a node looks like
 * isn't stored but made by node() at each painting, so a change of selection or hovering only
 * needs an update of the picture. The scene doesn't fold anything itself: it reports the click,
 * and the folded diagram has to come back through show_layout().
 */
#include "editor/ui/diagram/diagram_scene.h"

#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QGraphicsItem>
#include <QGraphicsSceneHelpEvent>
#include <QGraphicsSceneMouseEvent>
#include <QPainter>
#include <QStyleOptionGraphicsItem>
#include <QToolTip>

namespace tarvik::editor {

namespace {

constexpr double LEAST_FREE_SPACE = 1000; // on every side, so that each node can be brought to the middle
constexpr double SMALLEST_READABLE = 0.4; // pixels for one unit
constexpr double MARGIN = 20;             // around the nodes

}

// Stands for all nodes at once and leaves the drawing to the scene, which owns it from addItem()
// on.
class DiagramScene::Picture final : public QGraphicsItem
{
public:
    explicit Picture(const DiagramScene& scene) : scene_(scene)
    {
        setFlag(ItemUsesExtendedStyleOption); // which tells what part is wanted
    }

    void set_bounds(const QRectF& bounds)
    {
        // Qt requires this before boundingRect() returns something else; otherwise the scene would
        // go on with the old area.
        prepareGeometryChange();
        bounds_ = bounds;
    }

    QRectF boundingRect() const override { return bounds_; }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget*) override
    {
        guarded([&] { scene_.draw(*painter, option->exposedRect); });
    }

private:
    const DiagramScene& scene_;
    QRectF bounds_;
};

DiagramScene::DiagramScene(QObject* parent) : QGraphicsScene(parent), picture_(new Picture(*this))
{
    // With a single item, an index would have nothing to speed up.
    setItemIndexMethod(NoIndex);
    addItem(picture_);
}

void DiagramScene::show_layout(const CommandTreeViewModel* model, DiagramLayout layout)
{
    model_ = model;
    layout_ = std::move(layout);
    // Rows may stand for other blocks in the new layout, so the old number would highlight the
    // wrong button.
    hovered_button_ = -1;
    QRectF bounds = layout_.bounds();
    // An empty diagram keeps the previous scene rectangle; only the picture shrinks to nothing. A
    // single node gives a picture of 260 x 76 and a scene of 2260 x 2076.
    if (!bounds.isEmpty()) {
        bounds.adjust(-MARGIN, -MARGIN, MARGIN, MARGIN);
        setSceneRect(
            bounds.adjusted(-LEAST_FREE_SPACE, -LEAST_FREE_SPACE, LEAST_FREE_SPACE, LEAST_FREE_SPACE));
    }
    picture_->set_bounds(bounds);
    picture_->update();
}

void DiagramScene::select(BlockPtr block)
{
    selected_ = std::move(block);
    picture_->update();
}

// Empty when the selected block has no row, for instance inside a collapsed one.
QRectF DiagramScene::place_of_selected() const
{
    const int row = layout_.row_of(selected_.get());
    return row < 0 ? QRectF() : layout_.place(row);
}

// Dereferences model_, so it must be set. Selection and hovering are this scene's own state;
// folding comes from the layout.
ActionNode DiagramScene::node(int row, qreal pixels_per_unit) const
{
    const DiagramLayout::Node& shown = layout_.nodes()[static_cast<std::size_t>(row)];
    ActionNode node =
        node_for(*shown.block, *model_, shown.block == selected_, pixels_per_unit, current_theme());
    node.has_children = shown.has_children;
    node.is_collapsed = shown.is_collapsed;
    node.is_button_hovered = row == hovered_button_;
    return node;
}

void DiagramScene::draw(QPainter& painter, const QRectF& area) const
{
    if (!model_)
        return;
    const Theme& theme = current_theme();
    const qreal scale = pixels_per_unit(painter);
    // Below this scale a node is less than 15 pixels high, so a filled rectangle replaces its
    // details and node() isn't called at all.
    const bool is_readable = scale >= SMALLEST_READABLE;
    painter.setRenderHint(QPainter::Antialiasing);
    draw_connectors(painter, layout_, area, theme);
    const auto [first, last] = layout_.rows_in(area);
    for (int row = first; row <= last; ++row)
        if (is_readable)
            draw_node(painter, layout_.place(row), node(row, scale), theme);
        else
            painter.fillRect(layout_.place(row),
                             topic_color(*layout_.nodes()[static_cast<std::size_t>(row)].block, theme));
}

// Resolves all rows now, at one pixel per unit, so that drawing the picture later needs neither
// the scene nor the model.
DiagramPicture DiagramScene::picture() const
{
    DiagramPicture picture{.layout = layout_, .theme = &current_theme()};
    for (int row = 0; row < static_cast<int>(layout_.nodes().size()); ++row)
        picture.nodes.push_back(node(row, 1));
    return picture;
}

std::pair<int, bool> DiagramScene::row_at(const QPointF& place) const
{
    const auto [first, last] = layout_.rows_in({place, place});
    // A point lies in one row or in none. Above, below or without nodes the two differ, and
    // `first` must not be used as an index then.
    if (first != last)
        return {-1, false};
    const QRectF node = layout_.place(first);
    const bool is_on_button = layout_.nodes()[static_cast<std::size_t>(first)].has_children &&
                              place_of_collapse_button(node).contains(place);
    // The button is tested separately from the node, so a hit on it counts even where it lies
    // outside the node's rectangle.
    return {node.contains(place) || is_on_button ? first : -1, is_on_button};
}

void DiagramScene::mousePressEvent(QGraphicsSceneMouseEvent* event)
{
    const auto [row, is_on_button] = row_at(event->scenePos());
    if (event->button() != Qt::LeftButton || row < 0)
        return;
    // A pointer of its own, as a receiver of the signals may call show_layout() and thereby
    // replace the nodes.
    const BlockPtr block = layout_.nodes()[static_cast<std::size_t>(row)].block;
    if (is_on_button)
        Q_EMIT node_collapse_toggled(block);
    else {
        // Selected before the signal, so that receivers already find the new place_of_selected().
        // A click on the button leaves the selection alone.
        select(block);
        Q_EMIT node_clicked(block);
    }
}

void DiagramScene::mouseMoveEvent(QGraphicsSceneMouseEvent* event)
{
    const auto [row, is_on_button] = row_at(event->scenePos());
    const int hovered = is_on_button ? row : -1;
    // Repaints only when the pointer enters or leaves a button, not at each move.
    if (std::exchange(hovered_button_, hovered) != hovered)
        picture_->update();
}

void DiagramScene::helpEvent(QGraphicsSceneHelpEvent* event)
{
    const int row = row_at(event->scenePos()).first;
    // Works at any zoom, so the tips also tell what the plain rectangles stand for.
    if (row >= 0 && model_)
        guarded([&] { QToolTip::showText(event->screenPos(), node(row, 1).tool_tip(), event->widget()); });
    else
        QToolTip::hideText();
}

}

#include "moc_diagram_scene.cpp"
