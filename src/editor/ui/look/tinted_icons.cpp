/*
 * Draws icons in a colour chosen at run time: SVG files by rewriting their fill and stroke
 * attributes, PNG files by painting over them. The functions that return a QIcon only wrap a path
 * in a TintedIcon; the file is read when the icon is painted, so a missing or broken SVG throws
 * there and not where the icon was made. Painting an SVG goes through get_svg_renderer, which
 * keeps one renderer for each path, colour and tint and has modify_svg_color make its contents.
 * icon_picture adds Qt's pixmap cache on top.
 */
#include "editor/ui/look/tinted_icons.h"

#include "editor/ui/look/theme.h"
#include "tarvik/base/exceptions.h"

#include <QAbstractButton>
#include <QAction>
#include <QApplication>
#include <QFile>
#include <QIconEngine>
#include <QPainter>
#include <QPalette>
#include <QPixmapCache>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <fmt/format.h>

#include <map>
#include <memory>
#include <optional>
#include <tuple>

namespace tarvik::editor {

namespace {

const QString FILL = "fill", STROKE = "stroke";

// A missing attribute arrives as an empty value and counts as no paint.
bool paints(QStringView value)
{
    return !value.isEmpty() && value != u"none";
}

// Compares the spelling, not the colour: just these four forms count as black.
bool is_black(QStringView value)
{
    return value == u"black" || value == u"#000" || value == u"#000000" || value == u"rgb(0,0,0)";
}

// Calls `element` for each start of an element and `other` for everything else.
template <class Element, class Other>
void read_svg(const QByteArray& svg, Element&& element, Other&& other)
{
    QXmlStreamReader reader(svg);
    reader.setNamespaceProcessing(false); // names are written as they were read
    while (!reader.atEnd())
        if (reader.readNext() == QXmlStreamReader::StartElement)
            element(reader);
        else if (!reader.hasError())
            other(reader);
    // An error also makes atEnd() true, so the loop stops by itself and the error is noticed here.
    // By then the callbacks have seen everything before it, so what they gathered must be dropped.
    if (reader.hasError())
        throw ValueError("The icon is no SVG file: " + reader.errorString().toStdString());
}

// The kind of paint that an icon has alone, if any.
QString only_paint(const QByteArray& svg)
{
    // Both or neither gives an empty string. With fill="none" on the root and stroke="black" on
    // the paths, only strokes becomes true, and the answer is "stroke".
    bool fills = false, strokes = false;
    read_svg(
        svg,
        [&](const QXmlStreamReader& reader) {
            fills |= paints(reader.attributes().value(FILL));
            strokes |= paints(reader.attributes().value(STROKE));
        },
        [](const QXmlStreamReader&) {});
    return fills == strokes ? QString() : fills ? FILL : STROKE;
}

// SourceIn takes the colour from the fill and the opacity from the picture, so the shape and its
// soft edges stay.
QPixmap tinted_picture(const QString& path, const QColor& color)
{
    QPixmap picture(path);
    QPainter painter(&picture);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(picture.rect(), color);
    return picture;
}

// Settles its colour at each painting: the given one, or else the palette's text colour of that
// moment. The same QIcon therefore suits both themes and need not be set again after a change.
class TintedIcon final : public QIconEngine
{
public:
    TintedIcon(QString path, std::optional<QColor> color, Tint tint, QString checked_path = {})
        : path_(std::move(path)), color_(std::move(color)), tint_(tint),
          checked_path_(std::move(checked_path))
    {
    }

    void paint(QPainter* painter, const QRect& place, QIcon::Mode mode, QIcon::State state) override
    {
        if (mode == QIcon::Disabled)
            painter->setOpacity(painter->opacity() * 0.4);
        const QColor color = color_.value_or(QApplication::palette().color(QPalette::WindowText));
        // A themed icon asks for ALL_PAINT, but in the light theme it is drawn with BLACK, which
        // leaves the colours of its file alone. An icon with a colour of its own uses its tint in
        // both themes.
        const bool keeps_colors = !color_ && current_theme().name == StyleTheme::LIGHT;
        if (state == QIcon::On && !checked_path_.isEmpty())
            get_svg_renderer(checked_path_, color, Tint::BLACK).render(painter, place);
        else if (path_.endsWith(".png"))
            painter->drawPixmap(place, tinted_picture(path_, color));
        else
            get_svg_renderer(path_, color, keeps_colors ? Tint::BLACK : tint_).render(painter, place);
    }

    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override
    {
        // A new pixmap has undefined contents, so it is cleared before anything is drawn.
        QPixmap picture(size);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        paint(&painter, picture.rect(), mode, state);
        return picture;
    }

