#pragma once

#include "editor/ui/look/theme.h"

#include <QStyle>

namespace tarvik::editor {

QColor faded(QColor color, qreal share);

// What lies below the texts of a block wherever one is drawn. Its colour tells the block's topic.
void draw_block_card(QPainter& painter, const QRectF& place, QStyle::State state, const QColor& tint,
                     const Theme& theme);

}
