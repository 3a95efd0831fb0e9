/*
 * Draws the application's widgets in a flat look on top of Qt's Fusion style. Each override picks
 * out the elements it changes and leaves the others to QProxyStyle. Colours are mixed from the
 * option's palette in Colors, so the same code serves light and dark palettes, and Pen sets up the
 * painter and puts it back. Some parts have to agree with each other: slider_of() places the
 * scroll bar handle for painting and for the mouse, and the extra size given in sizeFromContents()
 * is used up when the label is drawn. polish() prepares widgets for the hover effects painted
 * here.
 */
#include "editor/ui/look/application_style.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"

#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPainter>
#include <QScrollBar>
#include <QSplitterHandle>
#include <QStyleFactory>
#include <QStyleOption>
#include <QTabBar>

#include <algorithm>

namespace tarvik::editor {

namespace {

constexpr qreal RADIUS = 5;
constexpr int FIELD_HEIGHT = 28, SCROLL_BAR = 12, SHORTEST_HANDLE = 28, INDICATOR = 16, TOOL_PADDING = 8;

// The share is that of the upper colour: black over white with 0.2 gives 204 in each channel. The
// result is opaque, whatever the alpha of the two.
QColor mixed(const QColor& over, const QColor& under, qreal share)
{
    auto part = [&](int a, int b) { return int(a * share + b * (1 - share)); };
    return QColor(part(over.red(), under.red()), part(over.green(), under.green()),
                  part(over.blue(), under.blue()));
}

struct Colors
{
    explicit Colors(const QStyleOption& option) : Colors(option.palette, option.state) {}
    // A disabled widget gets a grey in place of the accent, 30 percent text on window. Text on the
    // accent is black or white by lightness: pure blue has 127, not above 150, and so takes white.
    Colors(const QPalette& palette, QStyle::State state)
        : text(palette.color(QPalette::WindowText)), window(palette.color(QPalette::Window)),
          accent(state & QStyle::State_Enabled ? palette.color(QPalette::Link) : mixed(text, window, 0.3)),
          line(mixed(text, window, 0.2)), faint(mixed(text, window, 0.1)),
          on_accent(accent.lightness() > 150 ? Qt::black : Qt::white)
    {
    }

    // The order matters: members are initialised as they stand here, and accent, line and faint
    // are mixed from text and window, on_accent from accent.
    QColor text, window, accent, line, faint, on_accent;
};

class Pen // for lines that are sharp at every scale
{
public:
    // The painter's state is saved here and restored by the destructor. Used as a temporary, as in
    // Pen(...).box(...), it lasts until the end of that statement; named, until the end of the
    // block.
    Pen(QPainter* painter, const QColor& line, const QBrush& fill = Qt::NoBrush, qreal width = 1)
        : painter_(painter)
    {
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        // An invalid colour, written {} by the callers, means a shape without an outline.
        painter->setPen(line.isValid() ? QPen(line, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin)
                                       : QPen(Qt::NoPen));
        painter->setBrush(fill);
    }
    ~Pen() { painter_->restore(); }

    // A copy would restore the painter a second time.
    Pen(const Pen&) = delete;
    Pen& operator=(const Pen&) = delete;