    // QIcon calls this when a shared icon is to be changed, and owns the copy.
    QIconEngine* clone() const override { return new TintedIcon(*this); }

private:
    const QString path_;
    const std::optional<QColor> color_; // else that of the texts
    const Tint tint_;
    const QString checked_path_;
};

}

QByteArray modify_svg_color(const QByteArray& svg, const QColor& color, Tint tint)
{
    // BLACK works on icons with one kind of paint. For the others the file's bytes go back
    // untouched, without being written anew.
    const QString only = tint == Tint::BLACK ? only_paint(svg) : QString();
    if (tint == Tint::BLACK && only.isEmpty())
        return svg;
    QByteArray tinted;
    QXmlStreamWriter writer(&tinted);
    read_svg(
        svg,
        [&](const QXmlStreamReader& reader) {
            writer.writeStartElement(reader.qualifiedName().toString());
            // With namespaces switched off, xmlns declarations count as ordinary attributes, so
            // this loop carries them over too.
            for (const QXmlStreamAttribute& attribute : reader.attributes()) {
                const QString name = attribute.qualifiedName().toString();
                // Tinted red, a line icon under BLACK has stroke="black" changed and stroke="blue"
                // kept; ALL_PAINT changes both. "none" stays in either case, else hollow shapes
                // would be filled. The name of a colour is #rrggbb, so its opacity is lost.
                const bool changes = tint == Tint::BLACK
                                         ? name == only && is_black(attribute.value())
                                         : (name == FILL || name == STROKE) && paints(attribute.value());
                writer.writeAttribute(name, changes ? color.name() : attribute.value().toString());
            }
        },
        [&](const QXmlStreamReader& reader) { writer.writeCurrentToken(reader); });
    return tinted;
}

QSvgRenderer& get_svg_renderer(const QString& resource_path, const QColor& color, Tint tint)
{
    using Key = std::tuple<QString, QRgb, Tint>;
    // The key leaves out the opacity, just as modify_svg_color does, so colours that differ only
    // in that share a renderer.
    static std::map<Key, std::unique_ptr<QSvgRenderer>> renderers;
    if (renderers.empty())
        qAddPostRoutine([] { renderers.clear(); }); // pictures must not outlive the application
    // This adds an empty entry before the file is read. If opening it throws, the entry stays
    // empty and the next call tries again. References into a std::map stay valid while others are
    // added.
    std::unique_ptr<QSvgRenderer>& renderer = renderers[{resource_path, color.rgb(), tint}];
    if (!renderer) {
        QFile file(resource_path);
        if (!file.open(QFile::ReadOnly))
            throw FileNotFoundError("There is no icon " + resource_path.toStdString());
        renderer = std::make_unique<QSvgRenderer>(modify_svg_color(file.readAll(), color, tint));
        renderer->setAspectRatioMode(Qt::KeepAspectRatio);
    }
    return *renderer;
}

QIcon get_colorized_icon(const QString& resource_path, const QColor& color, Tint tint)
{
    return QIcon(new TintedIcon(resource_path, color, tint));
}

// Drawing an icon anew takes longer than all the rest of a block.
QPixmap icon_picture(const QString& resource_path, int width, qreal pixels_per_unit, const QColor& color,
                     Tint tint)
{
    // All that changes the picture is in the key. Width and scale stand apart: 16 units at scale 2
    // and 32 at scale 1 both need 32 pixels, but are drawn at different sizes.
    const QString key = QStringLiteral("%1 %2 %3 %4 %5")
                            .arg(resource_path, color.name())
                            .arg(static_cast<int>(tint))
                            .arg(width)
                            .arg(pixels_per_unit);
    QPixmap picture;
    if (!QPixmapCache::find(key, &picture)) {
        picture = get_colorized_icon(resource_path, color, tint).pixmap({width, width}, pixels_per_unit);
        QPixmapCache::insert(key, picture);
    }
    return picture;
}

// The horizontal factor stands for both directions, so it fits a painter that is scaled evenly and
// not turned.
qreal pixels_per_unit(const QPainter& painter)
{
    return painter.deviceTransform().m11();
}

QIcon get_themed_icon(const QString& resource_path, const QString& checked_path)
{
    return QIcon(new TintedIcon(resource_path, {}, Tint::ALL_PAINT, checked_path));
}

// BLACK in both themes: an icon with fills and strokes keeps all its colours, even in the dark.
QIcon get_state_icon(const QString& resource_path)
{
    return QIcon(new TintedIcon(resource_path, {}, Tint::BLACK));
}

void apply_themed_icons(std::initializer_list<std::pair<IconTarget, QLatin1StringView>> icons)
{
    // Buttons and actions have no common base with setIcon, hence the visit. The targets are
    // dereferenced, so they must exist by now.
    for (const auto& [target, path] : icons)
        std::visit([icon = get_themed_icon(path)](auto* target) { target->setIcon(icon); }, target);
}

}
