#pragma once

#include <QProxyStyle>

namespace tarvik::editor {

// Shows where dragged blocks will land: a line between two rows, or a frame around the block that takes them
// in. Both are as wide as the view, so that nobody has to look for them.
class RowDragDropIndicatorStyle final : public QProxyStyle
{
public:
    using QProxyStyle::QProxyStyle;

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
};

}