    void box(const QRect& rectangle, qreal radius = RADIUS) const
    {
        // Half a pixel inwards puts the middle of a 1 px line on the middle of a pixel, so it
        // fills one row instead of blurring over two. A box of 100 by 28 runs from 0.5 to 99.5 and
        // from 0.5 to 27.5.
        painter_->drawRoundedRect(QRectF(rectangle).adjusted(0.5, 0.5, -0.5, -0.5), radius, radius);
    }
    QPainter* operator->() const { return painter_; }

private:
    QPainter* painter_;
};

void draw_button(const QStyleOption& option, QPainter* painter, bool is_flat, bool is_default)
{
    const Colors colors(option);
    // A checked button counts as pressed, so toggles stay dark while they are on. Hovering has no
    // effect on a disabled one.
    const bool is_enabled = option.state & QStyle::State_Enabled,
               is_pressed = option.state & (QStyle::State_Sunken | QStyle::State_On),
               is_hovered = is_enabled && option.state & QStyle::State_MouseOver;
    const qreal shade = is_pressed ? 0.16 : is_hovered ? 0.08 : 0;
    // The default button is filled with the accent. Its shade is mixed from the text colour that
    // goes with the accent, so that it shows on light and dark accents. The label gets the same
    // text colour in drawControl().
    if (is_default && is_enabled) {
        const QColor fill = mixed(colors.on_accent, colors.accent, shade);
        Pen(painter, fill, fill).box(option.rect);
        return;
    }
    // A flat button at rest leaves the background as it is.
    if (is_flat && !is_pressed && !is_hovered)
        return;
    const QColor base = is_flat ? colors.window : option.palette.color(QPalette::Button);
    const QColor fill = mixed(colors.text, base, shade);
    // Focus is marked only when it came by the keyboard; a click leaves no coloured border.
    const bool has_focus =
        option.state & QStyle::State_HasFocus && option.state & QStyle::State_KeyboardFocusChange;
    // A flat button has its outline in the colour of the fill, so no border is seen.
    Pen(painter, has_focus ? colors.accent : is_flat ? fill : colors.line, fill).box(option.rect);
}

void draw_field(const QStyleOption& option, QPainter* painter, bool has_fill = true)
{
    const Colors colors(option);
    const bool has_focus = option.state & QStyle::State_HasFocus && option.state & QStyle::State_Enabled;
    // A disabled field takes the colour of the window and seems to sink into it.
    const QColor fill =
        option.state & QStyle::State_Enabled ? option.palette.color(QPalette::Base) : colors.window;
    Pen(painter, has_focus ? colors.accent : colors.line, has_fill ? QBrush(fill) : Qt::NoBrush)
        .box(option.rect);
}

enum class Arrow
{
    UP,
    DOWN
};

void draw_arrow(const QStyleOption& option, QPainter* painter, const QRect& place, Arrow arrow)
{
    const Colors colors(option);
    const Pen pen(painter, option.state & QStyle::State_Enabled ? colors.text : colors.line, Qt::NoBrush,
                  1.4);
    const QPointF middle = QRectF(place).center();
    // y grows downwards, so a positive height puts the tip below. Around (10, 10) the arrow down
    // runs from (6.5, 8.25) over (10, 11.75) to (13.5, 8.25); the negative height mirrors it.
    const qreal half = 3.5, height = arrow == Arrow::DOWN ? 1.75 : -1.75;
    pen->drawPolyline(QPolygonF{{middle.x() - half, middle.y() - height},
                                {middle.x(), middle.y() + height},
                                {middle.x() + half, middle.y() - height}});
}

void draw_check_box(const QStyleOption& option, QPainter* painter)
{
    const Colors colors(option);
    const QRect box = option.rect.adjusted(1, 1, -1, -1);
    // An empty box looks like a small field. The checked and the partly checked state share the
    // filled box below and differ in the sign on it.
    if (option.state & QStyle::State_Off) {
        draw_field(option, painter);
        return;
    }
    Pen(painter, colors.accent, colors.accent).box(option.rect, 4);
    const Pen tick(painter, colors.on_accent, Qt::NoBrush, 1.8);
    // Takes fractions of the inner box. For an indicator of 16 px that box starts at 1 and is 14
    // wide, so at(0.5, 0.5) is (8, 8).
    auto at = [&](qreal x, qreal y) {
        return QPointF(box.x() + x * box.width(), box.y() + y * box.height());
    };
    // Partly checked is a dash, checked a tick.
    if (option.state & QStyle::State_NoChange)
        tick->drawLine(at(0.25, 0.5), at(0.75, 0.5));
    else
        tick->drawPolyline(QPolygonF{at(0.2, 0.52), at(0.42, 0.73), at(0.8, 0.28)});
}

void draw_radio_button(const QStyleOption& option, QPainter* painter)
{
    const Colors colors(option);
    const QRectF circle = QRectF(option.rect).adjusted(0.5, 0.5, -0.5, -0.5);
    const bool is_on = option.state & QStyle::State_On;
    Pen(painter, is_on ? colors.accent : colors.line,
        is_on ? colors.accent : option.palette.color(QPalette::Base))
        ->drawEllipse(circle);
    if (is_on)
        Pen(painter, {}, colors.on_accent)
            ->drawEllipse(circle.center(), circle.width() / 5, circle.width() / 5);
}

// A line at the side where the page is.
void draw_tab(const QStyleOptionTab& tab, QPainter* painter)
{
    const Colors colors(tab);
    const bool is_selected = tab.state & QStyle::State_Selected;
    if (!is_selected && tab.state & QStyle::State_MouseOver)
        painter->fillRect(tab.rect, mixed(colors.text, colors.window, 0.06));
    if (!is_selected)
        return;
    constexpr int WIDTH = 2;
    QRect line = tab.rect;
    // Tabs below the page have the line at their top, those on its left at their right edge, and
    // so on; the default is for tabs above the page.
    switch (tab.shape) {
    case QTabBar::RoundedSouth:
    case QTabBar::TriangularSouth:
        line.setHeight(WIDTH);
        break;
    case QTabBar::RoundedWest:
    case QTabBar::TriangularWest:
        // right() is the last pixel inside, hence the + 1: with right at 99 the line covers 98 and
        // 99.
        line.setLeft(line.right() - WIDTH + 1);
        break;
    case QTabBar::RoundedEast:
    case QTabBar::TriangularEast:
        line.setWidth(WIDTH);
        break;
    default:
        line.setTop(line.bottom() - WIDTH + 1);
    }
    painter->fillRect(line, colors.accent);
}

void draw_header(const QStyleOptionHeader& header, QPainter* painter)
{
    const Colors colors(header);
    painter->fillRect(header.rect, colors.window);
    painter->setPen(colors.line);
    painter->drawLine(header.rect.bottomLeft(), header.rect.bottomRight());
    // A short line parts a section from the next one, so the last and a single one have none.
    if (header.position != QStyleOptionHeader::End && header.position != QStyleOptionHeader::OnlyOneSection)
        painter->drawLine(header.rect.topRight() + QPoint(0, 5), header.rect.bottomRight() - QPoint(0, 5));
}

QRect slider_of(const QStyleOptionSlider& bar)
{
    const bool is_lying = bar.orientation == Qt::Horizontal;
    const int length = is_lying ? bar.rect.width() : bar.rect.height();
    // In 64 bits, since the distance between two ints may not fit into one.
    const qint64 range = qint64(bar.maximum) - bar.minimum;
    // With nothing to scroll the handle fills the whole bar. Otherwise its share is that of the
    // page in the whole: range 300, page 100 and a bar of 200 give 100 * 200 / 400 = 50. It is at
    // least 28 long, but never longer than the bar, whose length may be less than that.
    int handle = length;
    if (range > 0)
        handle = std::clamp(int(qint64(bar.pageStep) * length / (range + bar.pageStep)),
                            std::min(SHORTEST_HANDLE, length), length);
    // The handle moves in what it leaves free: in the same example position 150 of 300 in 150 px
    // puts it at 75.
    const int start = QStyle::sliderPositionFromValue(bar.minimum, bar.maximum, bar.sliderPosition,
                                                      length - handle, bar.upsideDown);
    return is_lying ? QRect(bar.rect.x() + start, bar.rect.y(), handle, bar.rect.height())
                    : QRect(bar.rect.x(), bar.rect.y() + start, bar.rect.width(), handle);
}

void draw_scroll_bar(const QStyleOptionSlider& bar, QPainter* painter)
{
    const Colors colors(bar);
    if (bar.maximum <= bar.minimum)
        return;
    const bool is_held = bar.state & (QStyle::State_MouseOver | QStyle::State_Sunken);
    // The inset is for the eye only, 6 of the bar's 12 px across. The mouse gets the full handle
    // from subControlRect().
    const QRect handle = slider_of(bar).adjusted(3, 3, -3, -3);
    Pen(painter, {}, mixed(colors.text, colors.window, is_held ? 0.45 : 0.25)).box(handle, 3);
}

// Below the title.
void draw_group(const QStyleOption& option, QPainter* painter, const QWidget* widget)
{
    constexpr int GAP = 3;
    auto* group = qobject_cast<const QGroupBox*>(widget);
    // Without a group box to ask, a title is assumed. A checkable one needs the room for its box
    // even when the title is empty.
    const bool has_title = !group || group->isCheckable() || !group->title().isEmpty();
    // The row is as high as the larger of indicator and text: a font of 14 px gives 16, and the
    // frame starts 3 px below that.
    const int title = has_title ? std::max(INDICATOR, option.fontMetrics.height()) : 0;
    Pen(painter, Colors(option).line).box(option.rect.adjusted(0, title + GAP, 0, 0));
}

void draw_menu_title(const QStyleOptionMenuItem& item, QPainter* painter, const QStyle& style)
{
    const Colors colors(item);
    painter->fillRect(item.rect, colors.window);
    if (item.state & QStyle::State_Selected)
        Pen(painter, {}, colors.faint).box(item.rect.adjusted(0, 1, 0, -1));
    // Painted here because the base class is not called for these items; the flag underlines the
    // shortcut letter.
    style.drawItemText(painter, item.rect,
                       Qt::AlignCenter | Qt::TextShowMnemonic | Qt::TextDontClip | Qt::TextSingleLine,
                       item.palette, item.state & QStyle::State_Enabled, item.text, QPalette::WindowText);
}

// Forms give a label 7/4 of its own height at most, which shall be that of a field: then both texts are on
// one line.
constexpr int LABEL_HEIGHT = FIELD_HEIGHT * 4 / 7;

bool is_beside_field(QLabel& label)
{
    QLayout* layout = label.parentWidget() ? label.parentWidget()->layout() : nullptr;
    if (!layout)
        return false;
    // Finds forms nested in other layouts. The top layout is not among its own children and is
    // added separately.
    QList<QFormLayout*> forms = layout->findChildren<QFormLayout*>();
    if (auto* form = qobject_cast<QFormLayout*>(layout))
        forms.push_back(form);
    return std::ranges::any_of(forms, [&](const QFormLayout* form) {
        // A form that doesn't hold the label leaves the row at -1 and the role unset, so the row
        // has to be tested first.
        int row = -1;
        QFormLayout::ItemRole role;
        form->getWidgetPosition(&label, &row, &role);
        return row >= 0 && role == QFormLayout::LabelRole;
    });
}

bool is_default(const QStyleOption* option)
{
    // Null for options of another kind, which then count as not default.
    auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
    return button && button->features & QStyleOptionButton::DefaultButton;
}

}

// The proxy takes ownership of the Fusion style.
ApplicationStyle::ApplicationStyle() : QProxyStyle(QStyleFactory::create("Fusion")) {}

void ApplicationStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                                     const QWidget* widget) const
{
    const Colors colors(*option);
    switch (element) {
    case PE_PanelButtonCommand: {
        auto* button = qstyleoption_cast<const QStyleOptionButton*>(option);
        return draw_button(*option, painter, button && button->features & QStyleOptionButton::Flat,
                           is_default(option));
    }
    case PE_PanelButtonTool:
        // Tool buttons that rise only under the mouse, as in tool bars, are drawn flat.
        return draw_button(*option, painter, option->state & State_AutoRaise, false);
    case PE_PanelLineEdit: {
        auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
        // A line without a frame, like one that sits inside another field, is left to the base
        // class and gets no second border.
        if (frame && frame->lineWidth > 0)
            return draw_field(*option, painter);
        break;
    }
    case PE_FrameLineEdit:
        // Only the frame is asked for, so the inside is not painted over.
        return draw_field(*option, painter, false);
    case PE_IndicatorCheckBox:
        return draw_check_box(*option, painter);
    case PE_IndicatorRadioButton:
        return draw_radio_button(*option, painter);
    case PE_Frame: // of lists and texts, whose inside has corners
        Pen(painter, colors.line).box(option->rect, 0);
        return;
    case PE_FrameGroupBox:
        return draw_group(*option, painter, widget);
    case PE_FrameTabWidget:
    case PE_FrameTabBarBase:
    case PE_FrameStatusBarItem:
    case PE_IndicatorToolBarHandle:
        // These frames and handles are left out on purpose of the look: returning here keeps the
        // base class from painting them.
        return;
    case PE_IndicatorTabClose: {
        const QColor cross = option->palette.color(QPalette::WindowText);
        QRectF place(0, 0, 7, 7);
        // The cross is always 7 px and centred, however large the button is.
        place.moveCenter(QRectF(option->rect).center());
        if (option->state & State_MouseOver)
            Pen(painter, {}, colors.line).box(option->rect);
        const Pen pen(painter, cross, Qt::NoBrush, 1.3);
        pen->drawLine(place.topLeft(), place.bottomRight());
        pen->drawLine(place.topRight(), place.bottomLeft());
        return;
    }
    case PE_IndicatorToolBarSeparator: {
        painter->setPen(colors.line);
        const QPoint middle = option->rect.center();
        // The state tells the direction of the tool bar, so a lying bar gets a standing line, 8 px
        // short at both ends.
        if (option->state & State_Horizontal)
            painter->drawLine(middle.x(), option->rect.top() + 8, middle.x(), option->rect.bottom() - 8);
        else
            painter->drawLine(option->rect.left() + 8, middle.y(), option->rect.right() - 8, middle.y());
        return;
    }
    default:
        break;
    }
    QProxyStyle::drawPrimitive(element, option, painter, widget);
}

void ApplicationStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                                   const QWidget* widget) const
{
    switch (element) {
    case CE_PushButton: // its border shows the focus
        // Only bevel and label are drawn, without the focus rectangle of the base class. Both go
        // through this override again, so the label finds its case below.
        drawControl(CE_PushButtonBevel, option, painter, widget);
        return drawControl(CE_PushButtonLabel, option, painter, widget);
    case CE_PushButtonLabel:
        if (is_default(option) && option->state & State_Enabled) {
            // The option is const, so a copy carries the changed text colour. The cast can't give
            // null here, as is_default() has already made the same one.
            QStyleOptionButton on_accent = *qstyleoption_cast<const QStyleOptionButton*>(option);
            on_accent.palette.setColor(QPalette::ButtonText, Colors(*option).on_accent);
            return QProxyStyle::drawControl(element, &on_accent, painter, widget);
        }
        break;
    case CE_TabBarTabShape:
        if (auto* tab = qstyleoption_cast<const QStyleOptionTab*>(option))
            return draw_tab(*tab, painter);
        break;
    case CE_MenuBarItem:
        if (auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option))
            return draw_menu_title(*item, painter, *this);
        break;
    case CE_ToolButtonLabel:
        if (auto* button = qstyleoption_cast<const QStyleOptionToolButton*>(option);
            button && button->toolButtonStyle == Qt::ToolButtonTextBesideIcon) {
            QStyleOptionToolButton inset = *button;
            // Moves icon and text away from the left edge by half of the width that
            // sizeFromContents() adds.
            inset.rect.setLeft(inset.rect.left() + TOOL_PADDING / 2);
            return QProxyStyle::drawControl(element, &inset, painter, widget);
        }
        break;
    case CE_HeaderSection:
        if (auto* header = qstyleoption_cast<const QStyleOptionHeader*>(option))
            return draw_header(*header, painter);
        break;
    case CE_ToolBar:
    case CE_MenuBarEmptyArea:
        painter->fillRect(option->rect, option->palette.window());
        return;
    case CE_Splitter:
        // A splitter is seen only under the mouse: of its 7 px a line of 3 stays after the insets.
        if (option->state & State_MouseOver)
            Pen(painter, {}, Colors(*option).line)
                .box(option->state & State_Horizontal ? option->rect.adjusted(2, 0, -2, 0)
                                                      : option->rect.adjusted(0, 2, 0, -2),
                     2);
        return;
    default:
        break;
    }
    QProxyStyle::drawControl(element, option, painter, widget);
}

void ApplicationStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                                          QPainter* painter, const QWidget* widget) const
{
    if (auto* box = qstyleoption_cast<const QStyleOptionComboBox*>(option); box && control == CC_ComboBox) {
        // An editable box looks like a field, one that only offers a choice like a button. Without
        // a frame just the arrow is drawn.
        if (box->frame && box->editable)
            draw_field(*option, painter);
        else if (box->frame)
            draw_button(*option, painter, false, false);
        return draw_arrow(*option, painter, subControlRect(control, option, SC_ComboBoxArrow, widget),
                          Arrow::DOWN);
    }
    if (auto* box = qstyleoption_cast<const QStyleOptionSpinBox*>(option); box && control == CC_SpinBox) {
        if (box->frame)
            draw_field(*option, painter);
        if (box->buttonSymbols != QAbstractSpinBox::NoButtons) {
            draw_arrow(*option, painter, subControlRect(control, option, SC_SpinBoxUp, widget), Arrow::UP);
            draw_arrow(*option, painter, subControlRect(control, option, SC_SpinBoxDown, widget),
                       Arrow::DOWN);
        }
        return;
    }
    if (auto* bar = qstyleoption_cast<const QStyleOptionSlider*>(option); bar && control == CC_ScrollBar)
        return draw_scroll_bar(*bar, painter);
    QProxyStyle::drawComplexControl(control, option, painter, widget);
}

