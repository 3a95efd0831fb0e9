/*
 * Replaces one drawing of the base style, the drop mark of item views, and hands the other
 * elements on unchanged.
 */
#include "editor/ui/tree/drop_indicator.h"

#include <QPainter>
#include <QStyleOption>
#include <QWidget>

namespace tarvik::editor {

namespace {

constexpr int DROP_LINE_WIDTH = 5, BETWEEN_ROWS_MAX_HEIGHT = 6;

}

void RowDragDropIndicatorStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option,
                                              QPainter* painter, const QWidget* widget) const
{
    if (element != PE_IndicatorItemViewItemDrop)
        return QProxyStyle::drawPrimitive(element, option, painter, widget);
    QRect place = option->rect;
    place.setLeft(0);
    if (widget)
        place.setRight(widget->width());

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    const QColor color = option->palette.color(QPalette::Highlight);
    // A drop between two rows comes as an almost flat rectangle, a drop onto a row as one of that
    // row's height.
    if (place.height() <= BETWEEN_ROWS_MAX_HEIGHT) {
        painter->setPen(QPen(color, DROP_LINE_WIDTH, Qt::SolidLine, Qt::RoundCap));
        // The round caps stick out by half the pen's width, 2.5 pixels, hence the gap at both
        // ends.
        painter->drawLine(place.left() + 2, place.center().y(), place.right() - 2, place.center().y());
    } else {
        painter->setPen(QPen(color, 2));
        painter->drawRect(place.adjusted(1, 1, -1, -1));
    }
    painter->restore();
}

}
