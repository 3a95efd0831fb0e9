#pragma once

#include <QColor>
#include <QIcon>
#include <QSvgRenderer>

#include <initializer_list>
#include <utility>
#include <variant>

class QAbstractButton;
class QAction;

// Icons drawn in another colour than that of their file.
namespace tarvik::editor {

// What a colour takes the place of.
enum class Tint
{
    BLACK,     // the black of an icon that has only fills or only lines; one with both keeps its colours
    ALL_PAINT, // every fill and every line
};

QByteArray modify_svg_color(const QByteArray& svg, const QColor& color, Tint tint = Tint::BLACK);

// Made when it is first asked for, and kept until the application ends.
QSvgRenderer& get_svg_renderer(const QString& resource_path, const QColor& color, Tint tint = Tint::BLACK);

QIcon get_colorized_icon(const QString& resource_path, const QColor& color, Tint tint = Tint::BLACK);

// For those who draw many icons: a picture of so many units' width, which stays ready for the next time.
QPixmap icon_picture(const QString& resource_path, int width, qreal pixels_per_unit, const QColor& color,
                     Tint tint = Tint::BLACK);
qreal pixels_per_unit(const QPainter& painter); // as the window's scale and the painter's own have it

// In its own colours as long as the theme is light. They were not made for the dark, where it has the colour
// of the texts around it. A button that is checked may have another one, in colours of its own.
QIcon get_themed_icon(const QString& resource_path, const QString& checked_path = {});

// For icons whose colours mean something, such as those of errors and warnings: only their black follows the
// theme.
QIcon get_state_icon(const QString& resource_path);

//   apply_themed_icons({{copyButton, Rc_IconsPaths::COPY}, {action_save, Rc_IconsPaths::SAVE}});
using IconTarget = std::variant<QAbstractButton*, QAction*>;
void apply_themed_icons(std::initializer_list<std::pair<IconTarget, QLatin1StringView>> icons);

}
