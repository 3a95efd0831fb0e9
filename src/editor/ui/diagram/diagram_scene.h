#pragma once

#include "editor/core/tree/command_tree.h"
#include "editor/ui/diagram/diagram_picture.h"

#include <QGraphicsScene>
#include <QPointer>

namespace tarvik::editor {

// The diagram itself. However long the scenario, only those of its nodes are made that somebody sees.
class DiagramScene final : public QGraphicsScene
{
    Q_OBJECT

public:
    explicit DiagramScene(QObject* parent = nullptr);

    void show_layout(const CommandTreeViewModel* model, DiagramLayout layout);
    const DiagramLayout& layout() const { return layout_; }
    DiagramPicture picture() const;

    void select(BlockPtr block); // null: none
    const BlockPtr& selected() const { return selected_; }
    QRectF place_of_selected() const; // empty when it isn't shown

Q_SIGNALS:
    void node_clicked(const BlockPtr& block);
    void node_collapse_toggled(const BlockPtr& block);

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent* event) override { mousePressEvent(event); }
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void helpEvent(QGraphicsSceneHelpEvent* event) override;

private:
    class Picture;

    void draw(QPainter& painter, const QRectF& area) const;
    ActionNode node(int row, qreal pixels_per_unit) const;
    std::pair<int, bool> row_at(const QPointF& place) const; // -1 for none; whether its button is there

    QPointer<const CommandTreeViewModel> model_;
    DiagramLayout layout_;
    Picture* const picture_;
    BlockPtr selected_;
    int hovered_button_ = -1; // its row
};

}
