/*
 * Paints a sliding two-state switch and puts it into a tool bar in place of a placeholder action.
 * A toggle starts an animation that writes the property offset, and each write repaints the thumb;
 * colours and text follow isChecked() at once. EnvironmentToggleAction owns the texts, renews them
 * when the language changes, and passes each toggle on as env_toggled().
 */
#include "editor/ui/window/environment_toggle.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>
#include <QPainter>
#include <QToolBar>

namespace tarvik::editor {

namespace {

constexpr int MIN_TEXT_WIDTH = 10, VERTICAL_MARGIN = 2, HORIZONTAL_MARGIN = 6, SLIDE_TIME = 120;

}

TextToggleSwitch::TextToggleSwitch(QWidget* parent)
    : QAbstractButton(parent), offset_(HORIZONTAL_MARGIN), animation_(this, "offset")
{
    setCheckable(true);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    QFont bold = font();
    bold.setBold(true);
    setFont(bold);
    // Measured after the bold font is set, since sizeHint() and the painting use the same metrics.
    // A font height of 18 gives a thumb of 12.
    thumb_ = 2 * fontMetrics().height() / 3;
    animation_.setDuration(SLIDE_TIME);
    on(this, &QAbstractButton::toggled, this, [this](bool checked) {
        animation_.stop();
        // Starts from where the thumb is now, so a second click during the slide turns it round
        // without a jump.
        animation_.setStartValue(offset_);
        animation_.setEndValue(offset_when(checked));
        animation_.start();
    });
}

void TextToggleSwitch::set_texts(const QString& unchecked, const QString& checked)
{
    text_unchecked_ = unchecked;
    text_checked_ = checked;
    // The size hint depends on both texts, so the layout has to ask for it again.
    updateGeometry();
    update();
}

QSize TextToggleSwitch::sizeHint() const
{
    int text = std::max({fontMetrics().horizontalAdvance(text_unchecked_),
                         fontMetrics().horizontalAdvance(text_checked_), MIN_TEXT_WIDTH});
    // Room for the longer text, so the switch keeps its size when toggled. A text of 30 and a
    // thumb of 12 give 30 + 18 + 12 = 60.
    return {text + 3 * HORIZONTAL_MARGIN + thumb_, fontMetrics().height() + 2 * VERTICAL_MARGIN};
}

qreal TextToggleSwitch::offset_when(bool checked) const
{
    // With a width of 60 and a thumb of 12 the thumb rests at 6 or at 42.
    return checked ? width() - HORIZONTAL_MARGIN - thumb_ : HORIZONTAL_MARGIN;
}

void TextToggleSwitch::set_offset(qreal offset)
{
    offset_ = offset;
    update();
}

void TextToggleSwitch::resizeEvent(QResizeEvent* event)
{
    QAbstractButton::resizeEvent(event);
    // The checked position depends on the width, so a running slide would end at the old place.
    // The thumb is put straight where it belongs.
    animation_.stop();
    set_offset(offset_when(isChecked()));
}

void TextToggleSwitch::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF track = rect();
    const qreal radius = track.height() / 2;
    painter.setPen(Qt::NoPen);
    painter.setBrush(palette().brush(isChecked() ? QPalette::Highlight : QPalette::Mid));
    painter.drawRoundedRect(track, radius, radius);
    painter.setBrush(Qt::white);
    painter.drawEllipse(QRectF(offset_, radius - thumb_ / 2.0, thumb_, thumb_));

    const int beside = HORIZONTAL_MARGIN + thumb_;
    // The part of the track that the resting thumb leaves free. With a width of 60 and a thumb of
    // 12, unchecked, the rectangle moves right by 18, is cut to 18..60 and then narrowed to
    // 24..54, which is just the 30 that sizeHint() planned for the text.
    const QRect place = rect()
                            .translated(isChecked() ? -beside : beside, 0)
                            .intersected(rect())
                            .adjusted(HORIZONTAL_MARGIN, 0, -HORIZONTAL_MARGIN, 0);
    painter.setPen(palette().color(isChecked() ? QPalette::HighlightedText : QPalette::ButtonText));
    painter.drawText(place, Qt::AlignCenter, isChecked() ? text_checked_ : text_unchecked_);
}

EnvironmentToggleAction::EnvironmentToggleAction(QToolBar* toolbar, QAction* placeholder)
    : QWidgetAction(toolbar), toggle_switch_(new TextToggleSwitch)
{
    // The action takes ownership of the switch, which was created without a parent.
    setDefaultWidget(toggle_switch_);
    // An action is no widget and gets no LanguageChange of its own, so it watches the switch for
    // it.
    toggle_switch_->installEventFilter(this);
    set_texts();
    on(toggle_switch_, &QAbstractButton::toggled, this,
       [this](bool is_prod) { Q_EMIT env_toggled(!is_prod); });
    // The placeholder marks the position, so it may go only after this action stands before it.
    toolbar->insertAction(placeholder, this);
    toolbar->removeAction(placeholder);
}

bool EnvironmentToggleAction::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        set_texts();
    return QWidgetAction::eventFilter(watched, event);
}

void EnvironmentToggleAction::set_texts()
{
    toggle_switch_->set_texts(T("EnvironmentWidget", "Test"), T("EnvironmentWidget", "Prod"));
    toggle_switch_->setToolTip(
        T("EnvironmentWidget",
          "Toggle between environments\nTest (bug icon)\nProd (pepper icon)\nThis setting also "
          "toggles TARVIK_DEBUG variable"));
}

}

#include "moc_environment_toggle.cpp"
