/*
 * Overrides the hooks through which Qt widgets ask a style about their look; QProxyStyle hands
 * whatever isn't overridden to its base style. Sizes, metrics and sub-control rectangles serve the
 * layout, the draw methods the painting, so both must agree on the same geometry, or contents get
 * clipped or misplaced.
 */
#pragma once

#include <QProxyStyle>

namespace tarvik::editor {

// How widgets look: flat, with round corners and thin lines. All colours come from the palette.
class ApplicationStyle final : public QProxyStyle
{
public:
    ApplicationStyle();

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override;
    // Widgets use these rectangles for mouse hits too, so they must match what drawComplexControl
    // paints.
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                           const QWidget* widget) const override;
    // Option and widget default to null in QStyle, so a metric may be asked for without either.
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* more) const override;
    QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap& pixmap,
                                const QStyleOption* option) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption* option, const QWidget* widget) const override;
    // This override alone would hide the overloads for palette and application; the
    // using-declaration keeps them visible.
    void polish(QWidget* widget) override;
    using QProxyStyle::polish;
};

}
