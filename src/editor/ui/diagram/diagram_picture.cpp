/*
 * Encodes a whole diagram as PNG through one reused image of 512 lines, which is drawn anew
 * whenever the encoder reaches the next strip.
 */
#include "editor/ui/diagram/diagram_picture.h"

#include "tarvik/image/png_rows.h"

#include <QImage>
#include <QPainter>

namespace tarvik::editor {

// Strip by strip, as a painter reaches no further than 32767 pixels, and the diagram of a thousand blocks is
// longer than that.
std::string DiagramPicture::to_png() const
{
    constexpr int MARGIN = 20, STRIP = 512;
    const QRect all = layout.bounds().toAlignedRect().adjusted(-MARGIN, -MARGIN, MARGIN, MARGIN);
    QImage strip(all.width(), STRIP, QImage::Format_RGB888);
    const auto draw_strip = [&](int y) {
        strip.fill(theme->bg);
        QPainter painter(&strip);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.translate(-all.left(), -all.top() - y);
        const QRectF area(all.left(), all.top() + y, all.width(), STRIP);
        draw_connectors(painter, layout, area, *theme);
        const auto [first, last] = layout.rows_in(area);
        for (int row = first; row <= last; ++row)
            draw_node(painter, layout.place(row), nodes[static_cast<std::size_t>(row)], *theme);
    };
    return encode_png_rows(all.width(), all.height(), [&](int y) {
        if (y % STRIP == 0)
            draw_strip(y);
        return std::as_const(strip).scanLine(y % STRIP);
    });
}

}