QRect ApplicationStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option,
                                       SubControl part, const QWidget* widget) const
{
    auto* bar = qstyleoption_cast<const QStyleOptionSlider*>(option);
    if (control != CC_ScrollBar || !bar)
        return QProxyStyle::subControlRect(control, option, part, widget);
    // The same rectangle that draw_scroll_bar() starts from, so the mouse grabs the handle where
    // it is seen.
    const QRect slider = slider_of(*bar);
    const bool is_lying = bar->orientation == Qt::Horizontal;
    QRect rest = bar->rect;
    switch (part) {
    case SC_ScrollBarSlider:
        return slider;
    case SC_ScrollBarGroove:
        return rest;
    case SC_ScrollBarSubPage:
        // The pages are what the handle leaves on either side: a handle from 75 to 124 leaves the
        // part up to 74 for this one and the part from 125 on for the next.
        is_lying ? rest.setRight(slider.left() - 1) : rest.setBottom(slider.top() - 1);
        return rest;
    case SC_ScrollBarAddPage:
        is_lying ? rest.setLeft(slider.right() + 1) : rest.setTop(slider.bottom() + 1);
        return rest;
    default:
        // The bar has no arrow buttons. Their areas are empty and can't be hit, and the groove
        // takes the full length.
        return {};
    }
}

