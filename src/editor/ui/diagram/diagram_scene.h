#pragma once

#include <QGraphicsScene>
#include <QPointer>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/tree/command_tree.h"
#include "editor/ui/diagram/diagram_picture.h"
#endif

// The diagram itself. However long the scenario, only those of its nodes are made that somebody sees.
class DiagramScene final : public QGraphicsScene
{
    Q_OBJECT

public:
    explicit DiagramScene(QObject* parent = nullptr);

    void show_layout(const tarvik::editor::CommandTreeViewModel* model, tarvik::editor::DiagramLayout layout);
    const tarvik::editor::DiagramLayout& layout() const { return layout_; }
    tarvik::editor::DiagramPicture picture() const;

    void select(tarvik::editor::BlockPtr block); // null: none
    const tarvik::editor::BlockPtr& selected() const { return selected_; }
    QRectF place_of_selected() const; // empty when it isn't shown

Q_SIGNALS:
    void node_clicked(const tarvik::editor::BlockPtr& block);
    void node_collapse_toggled(const tarvik::editor::BlockPtr& block);

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent* event) override { mousePressEvent(event); }
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void helpEvent(QGraphicsSceneHelpEvent* event) override;

private:
    class Picture;

    void draw(QPainter& painter, const QRectF& area) const;
    tarvik::editor::ActionNode node(int row, qreal pixels_per_unit) const;
    std::pair<int, bool> row_at(const QPointF& place) const; // -1 for none; whether its button is there

    QPointer<const tarvik::editor::CommandTreeViewModel> model_;
    tarvik::editor::DiagramLayout layout_;
    Picture* const picture_;
    tarvik::editor::BlockPtr selected_;
    int hovered_button_ = -1; // its row
};
