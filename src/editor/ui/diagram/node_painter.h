#pragma once

#include "editor/ui/diagram/diagram_layout.h"
#include "editor/ui/look/theme.h"

#include <QPixmap>

class QPainter;

namespace tarvik::editor {

class CommandTreeViewModel;

// What a diagram shows of one block. It is drawn without a look at the block, so any thread may do it.
struct ActionNode
{
    QString title, info;
    QPixmap icon;
    QColor tint; // tells the block's topic
    bool has_children = false, is_collapsed = false;
    bool is_selected = false, is_button_hovered = false;

    QString tool_tip() const; // empty when all of it can be read in the node
};

ActionNode node_for(const Block& block, const CommandTreeViewModel& model, bool is_selected,
                    qreal pixels_per_unit, const Theme& theme);
const QColor& topic_color(const Block& block, const Theme& theme);

QRectF place_of_collapse_button(const QRectF& node);

void draw_node(QPainter& painter, const QRectF& place, const ActionNode& node, const Theme& theme);
void draw_connectors(QPainter& painter, const DiagramLayout& layout, const QRectF& area, const Theme& theme);

}