QSize ApplicationStyle::sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                                         const QWidget* widget) const
{
    QSize size = QProxyStyle::sizeFromContents(type, option, contents, widget);
    switch (type) {
    case CT_PushButton:
    case CT_LineEdit:
    case CT_ComboBox:
        // Brings buttons, lines and boxes to one height, so they line up in a row; a larger font
        // may still make them higher.
        size.setHeight(std::max(size.height(), FIELD_HEIGHT));
        break;
    case CT_SpinBox: // whose contents are a field already
        // Goes by the contents and not by the size from the base class, which would add a second
        // border to the height.
        size.setHeight(std::max(contents.height(), FIELD_HEIGHT));
        break;
    case CT_ToolButton:
        // 8 px wider and 4 px higher.
        size += QSize(TOOL_PADDING, TOOL_PADDING / 2);
        break;
    case CT_MenuItem:
        if (auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
            item && item->menuItemType != QStyleOptionMenuItem::Separator)
            size += QSize(8, 4);
        break;
    default:
        break;
    }
    return size;
}

int ApplicationStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const
{
    switch (metric) {
    case PM_ScrollBarExtent:
        return SCROLL_BAR;
    case PM_ScrollView_ScrollBarSpacing:
    case PM_TabBarTabOverlap:
    case PM_TabBarTabShiftVertical:
    // Labels stay in place while a button is pressed; only the shade in draw_button() shows it.
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical:
        return 0;
    case PM_TabBarTabHSpace:
        return 24;
    case PM_TabBarTabVSpace:
        return 14;
    case PM_SplitterWidth:
        // Wide enough to be grabbed, though little of it is painted.
        return 7;
    case PM_ToolBarItemSpacing:
        return 4;
    case PM_LayoutHorizontalSpacing:
    case PM_LayoutVerticalSpacing:
        return 8;
    case PM_LayoutLeftMargin:
    case PM_LayoutTopMargin:
    case PM_LayoutRightMargin:
    case PM_LayoutBottomMargin:
        // Windows get a wider margin than the layouts inside them; without a widget to ask it is
        // the narrow one.
        return widget && widget->isWindow() ? 16 : 8;
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight:
        return INDICATOR;
    default:
        return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

int ApplicationStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                                QStyleHintReturn* more) const
{
    switch (hint) {
    case SH_EtchDisabledText:
    case SH_DialogButtonBox_ButtonsHaveIcons:
    case SH_ComboBox_Popup: // a list below the field, not over it
        return false;
    default:
        return QProxyStyle::styleHint(hint, option, widget, more);
    }
}

// A selected row keeps the colours of its icons, which tell how a run has ended.
QPixmap ApplicationStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap& pixmap,
                                              const QStyleOption* option) const
{
    return mode == QIcon::Selected ? pixmap : QProxyStyle::generatedIconPixmap(mode, pixmap, option);
}

