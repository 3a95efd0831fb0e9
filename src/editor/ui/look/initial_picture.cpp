/*
 * Draws a square picture with the first letter of a file's name in white, on a background computed
 * from the whole path as given. The same string thus gets the same colour each time.
 */
#include "editor/ui/look/initial_picture.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QFontMetricsF>
#include <QPainter>

namespace tarvik::editor {

namespace {

QColor color_of(const QString& file)
{
    constexpr int HUES = 720;
    int hue = 0; // the digest as one large number, modulo HUES
    // Reducing at each byte keeps the number below 720 * 256, so int can't overflow. The cast
    // keeps bytes above 127 from counting as negative.
    for (char byte : QCryptographicHash::hash(file.toUtf8(), QCryptographicHash::Md5))
        hue = (hue * 256 + static_cast<unsigned char>(byte)) % HUES;
    return QColor::fromHsvF(static_cast<float>(hue) / HUES, 0.75F, 0.95F);
}

}

QPixmap generate_image_with_initial_core(const QString& file, int size)
{
    QPixmap picture(size, size);
    picture.fill(color_of(file));
    const QString name = QFileInfo(file).fileName();
    // A character outside the BMP takes two UTF-16 units, and half of one can't be drawn.
    const QString initial = name.left(!name.isEmpty() && name.front().isHighSurrogate() ? 2 : 1).toUpper();

    QFont font("League Spartan");
    font.setWeight(QFont::ExtraBold);
    font.setPixelSize(size * 3 / 4);
    QPainter painter(&picture);
    painter.setFont(font);
    painter.setPen(Qt::white);
    const QRectF ink = QFontMetricsF(font).tightBoundingRect(initial);
    // The ink rectangle is relative to the baseline origin, so subtracting its centre puts the
    // visible glyph, not its line box, in the middle.
    painter.drawText(QRectF(picture.rect()).center() - ink.center(), initial);
    return picture;
}

}
