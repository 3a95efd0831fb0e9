#include "editor/ui/widgets/toggle_switch.h"

#include <QPainter>

namespace tarvik::editor {

namespace {

constexpr int TRACK_RADIUS = 8;
constexpr int THUMB_RADIUS = 10;
constexpr int MARGIN = THUMB_RADIUS - TRACK_RADIUS;
constexpr QSize INDICATOR(4 * TRACK_RADIUS + 2 * MARGIN, 2 * THUMB_RADIUS);
constexpr int GAP = 4;

struct Colours
{
    QColor track, thumb;
    double track_opacity = 0.5;
};

Colours colours(const QPalette& palette, bool is_on, bool is_enabled)
{
    if (!is_enabled)
        return {palette.color(QPalette::Shadow), palette.color(QPalette::Mid), 0.4};
    if (is_on)
        return {palette.color(QPalette::Link), palette.color(QPalette::Link)};
    return {palette.color(QPalette::Mid), palette.color(QPalette::Light)};
}

}

ToggleSwitch::ToggleSwitch(const QString& text, QWidget* parent) : QAbstractButton(parent)
{
    setText(text);
    setCheckable(true);
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);
}

QSize ToggleSwitch::sizeHint() const
{
    return {INDICATOR.width() + GAP + fontMetrics().horizontalAdvance(text()),
            std::max(INDICATOR.height(), fontMetrics().height())};
}

bool ToggleSwitch::hitButton(const QPoint& place) const
{
    return place.x() < sizeHint().width() && rect().contains(place);
}

void ToggleSwitch::paintEvent(QPaintEvent*)
{
    const Colours paint = colours(palette(), isChecked(), isEnabled());
    const QPointF middle(0, height() / 2.0);
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);

    painter.setPen(Qt::NoPen);
    painter.setBrush(paint.track);
    painter.setOpacity(paint.track_opacity);
    painter.drawRoundedRect(QRectF(MARGIN, middle.y() - TRACK_RADIUS, 4 * TRACK_RADIUS, 2 * TRACK_RADIUS),
                            TRACK_RADIUS, TRACK_RADIUS);
    painter.setOpacity(1);
    painter.setBrush(paint.thumb);
    if (hasFocus())
        painter.setPen(palette().color(QPalette::WindowText));
    const int thumb = isChecked() ? INDICATOR.width() - THUMB_RADIUS : THUMB_RADIUS;
    painter.drawEllipse(middle + QPointF(thumb, 0), THUMB_RADIUS - 0.5, THUMB_RADIUS - 0.5);

    painter.setPen(palette().color(QPalette::ButtonText));
    painter.drawText(rect().adjusted(INDICATOR.width() + GAP, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter,
                     text());
}

}

#include "moc_toggle_switch.cpp"
