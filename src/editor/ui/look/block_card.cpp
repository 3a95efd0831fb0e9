/*
 * Paints a block's background in layers: a base fill, a translucent tint, a hover veil and a thin
 * outline, all along one rounded path.
 */
#include "editor/ui/look/block_card.h"

#include <QPainter>
#include <QPainterPath>

namespace tarvik::editor {

// Multiplies the alpha there already is: 0.5 with share 0.5 gives 0.25.
QColor faded(QColor color, qreal share)
{
    color.setAlphaF(static_cast<float>(color.alphaF() * share));
    return color;
}

void draw_block_card(QPainter& painter, const QRectF& place, QStyle::State state, const QColor& tint,
                     const Theme& theme)
{
    QPainterPath card;
    card.addRoundedRect(place, 5, 5);
    if (state & QStyle::State_Selected)
        painter.fillPath(card, theme.selected_bg);
    else {
        // The gradient is translucent, so this fill goes first to keep what lies behind from
        // mixing into the tint.
        painter.fillPath(card, theme.bg);
        QLinearGradient gradient(place.topLeft(), place.bottomLeft());
        gradient.setColorAt(0, faded(tint, 0.35));
        gradient.setColorAt(1, faded(tint, 0.8));
        painter.fillPath(card, gradient);
    }
    // Comes after either fill, so a selected card reacts to the mouse as well.
    if (state & QStyle::State_MouseOver)
        painter.fillPath(card, faded(theme.text_primary, 0.06));
    painter.strokePath(card, QPen(faded(theme.border, 0.25), 1));
}

}