// The button for what a tool bar has no room for is black in Qt, also in the dark.
QIcon ApplicationStyle::standardIcon(StandardPixmap icon, const QStyleOption* option,
                                     const QWidget* widget) const
{
    switch (icon) {
    case SP_ToolBarHorizontalExtensionButton:
        return get_themed_icon(Rc_IconsPaths::CHEVRON_LG_RIGHT);
    case SP_ToolBarVerticalExtensionButton:
        return get_themed_icon(Rc_IconsPaths::CHEVRON_LG_DOWN);
    default:
        return QProxyStyle::standardIcon(icon, option, widget);
    }
}

void ApplicationStyle::polish(QWidget* widget)
{
    // The base class goes first, so that what it sets doesn't override the changes below.
    QProxyStyle::polish(widget);
    if (qobject_cast<QAbstractButton*>(widget) || qobject_cast<QComboBox*>(widget) ||
        qobject_cast<QTabBar*>(widget) || qobject_cast<QScrollBar*>(widget) ||
        qobject_cast<QSplitterHandle*>(widget))
        widget->setAttribute(Qt::WA_Hover);
    // LABEL_HEIGHT is 28 * 4 / 7 = 16, and 7/4 of that is 28 again, the height of a field. A
    // larger minimum that the label already has is kept. The label has to be in its form by now,
    // or it isn't recognised.
    if (auto* label = qobject_cast<QLabel*>(widget); label && is_beside_field(*label))
        label->setMinimumHeight(std::max(label->minimumHeight(), LABEL_HEIGHT));
}

}
