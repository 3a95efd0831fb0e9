/*
 * Paints a row of dots as a travelling sine wave. The endless animation writes the property
 * animation_step, whose setter stores the angle and asks for a repaint, and paintEvent() works out
 * each dot from that angle alone. start() and stop() couple the animation to visibility, so a
 * hidden widget is not kept busy after stop().
 */
#include "editor/ui/widgets/waving_dots_loading.h"

#include <QPainter>

#include <cmath>
#include <numbers>

namespace tarvik::editor {

namespace {

constexpr QColor BLUE(0x25, 0x63, 0xeb);
constexpr QSize SIZE(120, 40);
constexpr int DOTS = 5, DISTANCE = 18, DIAMETER = 8, HEIGHT = 8;
// Centres the row: (120 - 4 * 18) / 2 = 24, so the dots stand at 24, 42, 60, 78 and 96.
constexpr int FIRST = (SIZE.width() - (DOTS - 1) * DISTANCE) / 2;
constexpr int TURN = 3000;       // ms
constexpr double BETWEEN = 60;   // degrees from one dot to the next
constexpr double DARKEST = 0.2;  // of the colour
constexpr double SMALLEST = 0.8; // of the diameter
constexpr double FAINTEST = 0.6;

double part(double least, double wave) // from the least up to 1
{
    return least + (1 - least) * wave;
}

}

WavingDotsLoading::WavingDotsLoading(QWidget* parent) : QWidget(parent), animation_(this, "animation_step")
{
    setFixedSize(SIZE);
    animation_.setStartValue(0.0);
    // 360 degrees look the same as 0, so the loop starts over without a jump.
    animation_.setEndValue(360.0);
    animation_.setDuration(TURN);
    animation_.setLoopCount(-1);
}

void WavingDotsLoading::start()
{
    show();
    animation_.start();
}

void WavingDotsLoading::stop()
{
    animation_.stop();
    hide();
}

void WavingDotsLoading::set_animation_step(double step)
{
    step_ = step;
    update();
}

void WavingDotsLoading::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (int i = 0; i < DOTS; ++i) {
        const double height = std::sin((step_ + i * BETWEEN) * std::numbers::pi / 180);
        // Brings the sine from -1..1 to 0..1 for part(). At the top the wave is 1 and the diameter
        // 8; at the bottom it is 0 and the diameter 6.4.
        const double wave = (height + 1) / 2;
        const double diameter = DIAMETER * part(SMALLEST, wave);
        QColor colour = QColor::fromHsvF(BLUE.hueF(), BLUE.saturationF(), part(DARKEST, wave));
        colour.setAlphaF(part(FAINTEST, wave));
        painter.setBrush(colour);
        // y grows downwards, hence the minus: the centre moves between 12 at the top and 28 at the
        // bottom.
        painter.drawEllipse(QPointF(FIRST + i * DISTANCE, SIZE.height() / 2 - HEIGHT * height), diameter / 2,
                            diameter / 2);
    }
}

}

#include "moc_waving_dots_loading.cpp"
