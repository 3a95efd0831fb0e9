/*
 * Draws dots over an ordinary slider and turns a click beside the handle into a jump. The two
 * setters replace their list and ask for a repaint, and paintEvent() turns the positions, which
 * are slider values and not pixels, into places on the groove. Both event handlers ask part()
 * where the current style puts the handle or the groove.
 */
#include "editor/ui/widgets/video_slider.h"

#include <QMouseEvent>
#include <QPainter>
#include <QStyleOptionSlider>

#include <cmath>

namespace tarvik::editor {

namespace {

constexpr int DOT_RADIUS = 4;
constexpr QColor WARNING(200, 140, 0), ERROR(255, 0, 0);

}

void VideoSlider::set_error_positions(std::vector<int> positions)
{
    error_positions_ = std::move(positions);
    update();
}

void VideoSlider::set_warning_positions(std::vector<int> positions)
{
    warning_positions_ = std::move(positions);
    update();
}

QRect VideoSlider::part(QStyle::SubControl part) const
{
    QStyleOptionSlider option;
    initStyleOption(&option);
    return style()->subControlRect(QStyle::CC_Slider, &option, part, this);
}

void VideoSlider::mousePressEvent(QMouseEvent* event)
{
    const QPoint place = event->position().toPoint();
    // A press on the handle goes to QSlider, which begins the drag. A jump skips the base class,
    // so it starts no drag.
    if (event->button() != Qt::LeftButton || part(QStyle::SC_SliderHandle).contains(place))
        return QSlider::mousePressEvent(event);
    // With a width of 200 and values from 0 to 50, a click at x = 100 gives 0.5 and so the value
    // 25.
    const double share = static_cast<double>(place.x()) / width();
    setValue(minimum() + static_cast<int>(std::nearbyint(share * (maximum() - minimum()))));
    event->accept();
}

void VideoSlider::paintEvent(QPaintEvent* event)
{
    QSlider::paintEvent(event);
    const int range = maximum() - minimum();
    // The range is a divisor below, so an empty one must leave here.
    if (range <= 0 || (error_positions_.empty() && warning_positions_.empty()))
        return;
    const QRect groove = part(QStyle::SC_SliderGroove);
    const int handle = part(QStyle::SC_SliderHandle).width();
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    const auto draw = [&](const std::vector<int>& positions, const QColor& colour) {
        painter.setBrush(colour);
        for (int position : positions) {
            const double share = static_cast<double>(position - minimum()) / range;
            // The handle's centre can't reach the ends of the groove, so the dots keep half a
            // handle away from them too. With a groove from 0, 200 wide, and a handle of 10, the
            // minimum lies at 5 and the maximum at 195.
            const int x = static_cast<int>(groove.left() + handle / 2 + share * (groove.width() - handle));
            painter.drawEllipse(x - DOT_RADIUS, groove.center().y() - DOT_RADIUS, 2 * DOT_RADIUS,
                                2 * DOT_RADIUS);
        }
    };
    // Errors come second, so that they cover a warning at the same position.
    draw(warning_positions_, WARNING);
    draw(error_positions_, ERROR);
}

}

#include "moc_video_slider.cpp"
